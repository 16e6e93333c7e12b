// The one HTTP engine of the program. web_requests.h has the request routines that
// downloaders call; this is what stands under them.
//
// Connections and TLS sessions are reused, gzip bodies are decoded, certificates are
// checked, and every read has a connect limit and a stall limit. A worker that is asked to
// end leaves a running read at once. All routines may be called from any thread.
#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <vector>

#include "toolkit/text.h"

namespace vantorel {

struct HttpRequest {
  Text url;
  Text method = "GET";
  // Lines of "Name: value" in the order in which they are sent. "User-Agent" stands here
  // too; without one none is sent.
  std::vector<Text> headers;
  Bytes body;
  bool sendBody = false;       // a body is sent, even an empty one
  bool followRedirects = true;
  bool useCookieStore = true;  // false: the store is neither read nor written
  bool decodeGzip = true;      // decodes a body that the server says is gzip or deflate
  Text proxy;                  // host:port; empty: none
  Text proxyUser, proxyPassword;  // Basic; never logged
  std::chrono::milliseconds connectLimit{15'000};
  std::chrono::milliseconds stallLimit{30'000};  // no byte for that long ends the read
  std::chrono::milliseconds wholeLimit{0};       // 0: none
  // Takes the body piece by piece as it arrives instead of HttpReply::body; false ends
  // the read.
  std::function<bool(const char* data, size_t size)> sink;
};

struct HttpReply {
  int status = 0;      // of the last response; 0: there was none
  bool complete = false;  // the body arrived whole
  Text headers;        // raw block of the last response, status line first, CR LF between
  Bytes body;          // also what arrived before a read was cut
  Text url;            // after redirects

  // The value of the last header of that name, any letter case, else empty.
  Text Header(TextView name) const;
  // What was asked for: whole and with a status of 2xx.
  bool ok() const { return complete && status >= 200 && status < 300; }
};

// Throws Stopped when the calling worker is asked to end.
HttpReply Fetch(const HttpRequest& request);

// Several reads at a time, handed out strictly in the order of the requests. The next
// ones run while the caller works on the last; the object's end cancels what still runs.
class ReadAhead {
 public:
  ReadAhead(std::vector<HttpRequest> requests, int atOnce);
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
// network back. It may be called from several threads at once.
using HttpAnswerer = std::function<HttpReply(const HttpRequest&)>;
void AnswerHttpWith(HttpAnswerer answerer);

}  // namespace vantorel
