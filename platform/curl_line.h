// What the network units share of libcurl: a pool of lines. Each is driven by the thread that
// uses it, so that a read costs no hand-over between threads.
#pragma once

#include <curl/curl.h>

#include <chrono>
#include <functional>
#include <memory>
#include <vector>

#include "toolkit/text.h"

namespace vantorel {

class CurlLine {
 public:
  struct Return {
    void operator()(CurlLine* line) const;
  };
  using Lease = std::unique_ptr<CurlLine, Return>;
  // The idle line that last spoke to that server, since it may still be connected, or else
  // any. Its options are those that every transfer needs.
  static Lease To(const Text& server);

  CurlLine(const CurlLine&) = delete;
  CurlLine& operator=(const CurlLine&) = delete;

  CURL* easy() const { return easy_; }
  // Puts the stall limit off; for the callbacks that receive something.
  void Heard() {
    lastHeard_ = std::chrono::steady_clock::now();
    answered_ = true;
  }

  // As in HttpRequest; 0: none.
  struct Limits {
    std::chrono::milliseconds stall{0}, slow{0}, whole{0};
    std::chrono::milliseconds answer{0};  // until the first of it arrives, connecting included
  };
  // Until the transfer is over, cut by a limit, crawls while the calling worker winds down, or that
  // worker is asked to end, which throws Stopped.
  // `done` is called after a success, while the connection is open.
  CURLcode Run(const Limits& limits, const std::function<void()>& done = {});

 private:
  CurlLine();
  void Reset();

  CURLM* multi_;
  CURL* easy_;
  std::vector<Text> servers_;  // to which it may still be connected, the last one last
  bool connected_ = false, answered_ = false;
  std::chrono::steady_clock::time_point lastHeard_;
};

}  // namespace vantorel
