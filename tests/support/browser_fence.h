// Keeps the embedded browser of a test away from the real web: every other machine leads to a
// server of the test program, for http and https alike. Nothing runs before a test opens a page.
//
// With ThreadSanitizer a test ends as skipped at that moment, since Chromium's own threads say
// nothing about ours.
#pragma once

#include <memory>

#include "platform/http.h"
#include "tests/support/test_server.h"

namespace vantorel {

// One for the test program, which outlives its Application.
class BrowserFence {
 public:
  BrowserFence();

 private:
  void Raise();

  std::unique_ptr<TestServer> server_;
};

// Without an answerer there is no page anywhere. `isPage` is false for what a page loads into
// itself. Returns when the one before is no longer in use.
using BrowserAnswerer = std::function<HttpReply(const HttpRequest&, bool isPage)>;
void AnswerBrowserWith(BrowserAnswerer answerer);

}  // namespace vantorel
