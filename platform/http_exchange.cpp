#include "platform/http_exchange.h"

#include <netdb.h>

#include <algorithm>
#include <exception>

#include "platform/curl_line.h"
#include "platform/server_patience.h"
#include "platform/system_proxy.h"
#include "toolkit/gzip.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

// Of all headers of a response together, those behind its body too.
constexpr size_t kLargestHeaders = 1 << 20;

struct Receiver {
  const HttpRequest& request;
  HttpReply& reply;
  CurlLine& line;
  bool inHeaders = false;
  size_t headersSize = 0;
  std::string body;
  std::exception_ptr thrown;  // by the sink; libcurl must not be unwound

  static size_t TakeHeader(const char* data, size_t, size_t size, void* self) {
    auto& receiver = *static_cast<Receiver*>(self);
    receiver.headersSize += size;
    if (receiver.headersSize > kLargestHeaders) return CURL_WRITEFUNC_ERROR;
    receiver.TakeHeaderLine({data, size});
    return size;
  }
  static size_t TakeBody(const char* data, size_t, size_t size, void* self) {
    return static_cast<Receiver*>(self)->TakePiece({data, size}) ? size : CURL_WRITEFUNC_ERROR;
  }

 private:
  void TakeHeaderLine(std::string_view text) {
    line.Heard();
    while (!text.empty() && (text.back() == '\n' || text.back() == '\r')) text.remove_suffix(1);
    if (text.starts_with("HTTP/")) {  // a "100 Continue" may have come before
      reply.headers.clear();
      inHeaders = true;
    }
    if (!inHeaders) return;  // headers behind a chunked body
    if (text.empty()) {
      inHeaders = false;
      long status = 0;
      curl_easy_getinfo(line.easy(), CURLINFO_RESPONSE_CODE, &status);
      reply.status = int(status);
      return;
    }
    if (!reply.headers.empty()) reply.headers += "\r\n";
    reply.headers += text;
  }

  bool TakePiece(std::string_view piece) {
    line.Heard();
    bool goOn = false;
    try {
      const bool toSink = request.sink && reply.status / 100 == 2;
      goOn = toSink ? request.sink(reply, piece) : Keep(piece);
    } catch (...) {
      thrown = std::current_exception();
    }
    line.Heard();  // the sink may have taken its time
    return goOn;
  }

  bool Keep(std::string_view piece) {
    const size_t size = body.size() + piece.size();
    if (size > kLargestBody) {
      std::string().swap(body);
      reply.tooLarge = true;
      return false;
    }
    // Growing step by step would hold a large body twice; room that is not used costs nothing.
    if (size > kLargestBody / 16) body.reserve(kLargestBody);
    body += piece;
    if (request.grown) request.grown(size);
    return true;
  }
};

class HeaderList {
 public:
  ~HeaderList() { curl_slist_free_all(list_); }
  void Add(const Text& line) { list_ = curl_slist_append(list_, line.c_str()); }
  curl_slist* get() const { return list_; }

 private:
  curl_slist* list_ = nullptr;
};

// The caller's lines in their order, and none of those that libcurl would add by itself.
void AddHeaders(const HttpRequest& request, HeaderList& list) {
  std::vector<Text> own = {"Accept", "Accept-Encoding", "Content-Type", "Expect"};
  for (Text line : request.headers) {
    // Part of a page or an address may stand in a header: it must not begin another one.
    std::erase_if(line, [](char c) { return c == '\r' || c == '\n' || c == '\0'; });
    const Text name = HeaderName(line);
    if (name.empty()) continue;
    if (SameText(name, "Content-Length")) continue;  // the body decides
    std::erase_if(own, [&](const Text& other) { return SameText(name, other); });
    // libcurl's way to write a header without a value.
    if (HeaderValue(line).empty()) line = name + ";";
    list.Add(line);
  }
  for (const Text& name : own) list.Add(name + ":");
}

void SetMethodAndBody(CURL* easy, const HttpRequest& request) {
  if (request.method == "HEAD") {
    curl_easy_setopt(easy, CURLOPT_NOBODY, 1L);
  } else if (request.sendBody) {
    curl_easy_setopt(easy, CURLOPT_POSTFIELDS, request.body.data());
    curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
  }
  curl_easy_setopt(easy, CURLOPT_CUSTOMREQUEST, request.method.c_str());
}

void SetProxy(CURL* easy, const HttpRequest& request) {
  curl_easy_setopt(easy, CURLOPT_SUPPRESS_CONNECT_HEADERS, 1L);
  if (request.proxy.empty()) {
    curl_easy_setopt(easy, CURLOPT_PROXY, SystemProxy(request.url).c_str());
    return;
  }
  curl_easy_setopt(easy, CURLOPT_PROXY, request.proxy.c_str());
  curl_easy_setopt(easy, CURLOPT_NOPROXY, "");
  if (request.proxyUser.empty()) return;
  curl_easy_setopt(easy, CURLOPT_PROXYAUTH, CURLAUTH_BASIC);
  curl_easy_setopt(easy, CURLOPT_PROXYUSERNAME, request.proxyUser.c_str());
  curl_easy_setopt(easy, CURLOPT_PROXYPASSWORD, request.proxyPassword.c_str());
}

// Some servers name the encoding of the text where only a way of packing belongs.
bool NamesCharsetAsPacking(const HttpReply& reply) {
  const Text packing = reply.Header("Content-Encoding");
  return SameText(packing, "utf-8") || SameText(packing, "gbk") || SameText(packing, "gb2312");
}

// Where libcurl couldn't find a host. It doesn't say whether the name is unknown or nobody could be
// asked. An answer comes at once; what took longer isn't waited for again.
bool HasNoAddress(const Text& host, std::chrono::steady_clock::duration waited) {
  if (waited > std::chrono::seconds(2)) return false;
  addrinfo* found = nullptr;
  const addrinfo hints{.ai_socktype = SOCK_STREAM};
  const int result = getaddrinfo(host.c_str(), nullptr, &hints, &found);
  if (result == 0) freeaddrinfo(found);
  return result == EAI_NONAME || result == EAI_NODATA;
}

}  // namespace

HttpReply Exchange(const HttpRequest& request) {
  const CurlLine::Lease line =
      CurlLine::To(GetUrlHost(request.url) + ":" + NumberText(GetUrlPort(request.url)));
  CURL* const easy = line->easy();
  HeaderList headers;
  AddHeaders(request, headers);
  HttpReply reply;
  Receiver receiver{request, reply, *line};

  curl_easy_setopt(easy, CURLOPT_URL, request.url.c_str());
  // Sites are recognised by status lines and header names as HTTP/1.1 writes them, and its
  // connections are reused as well.
  curl_easy_setopt(easy, CURLOPT_HTTP_VERSION, long(CURL_HTTP_VERSION_1_1));
  curl_easy_setopt(easy, CURLOPT_HTTPHEADER, headers.get());
  SetMethodAndBody(easy, request);
  SetProxy(easy, request);
  if (request.decodeGzip) curl_easy_setopt(easy, CURLOPT_ACCEPT_ENCODING, "gzip, deflate");
  if (request.sink) curl_easy_setopt(easy, CURLOPT_BUFFERSIZE, 256L << 10);  // for large files
  curl_easy_setopt(easy, CURLOPT_CONNECTTIMEOUT_MS, long(request.connectLimit.count()));
  curl_easy_setopt(easy, CURLOPT_HEADERFUNCTION, &Receiver::TakeHeader);
  curl_easy_setopt(easy, CURLOPT_HEADERDATA, &receiver);
  curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, &Receiver::TakeBody);
  curl_easy_setopt(easy, CURLOPT_WRITEDATA, &receiver);

  const auto begin = std::chrono::steady_clock::now();
  const CURLcode result = line->Run(
      {request.stallLimit, request.slowLimit, request.wholeLimit, AnswersWithin::ForNextAnswer()});
  NoteHost(request.url,
           result == CURLE_COULDNT_RESOLVE_HOST &&
               HasNoAddress(GetUrlHost(request.url), std::chrono::steady_clock::now() - begin));
  if (receiver.thrown) std::rethrow_exception(receiver.thrown);
  if (result == CURLE_BAD_CONTENT_ENCODING && NamesCharsetAsPacking(reply)) {
    HttpRequest again = request;
    again.decodeGzip = false;
    return Exchange(again);
  }
  constexpr int kProxyWantsPassword = 407;
  if (reply.status == kProxyWantsPassword) return {};  // no reply of the site's
  reply.body = Bytes(std::move(receiver.body));
  reply.complete = result == CURLE_OK;
  reply.unmeasured =
      reply.Header("Content-Length").empty() && reply.Header("Transfer-Encoding").empty();
  return reply;
}

}  // namespace vantorel
