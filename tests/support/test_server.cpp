/*
 * Answers HTTP/1.1 on a loopback port with what a test has registered, and records what was asked.
 * One thread accepts, and each connection gets a thread of its own that reads requests one after
 * another, looks up the answer and writes it until either side ends. The threads share one State,
 * whose mutex guards the answers, the recorded requests, the counts and the open sockets, while
 * its condition variable wakes those who wait for requests or for the end. Destruction shuts the
 * sockets down so that blocked calls return, and then joins the threads.
 */
#include "tests/support/test_server.h"

#include <arpa/inet.h>
#include <openssl/ssl.h>
#include <sys/socket.h>
#include <unistd.h>
#include <zlib.h>

#include <condition_variable>
#include <map>
#include <mutex>
#include <set>
#include <stdexcept>
#include <thread>

#include "tests/support/test_certificate.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

Text Gzipped(const Text& body) {
  z_stream stream{};
  // The 16 on top of MAX_WBITS makes zlib write the gzip format, which the Content-Encoding header
  // in Reply promises, instead of its own.
  deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, MAX_WBITS + 16, 8, Z_DEFAULT_STRATEGY);
  Text packed;
  // deflateBound is the most that the result can take, so a single deflate with Z_FINISH does it
  // all without a loop. The text is cut to its true size afterwards.
  packed.resize(deflateBound(&stream, body.size()));
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(body.data()));
  stream.avail_in = uInt(body.size());
  stream.next_out = reinterpret_cast<Bytef*>(packed.data());
  stream.avail_out = uInt(packed.size());
  deflate(&stream, Z_FINISH);
  packed.resize(stream.total_out);
  deflateEnd(&stream);
  return packed;
}

// A connection, with or without TLS.
class Connection {
 public:
  Connection(int socket, SSL_CTX* tls) : socket_(socket), ssl_(tls ? SSL_new(tls) : nullptr) {
    if (ssl_) SSL_set_fd(ssl_, socket);
  }
  // The socket stays open: the thread that serves it closes it. SSL_free takes the null of a plain
  // connection too.
  ~Connection() { SSL_free(ssl_); }

  bool Open() { return !ssl_ || SSL_accept(ssl_) == 1; }
  bool resumed() const { return ssl_ && SSL_session_reused(ssl_); }

  bool Write(std::string_view data) {
    while (!data.empty()) {
      // With MSG_NOSIGNAL a reader that has left makes send fail, where a SIGPIPE would end the
      // whole test process.
      const auto sent = ssl_ ? SSL_write(ssl_, data.data(), int(data.size()))
                             : send(socket_, data.data(), data.size(), MSG_NOSIGNAL);
      if (sent <= 0) return false;
      data.remove_prefix(size_t(sent));
    }
    return true;
  }

  // False when the other side has left.
  bool ReadMore(std::string& data) {
    char piece[16384];
    const auto got =
        ssl_ ? SSL_read(ssl_, piece, sizeof piece) : recv(socket_, piece, sizeof piece, 0);
    if (got <= 0) return false;
    data.append(piece, size_t(got));
    return true;
  }

 private:
  int socket_;
  SSL* ssl_;
};

// Only peeks, so the byte is still there for SSL_accept or the first recv. TLS opens with a
// handshake record, a plain request with a letter of its method. Waits until the client sends
// something.
bool BeginsWithTls(int socket) {
  char first = 0;
  return recv(socket, &first, 1, MSG_PEEK) == 1 && first == SSL3_RT_HANDSHAKE;
}

Text Reason(int status) {
  static const std::map<int, Text> kReasons = {{200, "OK"},
                                               {206, "Partial Content"},
                                               {301, "Moved Permanently"},
                                               {302, "Found"},
                                               {303, "See Other"},
                                               {304, "Not Modified"},
                                               {307, "Temporary Redirect"},
                                               {308, "Permanent Redirect"},
                                               {403, "Forbidden"},
                                               {404, "Not Found"}};
  const auto found = kReasons.find(status);
  return found == kReasons.end() ? "Status" : found->second;
}

// Takes one request from the front of what was read; false when the reader has left.
bool ReadRequest(Connection& connection, std::string& read, TestRequest& request) {
  size_t end;
  // One read may bring less than a head or more than a whole request. What is left over stays in
  // `read`, so the same string must come back for the next request of the connection.
  while ((end = read.find("\r\n\r\n")) == read.npos) {
    if (!connection.ReadMore(read)) return false;
  }
  request.headers = Split(read.substr(0, end), "\r\n");
  read.erase(0, end + 4);
  const std::vector<Text> first = Split(request.headers.front(), " ");
  // The request line goes, so that only header lines remain for Header() to search.
  request.headers.erase(request.headers.begin());
  request.method = first.at(0);
  request.target = first.at(1);
  const size_t length = size_t(IntegerOf(request.Header("Content-Length")));
  while (read.size() < length) {
    if (!connection.ReadMore(read)) return false;
  }
  request.body = read.substr(0, length);
  read.erase(0, length);
  return true;
}

}  // namespace

Text TestRequest::Header(TextView name) const {
  for (const Text& line : headers) {
    if (SameText(UpTo(line, ":"), name)) return Trim(After(line, ":"));
  }
  return {};
}

// The listener, port, kind and certificate are set before the accepting thread starts and stay as
// they are, so they are read without the mutex.
struct TestServer::State {
  int listener = -1;
  int port = 0;
  Kind kind = kPlain;
  std::unique_ptr<TestCertificate> certificate;  // only with TLS

  mutable std::mutex mutex;
  mutable std::condition_variable changed;
  bool closing = false;
  std::map<Text, Answer> answers;
  std::vector<TestRequest> requests;
  int connections = 0, resumed = 0;
  std::set<int> open;
  std::vector<std::thread> threads;

  void Accept() {
    for (;;) {
      const int socket = accept(listener, nullptr, nullptr);
      std::lock_guard lock(mutex);
      // A connection may still arrive after `closing` is set. It is dropped, because the
      // destructor has already taken the threads and would not join a new one.
      if (socket < 0 || closing) {
        if (socket >= 0) close(socket);
        return;
      }
      open.insert(socket);
      threads.emplace_back([this, socket, number = ++connections] {
        Serve(socket, number);
        std::lock_guard lock(mutex);
        // Taken out and closed under one lock, so the destructor can't shut down a number that the
        // system has meanwhile given to another socket.
        open.erase(socket);
        close(socket);
      });
    }
  }

  void Serve(int socket, int number) {
    // The peek happens on the connection's own thread, so a silent client doesn't keep others from
    // being accepted.
    const bool tls = kind == kTls || (kind == kEither && BeginsWithTls(socket));
    Connection connection(socket, tls ? certificate->server() : nullptr);
    if (!connection.Open()) return;
    if (connection.resumed()) {
      std::lock_guard lock(mutex);
      ++resumed;
    }
    std::string read;
    TestRequest request;
    while (ReadRequest(connection, read, request)) {
      request.connection = number;
      request.tls = tls;
      if (!Reply(connection, request)) return;
    }
  }

  // Records the request before it is answered, so WaitForRequests can return while the reply is
  // still delayed. "/item?id=2" is looked up whole, then as "/item", then as "*". The answer is
  // returned as a copy and runs without the mutex, so it may call On() or requests() itself.
  Answer AnswerTo(const TestRequest& request) {
    std::lock_guard lock(mutex);
    requests.push_back(request);
    changed.notify_all();
    auto found = answers.find(request.target);
    if (found == answers.end()) found = answers.find(UpTo(request.target, "?"));
    if (found == answers.end()) found = answers.find("*");
    if (found != answers.end()) return found->second;
    return [](const TestRequest&) { return TestReply{.status = 404, .body = "Nothing here"}; };
  }

  // Sleeps for that time, but wakes at once when the destructor begins. Arriving requests notify
  // the same variable; the predicate sends it back to sleep.
  bool IsClosingWithin(std::chrono::milliseconds time) {
    std::unique_lock lock(mutex);
    return time.count() > 0 && changed.wait_for(lock, time, [this] { return closing; });
  }

  // False when the connection is over.
  bool Reply(Connection& connection, const TestRequest& request) {
    TestReply reply = AnswerTo(request)(request);
    if (IsClosingWithin(reply.delay)) return false;
    if (reply.gzip) {
      reply.body = Gzipped(reply.body);
      reply.headers.push_back("Content-Encoding: gzip");
    }
    // Counted after compression. A reply that is cut or stalls still announces its full length, so
    // the reader can tell that something is missing.
    if (reply.end != TestReply::kNoLength) {
      reply.headers.push_back("Content-Length: " + NumberText(reply.body.size()));
    }
    Text message = "HTTP/1.1 " + NumberText(reply.status) + " " + Reason(reply.status);
    for (const Text& header : reply.headers) message += "\r\n" + header;
    message += "\r\n\r\n";
    // Each turn writes what is pending and puts the next byte in its place. For "abc" the head
    // goes out first, then "a" and "b", each after a pause; "c" is left in `message` for the write
    // below.
    while (reply.pace.count() > 0 && !reply.body.empty()) {
      if (!connection.Write(std::exchange(message, Text(1, reply.body.front())))) return false;
      reply.body.erase(0, 1);
      if (IsClosingWithin(reply.pace)) return false;
    }
    const bool partly = reply.end == TestReply::kCut || reply.end == TestReply::kStall;
    if (request.method != "HEAD") {
      message += partly ? reply.body.substr(0, reply.endAfter) : reply.body;
    }
    if (!connection.Write(message)) return false;
    if (reply.end == TestReply::kStall) {
      std::string ignored;
      while (connection.ReadMore(ignored)) {
      }
    }
    // False makes Serve return, which closes the socket. For kNoLength that closing is what marks
    // the end of the body.
    return reply.end == TestReply::kWhole;
  }
};

TestServer::TestServer(Kind kind) : state_(std::make_unique<State>()) {
  state_->kind = kind;
  if (kind != kPlain) state_->certificate = std::make_unique<TestCertificate>();
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  socklen_t size = sizeof address;
  auto* const plain = reinterpret_cast<sockaddr*>(&address);
  state_->listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  // The port in `address` is still 0, so bind picks a free one and getsockname tells which.
  if (bind(state_->listener, plain, size) != 0 || listen(state_->listener, 64) != 0 ||
      getsockname(state_->listener, plain, &size) != 0) {
    throw std::runtime_error("no port for the test server");
  }
  state_->port = ntohs(address.sin_port);
  state_->threads.emplace_back([state = state_.get()] { state->Accept(); });
}

TestServer::~TestServer() {
  std::vector<std::thread> threads;
  {
    std::lock_guard lock(state_->mutex);
    state_->closing = true;
    state_->changed.notify_all();
    // Only shut down, not closed: a blocked read returns, and the thread that serves the socket
    // closes it itself.
    for (const int socket : state_->open) shutdown(socket, SHUT_RDWR);
    // Joined outside the lock, since every connection's thread needs the mutex on its way out.
    threads = std::move(state_->threads);
  }
  shutdown(state_->listener, SHUT_RDWR);
  for (std::thread& thread : threads) thread.join();
  close(state_->listener);
}

Text TestServer::hostAndPort() const { return "127.0.0.1:" + NumberText(state_->port); }

Text TestServer::Url(TextView target) const {
  return (state_->certificate ? "https://" : "http://") + hostAndPort() + Text(target);
}

// Only for kTls and kEither; a plain server has no certificate.
std::filesystem::path TestServer::certificateFile() const { return state_->certificate->file(); }

void TestServer::On(TextView target, TestReply reply) {
  On(target, [reply = std::move(reply)](const TestRequest&) { return reply; });
}

// Replaces an earlier answer for the same target. A request that is being answered keeps its copy
// of the old one.
void TestServer::On(TextView target, Answer answer) {
  std::lock_guard lock(state_->mutex);
  state_->answers[Text(target)] = std::move(answer);
}

std::vector<TestRequest> TestServer::requests() const {
  std::lock_guard lock(state_->mutex);
  return state_->requests;
}

bool TestServer::WaitForRequests(size_t count) const {
  std::unique_lock lock(state_->mutex);
  return state_->changed.wait_for(lock, std::chrono::seconds(10),
                                  [&] { return state_->requests.size() >= count; });
}

int TestServer::connections() const {
  std::lock_guard lock(state_->mutex);
  return state_->connections;
}

int TestServer::resumed() const {
  std::lock_guard lock(state_->mutex);
  return state_->resumed;
}

}  // namespace vantorel
