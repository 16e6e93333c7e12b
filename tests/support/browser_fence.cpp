/*
 * Sets up a local server just before the browser starts and hands Chromium its address through
 * environment variables, which must be in place before the engine reads them. Each request that
 * reaches the server goes through PassOn, which asks the current answerer and turns its HttpReply
 * into a TestReply. The answerer is shared by all requests and may be swapped between them.
 */
#include "tests/support/browser_fence.h"

#include <signal.h>
#include <stdlib.h>

#include <cstdio>
#include <mutex>
#include <shared_mutex>

#include "platform/browser/profile.h"
#include "toolkit/encoding.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

std::shared_mutex g_mutex;
BrowserAnswerer g_answerer;

TestReply PassOn(const TestRequest& asked) {
  const HttpRequest request{
      .url = (asked.tls ? "https://" : "http://") + asked.Header("Host") + asked.target,
      .method = asked.method,
      .headers = asked.headers,
      .body = BytesOfText(asked.body)};
  // Held during the whole call: requests may be answered side by side, while AnswerBrowserWith
  // waits for those in progress. An answerer that calls AnswerBrowserWith itself would wait
  // forever.
  std::shared_lock lock(g_mutex);
  const HttpReply reply = g_answerer
                              ? g_answerer(request, StartsWith(asked.Header("Accept"), "text/html"))
                              : HttpReply();
  if (reply.status == 0) return {.status = 502};

  TestReply passed{.status = reply.status,
                   .headers = Split(reply.headers, "\r\n"),
                   .body = reply.body.raw(),
                   .end = reply.complete ? TestReply::kWhole : TestReply::kCut,
                   .endAfter = reply.body.size() / 2};
  // The status travels in its own field, so its line must not appear among the headers again.
  std::erase_if(passed.headers, [](const Text& line) { return StartsWith(line, "HTTP/"); });
  if (reply.Header("Content-Type").empty()) {
    passed.headers.push_back(Text("Content-Type: text/html; charset=") +
                             (IsUtf8(reply.body) ? "utf-8" : "gbk"));
  }
  return passed;
}

}  // namespace

BrowserFence::BrowserFence() {
  BeforeBrowserStarts([this] { Raise(); });
}

void BrowserFence::Raise() {
#ifdef __SANITIZE_THREAD__
  std::puts("[  SKIPPED ] The test starts the browser.");  // the words that ctest looks for
  // _Exit flushes nothing, and ctest needs the line.
  std::fflush(stdout);
  _Exit(0);
#endif
  signal(SIGPIPE, SIG_IGN);  // the browser leaves TLS connections without a word
  server_ = std::make_unique<TestServer>(TestServer::kEither);
  server_->On("*", PassOn);
  setenv("no_proxy", "*", 1);
  const char* const others = getenv("QTWEBENGINE_CHROMIUM_FLAGS");
  // Flags from outside stay in front. The loopback names are excluded so that a test's other
  // servers remain reachable.
  const Text flags = Text(others ? others : "") + " --no-proxy-server --ignore-certificate-errors" +
                     " --host-resolver-rules=\"MAP * " + server_->hostAndPort() +
                     ",EXCLUDE 127.0.0.1,EXCLUDE localhost\"";
  setenv("QTWEBENGINE_CHROMIUM_FLAGS", flags.c_str(), 1);
}

void AnswerBrowserWith(BrowserAnswerer answerer) {
  std::lock_guard lock(g_mutex);
  g_answerer = std::move(answerer);
}

}  // namespace vantorel
