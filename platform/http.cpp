#include "platform/http.h"

#include <curl/curl.h>

#include <algorithm>
#include <cctype>
#include <optional>
#include <set>

#include "platform/cookies.h"
#include "platform/curl_crawl.h"
#include "platform/http_exchange.h"
#include "platform/plain_hosts.h"
#include "platform/server_patience.h"
#include "platform/shared.h"
#include "platform/worker.h"
#include "toolkit/encoding.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

using Clock = std::chrono::steady_clock;

constexpr int kMostRedirects = 10;

Shared<HttpAnswerer>& Answerer() {
  static auto* const answerer = new Shared<HttpAnswerer>;
  return *answerer;
}

// Every byte that can't stand in an address (GBK characters, blanks, line breaks) escaped.
Text Escaped(TextView address) {
  constexpr std::string_view kPlain = "-._~:/?[]@!$&'()*+,;=%";
  constexpr char kDigits[] = "0123456789ABCDEF";
  Text url;
  for (const unsigned char c : address) {
    if (c < 0x80 && (std::isalnum(c) || kPlain.find(char(c)) != kPlain.npos)) {
      url += char(c);
    } else {
      url += {'%', kDigits[c >> 4], kDigits[c & 15]};
    }
  }
  return url;
}

// As it goes over the wire: with a scheme and without a fragment. Its path is UTF-8 whatever the
// page is, as browsers send it; the query is what the site's own scripts would make of it.
Text WireAddress(TextView written) {
  const Text address = Trim(UpTo(written, "#"));
  const Bytes path = BytesOfText(UpTo(address, "?"));
  const Text url = Escaped(IsUtf8(path) ? path.raw() : GbkToUtf8(path.raw()).raw()) +
                   Escaped(address.substr(path.size()));
  const size_t scheme = Find(url, "://");
  const bool has = scheme != kNotFound && scheme < std::string_view(url).find_first_of("/?");
  return has ? url : (url.starts_with("//") ? "http:" : "http://") + url;
}

bool IsWeb(const Text& url) {
  return StartsWith(url, "http://", Letters::kAnyCase) ||
         StartsWith(url, "https://", Letters::kAnyCase);
}

// libcurl would take "http:///a.jpg" for a host "a.jpg".
bool HasHost(const Text& url) { return !UpTo(UpTo(After(url, "://"), "/"), "?").empty(); }

// Where the response sends the reader, or nothing.
Text RedirectTarget(const HttpReply& reply, const Text& url) {
  const int status = reply.status;
  if (status != 301 && status != 302 && status != 303 && status != 307 && status != 308) return {};
  const Text location = Escaped(UpTo(reply.Header("Location"), "#"));
  const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parts(curl_url(), curl_url_cleanup);
  char* target = nullptr;
  if (location.empty() || curl_url_set(parts.get(), CURLUPART_URL, url.c_str(), 0) != CURLUE_OK ||
      curl_url_set(parts.get(), CURLUPART_URL, location.c_str(), 0) != CURLUE_OK ||
      curl_url_get(parts.get(), CURLUPART_URL, &target, 0) != CURLUE_OK) {
    return {};
  }
  const Text found = target;
  curl_free(target);
  return IsWeb(found) ? found : Text();
}

bool IsHeader(const Text& line, TextView name) { return SameText(HeaderName(line), name); }

Text HostAndPort(const Text& url) { return GetUrlHost(url, false, true); }

void Redirect(HttpRequest& request, int status, const Text& target) {
  if ((status == 303 && request.method != "HEAD") || (status <= 302 && request.method == "POST")) {
    request.method = "GET";
    request.sendBody = false;
  }
  // What was meant for one host is not for another one, nor for everybody on the way.
  if (HostAndPort(request.url) != HostAndPort(target) ||
      (StartsWith(request.url, "https:", Letters::kAnyCase) &&
       !StartsWith(target, "https:", Letters::kAnyCase))) {
    std::erase_if(request.headers, [](const Text& line) {
      return IsHeader(line, "Host") || IsHeader(line, "Cookie") || IsHeader(line, "Authorization");
    });
  }
  request.url = target;
}

// One request with the cookies of the store, if it takes part.
HttpReply Send(HttpRequest& request) {
  ThrowIfStopped();
  Text cookies;
  if (request.useCookieStore &&
      std::ranges::none_of(request.headers, [](const Text& l) { return IsHeader(l, "Cookie"); })) {
    cookies = CookiesFor(request.url);
  }
  if (!cookies.empty()) request.headers.push_back("Cookie: " + cookies);
  HttpReply reply;
  const auto sent = Clock::now();
  if (const HttpAnswerer answerer = Answerer().get()) {
    reply = answerer(request);
    if (request.sink && reply.status / 100 == 2) {
      const Bytes body = std::exchange(reply.body, {});
      if (!request.sink(reply, body.raw())) reply.complete = false;
    }
  } else {
    reply = Exchange(request);
  }
  if (reply.status == 0 || reply.status >= 500) AnswersWithin::Spend(Clock::now() - sent);
  if (!cookies.empty()) request.headers.pop_back();
  if (request.useCookieStore) {
    for (const Text& cookie : reply.Cookies()) StoreCookie(request.url, cookie);
  }
  reply.url = request.url;
  return reply;
}

PlainHosts& ThePlainHosts() {
  static auto* const hosts = new PlainHosts;
  return *hosts;
}

// A plain request that would lack cookies which came over https goes over https, so that it has the
// user's login. Where the host doesn't answer there, or has just redirected from there to the plain
// address, it goes as it is, without them. `sent` are the addresses of this read so far.
HttpReply SendWithLogin(HttpRequest& request, std::set<Text>& sent) {
  const Text plain = request.url, secure = "https://" + After(plain, "://");
  sent.insert(plain);
  if (!request.useCookieStore || !StartsWith(plain, "http:", Letters::kAnyCase) ||
      !HasHttpsCookiesFor(plain) || ThePlainHosts().Has(HostAndPort(plain)) ||
      !sent.insert(secure).second) {
    return Send(request);
  }
  request.url = secure;
  HttpReply reply = Send(request);
  if (reply.status != 0) return reply;
  request.url = plain;
  reply = Send(request);
  if (reply.status != 0 && !StartsWith(RedirectTarget(reply, plain), "https:")) {
    ThePlainHosts().Add(HostAndPort(plain));
  }
  return reply;
}

// When the reads of this thread are over: see ReadsWithin.
thread_local Clock::time_point t_end = Clock::time_point::max();

// Slow redirects crawl together, although each of them is answered in time.
bool RedirectsCrawl(std::optional<CrawlWatch>& watch, CrawlWatch::Clock::time_point lastAsked) {
  if (!WindingDown()) return false;
  if (!watch) watch.emplace(CurrentWindDown(), 0, lastAsked);
  const auto now = CrawlWatch::Clock::now();
  return now >= watch->Deadline(0, now, {});
}

}  // namespace

std::vector<Text> HttpReply::Headers(TextView name) const {
  std::vector<Text> values;
  for (const Text& line : Split(headers, "\r\n")) {
    if (IsHeader(line, name)) values.push_back(HeaderValue(line));
  }
  return values;
}

Text HttpReply::Header(TextView name) const {
  const std::vector<Text> values = Headers(name);
  return values.empty() ? Text() : values.back();
}

std::vector<Text> HttpReply::Cookies() const {
  constexpr size_t kMostCookies = 50;
  std::vector<Text> all = Headers("Set-Cookie");
  if (all.size() > kMostCookies) all.erase(all.begin(), all.end() - kMostCookies);
  return all;
}

bool HttpReply::IsPart(int64_t begin, int64_t end, int64_t total) const {
  return Header("Content-Range") ==
         "bytes " + NumberText(begin) + "-" + NumberText(end - 1) + "/" + NumberText(total);
}

ReadsWithin::ReadsWithin(std::chrono::milliseconds time) : before_(t_end) {
  t_end = std::min(t_end, Clock::now() + time);
}

ReadsWithin::~ReadsWithin() { t_end = before_; }

HttpReply Fetch(const HttpRequest& wanted) {
  const auto begin = Clock::now();
  HttpRequest asked = wanted;
  if (t_end != Clock::time_point::max()) {
    const auto left = std::chrono::floor<std::chrono::milliseconds>(t_end - begin);
    if (left.count() <= 0) return {.url = WireAddress(asked.url)};
    asked.wholeLimit = asked.wholeLimit.count() > 0 ? std::min(asked.wholeLimit, left) : left;
  }
  HttpRequest request = asked;
  request.url = WireAddress(asked.url);
  ThrowIfStopped();
  if (!HasHost(request.url)) return {.url = request.url};
  std::optional<CrawlWatch> crawl;
  std::set<Text> addresses;
  for (int redirects = 0;; ++redirects) {
    const auto sent = std::chrono::steady_clock::now();
    HttpReply reply = SendWithLogin(request, addresses);
    reply.redirect = RedirectTarget(reply, request.url);
    if (reply.redirect.empty() || !asked.followRedirects) return reply;
    if (redirects == kMostRedirects || RedirectsCrawl(crawl, sent)) {
      reply.complete = false;
      return reply;
    }
    Redirect(request, reply.status, reply.redirect);
    if (asked.wholeLimit.count() > 0) {
      const auto used = std::chrono::steady_clock::now() - begin;
      request.wholeLimit =
          std::max(std::chrono::milliseconds(1),
                   asked.wholeLimit - std::chrono::ceil<std::chrono::milliseconds>(used));
    }
  }
}

void AnswerHttpWith(HttpAnswerer answerer) { Answerer() = std::move(answerer); }

}  // namespace vantorel
