// A small HTTP server on loopback, for tests that need a real one.
//
//   TestServer server;
//   server.On("/item?id=1", {.headers = {"Content-Type: text/html"}, .body = page});
//   WebRequestBytes(server.Url("/item?id=1"));
//   EXPECT_EQ(server.requests()[0].Header("Referer"), ...);
//
// It keeps connections open, answers several at a time and serves as a proxy too: requests
// for another host come with their whole address as target.
#pragma once

#include <chrono>
#include <filesystem>
#include <functional>
#include <memory>
#include <vector>

#include "toolkit/text.h"

namespace vantorel {

struct TestRequest {
  Text method;
  Text target;  // path and query
  std::vector<Text> headers;
  Text body;
  int connection = 0;  // counted from 1
  bool tls = false;

  Text Header(TextView name) const;
};

struct TestReply {
  int status = 200;
  std::vector<Text> headers = {};  // Content-Length comes by itself
  Text body = {};
  bool gzip = false;                   // sends the body compressed, and says so
  std::chrono::milliseconds delay{0};  // before the first byte
  std::chrono::milliseconds pace{0};   // before each byte of the body
  // How it ends: whole; without a length, by closing; or after `endAfter` bytes of the body
  // with the connection cut, or with silence until the reader leaves.
  enum End { kWhole, kNoLength, kCut, kStall } end = kWhole;
  size_t endAfter = 0;
};

class TestServer {
 public:
  // With TLS its certificate is its own: certificateFile() has it for those who shall trust
  // it (SSL_CERT_FILE).
  enum Kind { kPlain, kTls, kEither };
  explicit TestServer(Kind kind = kPlain);
  ~TestServer();
  TestServer(const TestServer&) = delete;
  TestServer& operator=(const TestServer&) = delete;

  Text Url(TextView target) const;  // "http://127.0.0.1:port/..."
  Text hostAndPort() const;
  std::filesystem::path certificateFile() const;

  // For that very target, or for a path whatever its query. "*" takes all else, which
  // otherwise gets a 404.
  using Answer = std::function<TestReply(const TestRequest&)>;
  void On(TextView target, TestReply reply);
  void On(TextView target, Answer answer);

  std::vector<TestRequest> requests() const;
  // False when fewer have arrived within ten seconds.
  bool WaitForRequests(size_t count) const;
  int connections() const;  // ever opened
  int resumed() const;      // those that went on with an earlier TLS session

 private:
  struct State;
  std::unique_ptr<State> state_;
};

}  // namespace vantorel
