// The one HTTP engine of the program. web_requests.h has the request routines that
// downloaders call; this is what stands under them.
//
// Connections and TLS sessions are reused, gzip bodies are decoded, certificates are
// checked, and every read has a connect limit, a stall limit and a lowest speed. A worker that is
// asked to end leaves a running read at once. One that winds down gives up a read that only crawls
// or never begins, after a few seconds and sooner with each one that did. All routines may be
// called from any thread.
#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "toolkit/text.h"

namespace vantorel {

// A reply without an end must not fill the disk.
inline constexpr int64_t kLargestDownload = int64_t{4} << 30;

struct HttpReply {
  int status = 0;           // of the last response; 0: there was none
  bool complete = false;    // the body arrived whole
  Text headers;             // raw block of the last response, status line first, CR LF between
  Bytes body;               // also what arrived before a read was cut; none beyond kLargestBody
  Text url;                 // after redirects
  Text redirect;            // where the response points to, when that wasn't followed
  bool tooLarge = false;    // given up at kLargestBody
  bool unmeasured = false;  // no length was told, so a cut body counts as complete too

  // The values of the headers of that name, any letter case, in order; the last of them,
  // or nothing.
  std::vector<Text> Headers(TextView name) const;
  Text Header(TextView name) const;
  // What it sets, as its server wrote them. Of more than any honest reply has, the last ones.
  std::vector<Text> Cookies() const;
  // What was asked for: whole and with a status of 2xx.
  bool ok() const { return complete && status >= 200 && status < 300; }
  // Whether the body is that part of a file of `total` bytes, by its Content-Range.
  bool IsPart(int64_t begin, int64_t end, int64_t total) const;
};

struct HttpRequest {
  Text url;
  Text method = "GET";
  // Lines of "Name: value" in the order in which they are sent. "User-Agent" stands here
  // too; without one none is sent.
  std::vector<Text> headers;
  Bytes body;
  bool sendBody = false;  // a body is sent, even an empty one; never with HEAD
  bool followRedirects = true;
  bool useCookieStore = true;     // false: the store is neither read nor written
  bool decodeGzip = true;         // decodes a body that the server says is gzip or deflate
  Text proxy;                     // host:port; empty: the way out that the system names
  Text proxyUser, proxyPassword;  // Basic; never logged
  std::chrono::milliseconds connectLimit{15'000};
  std::chrono::milliseconds stallLimit{30'000};  // no byte for that long ends the read
  std::chrono::milliseconds slowLimit{60'000};   // so does less than 200 bytes a second
  std::chrono::milliseconds wholeLimit{0};       // 0: none
  // Takes the body of a 2xx response piece by piece as it arrives, instead of
  // HttpReply::body; status and headers are known by then. False ends the read.
  std::function<bool(const HttpReply& reply, std::string_view piece)> sink;
  // Told the size that HttpReply::body has reached; the read rests until it returns.
  std::function<void(size_t size)> grown;
};

// "http://" is put in front of an address without a scheme; only http and https are ever
// spoken, redirects included, and an address without a host is not asked for. An "http://" address
// is asked for over https where its cookies demand that (cookies.h). Throws Stopped when
// the calling worker is asked to end.
HttpReply Fetch(const HttpRequest& request);

// While the object lives, the reads of this thread take no longer than that in all. Those that
// begin later have no reply.
class ReadsWithin {
 public:
  explicit ReadsWithin(std::chrono::milliseconds time);
  ~ReadsWithin();
  ReadsWithin(const ReadsWithin&) = delete;
  ReadsWithin& operator=(const ReadsWithin&) = delete;

 private:
  const std::chrono::steady_clock::time_point before_;
};

// Several reads at a time, handed out strictly in the order of the requests. The next
// ones run while the caller works on the last; the object's end cancels what still runs.
// A very large body waits for its turn before it grows further, so that only one fills memory.
class ReadAhead {
 public:
  // `read` runs on threads of the object.
  ReadAhead(std::vector<HttpRequest> requests, int atOnce,
            HttpReply (*read)(const HttpRequest&) = Fetch);
  ~ReadAhead();
  ReadAhead(const ReadAhead&) = delete;
  ReadAhead& operator=(const ReadAhead&) = delete;

  HttpReply Next();  // once for each request
  void Skip();       // gives the next one up without waiting for it

 private:
  struct State;
  std::unique_ptr<State> state_;
};

// Tests put an answering function in place of the network; an empty one brings the
// network back. It is asked once for each request that would go out, so cookies and
// redirects work as they do with a server. Several threads may call it at once.
using HttpAnswerer = std::function<HttpReply(const HttpRequest&)>;
void AnswerHttpWith(HttpAnswerer answerer);

}  // namespace vantorel
