#include "platform/web_requests.h"

#include <algorithm>
#include <array>

#include "toolkit/encoding.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

constexpr TextView kAgent = "Mozilla/4.0 (compatible; MSIE 9.0; Windows NT 6.1)";
constexpr TextView kTextAgent =
    "Mozilla/4.0 (compatible; MSIE 9.0; Windows NT 6.1; X4VRN; .NET CLR 2.0.50727; "
    ".NET CLR 3.0.04506.648; .NET CLR 3.5.21022)";
constexpr TextView kPlainAgent = "Mozilla/4.0 (compatible; MSIE 6.0; Windows NT 5.0)";
constexpr TextView kSessionAgent = "viri.roz";
constexpr TextView kFormType = "Content-Type: application/x-www-form-urlencoded";

constexpr int kMostRepeats = 5;

using Lines = std::vector<Text>;

void AddIfMissing(Lines& headers, const Text& line) {
  const auto same = [&](const Text& other) {
    return SameText(HeaderName(other), HeaderName(line));
  };
  if (std::ranges::none_of(headers, same)) headers.push_back(line);
}

Text MethodName(int method) {
  constexpr std::array<const char*, 8> kMethods = {"GET",     "POST",   "HEAD",  "PUT",
                                                   "OPTIONS", "DELETE", "TRACE", "CONNECT"};
  return kMethods[method >= 0 && method < 8 ? size_t(method) : 0];
}

// What a browser would send too.
Lines UsualHeaders(TextView url, const WebOptions& options) {
  if (!options.completeHeaders) return {};
  return {"Accept: */*", "Referer: " + Text(url), "Accept-Language: zh-cn"};
}

// The request that the options describe; `usual` are headers for those that the caller's block
// lacks. The block is handed back as it is sent.
HttpRequest RequestFor(TextView url, const WebOptions& options, const Lines& usual,
                       bool normalise) {
  HttpRequest request{.url = url, .method = MethodName(options.method)};
  Lines& headers = request.headers;
  if (options.headers) headers = Split(*options.headers, "\r\n");
  for (const Text& line : usual) AddIfMissing(headers, line);
  if (normalise) headers = Split(NormaliseHeaderNames(Join(headers, "\r\n")), "\r\n");
  if (options.cookies) {
    request.useCookieStore = false;
    *options.cookies = Trim(Remove(*options.cookies, "Cookie:", Letters::kAnyCase));
    if (!options.cookies->empty()) {
      // A block that has been used before still holds the cookies of that time.
      std::erase_if(headers, [](const Text& line) { return SameText(HeaderName(line), "Cookie"); });
      headers.push_back("Cookie: " + *options.cookies);
    }
  }
  if (options.headers) *options.headers = Join(headers, "\r\n");
  request.body = options.body.empty() ? BytesOfText(options.form) : options.body;
  request.sendBody = request.method == "POST" || request.method == "PUT" ||
                     (request.method != "GET" && !request.body.empty());
  request.followRedirects = !options.noRedirect;
  request.proxy = options.proxy;
  return request;
}

// Hands back what the response says beside its body. `mergedOut`: what the caller gets as the
// response's cookies are the merged ones.
void HandBack(const HttpReply& reply, const WebOptions& options, bool merge, bool mergedOut) {
  if (options.headersOut) *options.headersOut = reply.headers;
  if (options.statusOut) *options.statusOut = reply.status;
  if (options.replyOut) {
    *options.replyOut = {reply.status, reply.complete, reply.headers,  {},
                         reply.url,    reply.redirect, reply.tooLarge, reply.unmeasured};
  }
  Lines items;
  for (const Text& cookie : reply.Cookies()) items.push_back(Trim(UpTo(cookie, ";")));
  Text fresh = Join(items, "; ");
  if (options.cookies && merge) {
    const Text merged = MergeCookies(*options.cookies, fresh);
    if (mergedOut) fresh = merged;
  }
  if (options.cookiesOut) *options.cookiesOut = fresh;
}

// A body that was cut can't be told from a whole one any more, so it is none.
Bytes WholeBody(HttpReply& reply) { return reply.complete ? std::move(reply.body) : Bytes(); }

// What the server names counts, then what the page names first: pages in GBK name UTF-8 as well,
// for their scripts.
bool SaysUtf8(const HttpReply& reply) {
  constexpr size_t kHead = 1024;  // of a page; where it names its encoding
  const Text head = reply.body.raw().substr(0, kHead);
  for (const Text& told : {reply.Header("Content-Type"), head}) {
    const size_t at = Find(told, "charset=", 0, Letters::kAnyCase);
    constexpr size_t kLongest = TextView("charset=\"utf-8").size();
    if (at != kNotFound) return Contains(told.substr(at, kLongest), "utf-8", Letters::kAnyCase);
  }
  return Contains(reply.headers + head, "utf-8", Letters::kAnyCase);
}

// Where a page that has moved for good is read next. Some servers name only the new host.
Text NewAddress(const Text& target, const Text& old) {
  if (GetUrlPath(target) != "/") return target;
  return UpTo(target, "://") + "://" + GetUrlHost(target, false, true) + GetUrlPath(old);
}

}  // namespace

Bytes WebRequestBytes(TextView url, const WebOptions& options) {
  Lines usual = UsualHeaders(url, options);
  if (options.completeHeaders && options.method == WebOptions::kPost) usual.push_back(kFormType);
  HttpRequest request = RequestFor(url, options, usual, options.normaliseHeaderNames);
  AddIfMissing(request.headers, "User-Agent: " + Text(kAgent));
  HttpReply reply = Fetch(request);
  HandBack(reply, options, options.mergeCookies, true);
  return WholeBody(reply);
}

Text WebRequestText(TextView url, const WebOptions& options) {
  WebOptions own = options;
  Text block;
  if (!own.headers) own.headers = &block;
  Text address = url;
  for (int repeats = 0; repeats <= kMostRepeats; ++repeats) {
    HttpRequest request = RequestFor(
        address, own, {"Referer: " + address, "Accept: */*", "Accept-Language: zh-cn", kFormType},
        false);
    AddIfMissing(request.headers, "User-Agent: " + Text(kTextAgent));
    request.method = own.method == WebOptions::kPost ? "POST" : "GET";
    request.sendBody = own.method != WebOptions::kGet;
    HttpReply reply = Fetch(request);
    HandBack(reply, own, true, false);
    if (own.locationOut) {
      *own.locationOut = reply.Header("Location");
      if (own.locationOut->empty()) *own.locationOut = reply.headers;
    }
    if (reply.status != 301 || reply.redirect.empty()) {
      const bool utf8 = SaysUtf8(reply);
      const Bytes body = WholeBody(reply);
      if (own.sentOut) *own.sentOut = body;
      return utf8 ? Utf8BytesToGbkText(body) : TextOfBytes(body);
    }
    address = NewAddress(reply.redirect, reply.url);
  }
  return {};
}

HttpRequest WinHttpRequest(TextView url, const WebOptions& options) {
  Lines usual = UsualHeaders(url, options);
  if (options.completeHeaders) usual.push_back("User-Agent: " + Text(kAgent));
  if (options.completeHeaders && options.method == WebOptions::kPost) usual.push_back(kFormType);
  HttpRequest request = RequestFor(url, options, usual, options.normaliseHeaderNames);
  request.proxyUser = options.proxyUser;
  request.proxyPassword = options.proxyPassword;
  if (options.timeoutSeconds != -1) {
    const std::chrono::seconds limit(options.timeoutSeconds > 0 ? options.timeoutSeconds : 15);
    request.connectLimit = request.stallLimit = limit;
  }
  return request;
}

Bytes WinHttpRequestBytes(TextView url, const WebOptions& options) {
  HttpReply reply = Fetch(WinHttpRequest(url, options));
  HandBack(reply, options, options.mergeCookies, true);
  return WholeBody(reply);
}

Text FetchUrlText(TextView url) { return TextOfBytes(WebRequestBytes(url)); }

HttpRequest PlainReadRequest(TextView url) {
  return {.url = url, .headers = {"Accept: */*", "User-Agent: " + Text(kPlainAgent)}};
}

Bytes PlainRead(TextView url) {
  HttpReply reply = Fetch(PlainReadRequest(url));
  return reply.ok() ? std::move(reply.body) : Bytes();
}

HttpRequest HttpSession::Request(TextView url, const std::optional<Text>& form) const {
  HttpRequest request{.url = Replace(url, "\\", "/")};
  if (form) {
    request.method = "POST";
    request.headers.push_back(kFormType);
    request.body = BytesOfText(*form);
    request.sendBody = true;
  }
  request.headers.push_back("User-Agent: " + Text(kSessionAgent));
  return request;
}

Bytes HttpSession::Get(TextView url) const {
  HttpReply reply = Fetch(Request(url));
  return WholeBody(reply);
}

Bytes HttpSession::PostForm(TextView url, TextView form) const {
  HttpReply reply = Fetch(Request(url, Text(form)));
  return WholeBody(reply);
}

}  // namespace vantorel
