#include "platform/web_requests.h"

#include <gmock/gmock.h>
#include <stdlib.h>

#include "platform/cookies.h"
#include "platform/worker.h"
#include "tests/support/test_server.h"
#include "toolkit/encoding.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::ElementsAreArray;

struct Routine {
  const char* name;
  std::function<Text(const Text& url)> read;
};
const std::vector<Routine> kRoutines = {
    {"WebRequestBytes", [](const Text& url) { return TextOfBytes(WebRequestBytes(url)); }},
    {"WebRequestText", [](const Text& url) { return WebRequestText(url); }},
    {"WinHttpRequestBytes", [](const Text& url) { return TextOfBytes(WinHttpRequestBytes(url)); }},
    {"FetchUrlText", [](const Text& url) { return FetchUrlText(url); }},
    {"PlainRead", [](const Text& url) { return TextOfBytes(PlainRead(url)); }},
    {"Get", [](const Text& url) { return TextOfBytes(g_httpSession.Get(url)); }},
    {"PostForm", [](const Text& url) { return TextOfBytes(g_httpSession.PostForm(url, "a=1")); }},
};

TEST(EveryRequestRoutine, ReadsWholePagesAndNothingElse) {
  TestServer server, stranger(TestServer::kTls);
  server.On("/login",
            {.status = 302, .headers = {"Set-Cookie: user=1; path=/", "Location: /page"}});
  server.On("/page", {.body = "商品", .gzip = true});
  server.On("/cut", {.body = "12345", .end = TestReply::kCut, .endAfter = 3});
  stranger.On("/", {.body = "not to be trusted"});
  for (const Routine& routine : kRoutines) {
    SCOPED_TRACE(routine.name);
    ClearCookies();
    EXPECT_EQ(routine.read(server.Url("/login")), "商品");
    EXPECT_EQ(server.requests().back().Header("Cookie"), "user=1");
    EXPECT_EQ(routine.read(server.Url("/cut")), "");
    EXPECT_EQ(routine.read(stranger.Url("/")), "");
  }
  EXPECT_TRUE(stranger.requests().empty());
  ClearCookies();
}

TEST(EveryRequestRoutine, EndsAtOnceWhenItsWorkerIsStopped) {
  TestServer server;
  server.On("/", {.delay = 1h});
  size_t requests = 0;
  for (const Routine& routine : kRoutines) {
    Worker worker = Worker::Start([&] { routine.read(server.Url("/")); });
    ASSERT_TRUE(server.WaitForRequests(++requests));
    worker.RequestStop();
    EXPECT_TRUE(worker.WaitForEnd(200ms)) << routine.name;
  }
}

TEST(WebRequests, SendTheHeadersThatSitesKnowThemBy) {
  TestServer server;
  const Text url = server.Url("/"), host = "Host: " + server.hostAndPort();
  const Text referer = "Referer: " + url, accept = "Accept: */*",
             chinese = "Accept-Language: zh-cn";
  const Text form = "Content-Type: application/x-www-form-urlencoded";
  const Text agent = "User-Agent: Mozilla/4.0 (compatible; MSIE 9.0; Windows NT 6.1)";
  const Text longAgent =
      "User-Agent: Mozilla/4.0 (compatible; MSIE 9.0; Windows NT 6.1; X4VRN; .NET CLR 2.0.50727; "
      ".NET CLR 3.0.04506.648; .NET CLR 3.5.21022)";
  const std::vector<std::vector<Text>> sent = {
      {host, accept, referer, chinese, agent},
      {host, referer, accept, chinese, form, longAgent},
      {host, accept, referer, chinese, agent},
      {host, accept, referer, chinese, agent},
      {host, accept, "User-Agent: Mozilla/4.0 (compatible; MSIE 6.0; Windows NT 5.0)"},
      {host, "User-Agent: viri.roz"},
      {host, form, "User-Agent: viri.roz", "Content-Length: 3"},
  };
  for (size_t i = 0; i < kRoutines.size(); ++i) {
    kRoutines[i].read(url);
    EXPECT_THAT(server.requests().back().headers, ElementsAreArray(sent[i])) << kRoutines[i].name;
  }

  Text block = "user-agent: Shop\r\nno header\r\nreferer: http://shop.example/";
  WebRequestBytes(url, {.method = WebOptions::kPost, .form = "名=1", .headers = &block});
  EXPECT_EQ(block, "User-Agent: Shop\r\nReferer: http://shop.example/\r\n" + accept + "\r\n" +
                       chinese + "\r\n" + form);
  EXPECT_EQ(server.requests().back().body, "名=1");
  EXPECT_THAT(server.requests().back().headers,
              ElementsAre(host, "User-Agent: Shop", "Referer: http://shop.example/", accept,
                          chinese, form, "Content-Length: 4"));
}

TEST(WebRequests, NumberTheMethods) {
  TestServer server;
  const Text url = server.Url("/");
  const std::vector<Text> methods = {"GET",    "POST",  "HEAD",    "PUT", "OPTIONS",
                                     "DELETE", "TRACE", "CONNECT", "GET"};
  for (int i = 0; i < int(methods.size()); ++i) {
    for (const auto read : {WebRequestBytes, WinHttpRequestBytes}) {
      read(url, {.method = i, .form = "x=1"});
      EXPECT_EQ(server.requests().back().method, methods[i]);
      const bool hasBody = methods[i] != "GET" && methods[i] != "HEAD";
      EXPECT_EQ(server.requests().back().body, hasBody ? "x=1" : "") << i;
    }
    WebRequestText(url, {.method = i, .form = "x=1"});
    EXPECT_EQ(server.requests().back().method, i == 1 ? "POST" : "GET");
    EXPECT_EQ(server.requests().back().body, i == 0 ? "" : "x=1") << i;
  }
}

TEST(WebRequests, KeepACookieJarForTheCallerAndLeaveTheStoreAlone) {
  TestServer server;
  const Text url = server.Url("/");
  StoreCookie(url, "store=1");
  server.On("/", {.headers = {"set-cookie: b=2; path=/", "Set-Cookie: c=deleted",
                              "X-Long: " + Text(6000, 'x')}});
  for (const auto read : {WebRequestBytes, WinHttpRequestBytes}) {
    Text jar = "Cookie: a=1; c=3", fresh, block, headers;
    const WebOptions options{
        .cookies = &jar, .cookiesOut = &fresh, .headers = &block, .headersOut = &headers};
    read(url, options);
    EXPECT_EQ(server.requests().back().Header("Cookie"), "a=1; c=3");
    EXPECT_EQ(jar, "b=2; a=1");
    EXPECT_EQ(fresh, "b=2; a=1");
    EXPECT_TRUE(StartsWith(headers, "HTTP/1.1 200 OK\r\nset-cookie: b=2"));
    read(url, options);
    EXPECT_EQ(server.requests().back().Header("Cookie"), "b=2; a=1");
    EXPECT_EQ(CountOccurrences(block, "Cookie:"), 1);
    Text kept = "a=1";
    read(url, {.cookies = &kept, .cookiesOut = &fresh, .mergeCookies = false});
    EXPECT_EQ(kept, "a=1");
    EXPECT_EQ(fresh, "b=2; c=deleted");
  }
  Text jar = "a=1", fresh;
  WebRequestText(url, {.cookies = &jar, .cookiesOut = &fresh});
  EXPECT_EQ(jar, "b=2; a=1");
  EXPECT_EQ(fresh, "b=2;c=deleted");
  EXPECT_EQ(CookiesFor(url), "store=1");
  jar.clear();
  WebRequestText(url, {.cookies = &jar});
  EXPECT_EQ(server.requests().back().Header("Cookie"), "") << "passed, though empty";
}

TEST(WebRequests, GoThroughTheProxyThatTheyOrTheSystemAreGiven) {
  TestServer proxy;
  proxy.On("http://shop.example/", {.body = "by proxy"});
  const Text url = "http://shop.example/", through = proxy.hostAndPort();
  EXPECT_EQ(TextOfBytes(WebRequestBytes(url, {.proxy = through})), "by proxy");
  EXPECT_EQ(WebRequestText(url, {.proxy = through}), "by proxy");
  EXPECT_EQ(TextOfBytes(WinHttpRequestBytes(
                url, {.proxy = through, .proxyUser = "me", .proxyPassword = "secret"})),
            "by proxy");
  EXPECT_EQ(proxy.requests().back().Header("Proxy-Authorization"), "Basic bWU6c2VjcmV0");

  setenv("http_proxy", through.c_str(), 1);
  for (const Routine& routine : kRoutines) EXPECT_EQ(routine.read(url), "by proxy") << routine.name;
  EXPECT_EQ(TextOfBytes(g_httpSession.Get("http:\\\\shop.example\\")), "by proxy");
  EXPECT_EQ(TextOfBytes(g_httpSession.PostForm(url, "")), "by proxy");
  EXPECT_EQ(proxy.requests().back().Header("Content-Length"), "0");
}

TEST(WebRequests, ErrorPagesArePagesButNoFiles) {
  TestServer server;
  const Text url = server.Url("/missing");
  EXPECT_EQ(FetchUrlText(url), "Nothing here");
  EXPECT_EQ(TextOfBytes(g_httpSession.Get(url)), "Nothing here");
  EXPECT_TRUE(PlainRead(url).empty());
}

TEST(WebRequestText, ConvertsWhatSaysThatItIsUtf8) {
  TestServer server;
  const Bytes utf8 = GbkToUtf8("<meta charset=UTF-8>宝贝");
  const Text body(utf8.data(), utf8.size());
  server.On("/meta", {.body = body});
  server.On("/header",
            {.headers = {"Content-Type: text/html; charset=Utf-8"}, .body = body.substr(20)});
  server.On("/xml", {.body = "<?xml encoding=\"utf-8\"?>" + body.substr(20)});
  EXPECT_EQ(WebRequestText(server.Url("/meta")), "<meta charset=UTF-8>宝贝");
  EXPECT_EQ(WebRequestText(server.Url("/header")), "宝贝");
  EXPECT_EQ(WebRequestText(server.Url("/xml")), "<?xml encoding=\"utf-8\"?>宝贝");

  const Text scripts = "<script charset=\"utf-8\">宝贝", gbk = "<meta charset=\"gbk\">" + scripts;
  server.On("/gbk", {.body = gbk});
  server.On("/gbk-header", {.headers = {"Content-Type: text/html;charset=GBK"}, .body = scripts});
  EXPECT_EQ(WebRequestText(server.Url("/gbk")), gbk);
  EXPECT_EQ(WebRequestText(server.Url("/gbk-header")), scripts);
}

TEST(WebRequestText, ReadsAPageThatMovedForGoodEvenWhenRedirectsAreOff) {
  TestServer server, moved;
  moved.On("/item?id=1", {.body = "here"});
  Text location;
  const auto read = [&](const Text& target) {
    server.On("/item", {.status = 301, .headers = {"Location: " + target}});
    Text jar = "a=1", block;
    return WebRequestText(
        server.Url("/item?id=1"),
        {.cookies = &jar, .headers = &block, .locationOut = &location, .noRedirect = true});
  };
  EXPECT_EQ(read("http://" + moved.hostAndPort()), "here") << "only the host is new";
  EXPECT_EQ(moved.requests().back().Header("Referer"), server.Url("/item?id=1"));
  EXPECT_TRUE(StartsWith(location, "HTTP/1.1 200 OK"));
  EXPECT_EQ(read(moved.Url("/item?id=1")), "here");
  EXPECT_EQ(read("/item"), "") << "a page that points to itself";

  server.On("/other", {.status = 302, .headers = {"Location: /elsewhere"}, .body = "moved"});
  EXPECT_EQ(WebRequestText(server.Url("/other"), {.locationOut = &location, .noRedirect = true}),
            "moved");
  EXPECT_EQ(location, "/elsewhere");
}

}  // namespace
}  // namespace vantorel
