// Stands in for the web: answers with the pages that a test gives, and with a picture or video of
// its own for every address that ends like one. A saved file tells the address that it came from.
// The embedded browser sees the same web.
#pragma once

#include <map>
#include <mutex>
#include <optional>
#include <vector>

#include "platform/http.h"

namespace vantorel {

class MadeUpWeb {
 public:
  MadeUpWeb();
  ~MadeUpWeb();
  MadeUpWeb(const MadeUpWeb&) = delete;
  MadeUpWeb& operator=(const MadeUpWeb&) = delete;

  // What a request must be like to get a reply. "*" in any of these stands for any text.
  struct Wanted {
    Text url;
    Text method = "*";
    std::vector<Text> headers = {};  // "Referer: http://a.com/*"; "Cookie:" wants none
    Text body = "*";                 // UTF-8 or GBK
    friend bool operator==(const Wanted&, const Wanted&) = default;
  };
  // Several replies to the same wish are given in turn; the last one stays. Of the wishes that a
  // request fits, the one that spells out most answers it.
  void On(const Wanted& wanted, HttpAnswerer reply);
  void On(TextView url, HttpReply reply);
  // Asked before everything else, for trouble on the way; nothing leaves the answer to the web.
  using Detour = std::function<std::optional<HttpReply>(const HttpRequest&)>;
  void AnswerFirstWith(Detour detour);

  // Asked of every reply of a page that a test has given, to send another in its place. The pages
  // are numbered in the order in which they were given.
  using Spoiler = std::function<HttpReply(size_t page, const Text& url, HttpReply reply)>;
  void SpoilWith(Spoiler spoiler);

  std::vector<Text> requests() const;  // the addresses in the order in which they were asked for
  std::vector<Text> unknown() const;   // the requests that nothing was there for

 private:
  struct Page {
    Wanted wanted;
    std::vector<HttpAnswerer> replies;
  };

  bool IsOfPlainSite(const Text& url);
  HttpReply Answer(const HttpRequest& request, bool mustBeKnown);

  mutable std::mutex mutex_;
  std::vector<Page> pages_;
  std::vector<Text> requests_, unknown_;
  Detour detour_;
  Spoiler spoiler_;
};

HttpReply PageReply(TextView page, int status = 200);  // in UTF-8
HttpReply PictureReply(TextView url, int width = 20, int height = 20);
// Where the bytes of a saved picture or video came from; empty when they were changed.
Text SourceOf(const Bytes& media);

}  // namespace vantorel
