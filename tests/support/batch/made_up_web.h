// Stands in for the web: answers with the pages that a test gives, and with a picture or video of
// its own for every address that ends like one. A saved file tells the address that it came from.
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

  // Several replies of one address are given in turn; the last one stays.
  void On(TextView url, HttpReply reply);
  // Asked before everything else, for trouble on the way; nothing leaves the answer to the web.
  using Detour = std::function<std::optional<HttpReply>(const HttpRequest&)>;
  void AnswerFirstWith(Detour detour);

  std::vector<Text> requests() const;  // the addresses in the order in which they were asked for
  std::vector<Text> unknown() const;   // those that nothing was there for

 private:
  HttpReply Answer(const HttpRequest& request);

  mutable std::mutex mutex_;
  std::map<Text, std::vector<HttpReply>> replies_;
  std::vector<Text> requests_, unknown_;
  Detour detour_;
};

HttpReply PageReply(TextView page, int status = 200);  // in UTF-8
HttpReply PictureReply(TextView url, int width = 20, int height = 20);
// Where the bytes of a saved picture or video came from; empty when they were changed.
Text SourceOf(const Bytes& media);

}  // namespace vantorel
