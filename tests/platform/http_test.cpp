#include "platform/http.h"

#include <gmock/gmock.h>
#include <stdlib.h>

#include <QNetworkProxyFactory>
#include <atomic>

#include "platform/cookies.h"
#include "platform/curl_crawl.h"
#include "platform/disk.h"
#include "platform/server_patience.h"
#include "platform/worker.h"
#include "tests/support/test_folder.h"
#include "tests/support/test_server.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;

TEST(Http, AConnectionIsReusedAlsoAfterAnErrorAndByAnotherThread) {
  TestServer server;
  server.On("/", {.body = "页面"});
  for (int i = 0; i < 3; ++i) {
    Worker::Start([&] {
      EXPECT_EQ(TextOfBytes(Fetch({.url = server.Url("/")}).body), "页面");
      EXPECT_EQ(Fetch({.url = server.Url("/missing")}).status, 404);
    }).WaitForEnd(10s);
  }
  EXPECT_EQ(server.requests().size(), 6);
  EXPECT_EQ(server.connections(), 1);
}

TEST(Http, SendsTheHeadersOfTheCallerInTheirOrderAndNoOthers) {
  TestServer server;
  Fetch({.url = server.Url("/a b/图?q=中#part"),
         .headers = {"X-One: 1", "User-Agent: Shop\r\nX-Evil: 1", "Content-Length: 99", "X-Two:"},
         .useCookieStore = false});
  const TestRequest seen = server.requests().at(0);
  EXPECT_EQ(seen.target, "/a%20b/%E5%9B%BE?q=%D6%D0");
  EXPECT_THAT(seen.headers, ElementsAre("Host: " + server.hostAndPort(), "X-One: 1",
                                        "User-Agent: ShopX-Evil: 1", "X-Two:"));
}

struct RedirectCase {
  int status;
  Text method, methodThen, bodyThen;
};

TEST(Http, FollowsEachKindOfRedirect) {
  TestServer server, other;
  other.On("/new/place", {.body = "here"});
  for (const RedirectCase& c : std::vector<RedirectCase>{{301, "GET", "GET", ""},
                                                         {302, "POST", "GET", ""},
                                                         {303, "PUT", "GET", ""},
                                                         {303, "HEAD", "HEAD", ""},
                                                         {307, "POST", "POST", "form"},
                                                         {308, "POST", "POST", "form"}}) {
    server.On("/old", {.status = c.status, .headers = {"location: /new/there"}, .body = "moved"});
    server.On("/new/there",
              {.status = c.status, .headers = {"Location: " + other.Url("/new/place")}});
    const HttpReply reply = Fetch({.url = server.Url("/old"),
                                   .method = c.method,
                                   .headers = {"Cookie: login=secret", "X-Kept: 1"},
                                   .body = BytesOfText("form"),
                                   .sendBody = c.method != "GET" && c.method != "HEAD"});
    EXPECT_TRUE(reply.ok()) << c.status;
    EXPECT_EQ(reply.url, other.Url("/new/place"));
    EXPECT_EQ(server.requests().back().Header("Cookie"), "login=secret");
    const TestRequest last = other.requests().back();
    EXPECT_EQ(last.method, c.methodThen) << c.status;
    EXPECT_EQ(last.body, c.bodyThen) << c.status;
    EXPECT_EQ(last.Header("X-Kept"), "1");
    EXPECT_EQ(last.Header("Cookie"), "") << "it was meant for another host";
  }
}

TEST(Http, ReadsPlainAddressesOverHttpsWhereTheLoginCameThatWay) {
  StoreCookie("https://login.shop.example/", "member=7; domain=shop.example; path=/");
  std::vector<Text> sent;
  AnswerHttpWith([&](const HttpRequest& request) -> HttpReply {
    sent.push_back(request.url + (request.headers.empty() ? "" : " as member"));
    if (request.url.starts_with("https://old.")) return {};
    if (request.url != "https://back.shop.example/") return {.status = 200, .complete = true};
    return {.status = 302, .complete = true, .headers = "Location: http://back.shop.example/"};
  });
  const std::pair<Text, std::vector<Text>> cases[] = {
      {"http://item.shop.example/1", {"https://item.shop.example/1 as member"}},
      {"http://other.example/", {"http://other.example/"}},
      {"http://old.shop.example/1",
       {"https://old.shop.example/1 as member", "http://old.shop.example/1"}},
      {"http://old.shop.example/2", {"http://old.shop.example/2"}},
      {"http://back.shop.example/",
       {"https://back.shop.example/ as member", "http://back.shop.example/"}}};
  for (const auto& [url, requests] : cases) {
    EXPECT_TRUE(Fetch({.url = url}).ok()) << url;
    EXPECT_EQ(std::exchange(sent, {}), requests);
  }
  AnswerHttpWith({});
  ClearCookies();
}

TEST(Http, LeavesRedirectsThatLeadNowhereOrAwayFromTheWeb) {
  TestServer server;
  server.On("/round", {.status = 302, .headers = {"Location: /round"}});
  EXPECT_FALSE(Fetch({.url = server.Url("/round")}).complete);
  EXPECT_LT(server.requests().size(), 30);

  server.On("/file", {.status = 302, .headers = {"Location: file:///etc/hostname"}});
  EXPECT_EQ(Fetch({.url = server.Url("/file")}).status, 302);
  EXPECT_EQ(Fetch({.url = "file:///etc/hostname"}).status, 0);
  EXPECT_EQ(Fetch({.url = server.Url("/round"), .followRedirects = false}).status, 302);
}

TEST(Http, ABodyIsOnlyWholeWhenAllOfItArrived) {
  TestServer server;
  const Text page(100'000, 'x');
  server.On("/whole", {.body = page});
  server.On("/open", {.body = page, .end = TestReply::kNoLength});
  server.On("/packed", {.body = page, .gzip = true});
  server.On("/odd", {.headers = {"Content-Encoding: UTF-8"}, .body = page});
  server.On("/cut", {.body = page, .end = TestReply::kCut, .endAfter = 500});
  server.On("/stalled", {.body = page, .end = TestReply::kStall, .endAfter = 500});
  server.On("/late", {.body = page, .delay = 10s});
  for (const char* whole : {"/whole", "/open", "/packed", "/odd"}) {
    const HttpReply reply = Fetch({.url = server.Url(whole)});
    EXPECT_TRUE(reply.ok()) << whole;
    EXPECT_EQ(TextOfBytes(reply.body), page) << whole;
  }
  for (const char* broken : {"/cut", "/stalled", "/late"}) {
    const HttpReply reply = Fetch({.url = server.Url(broken), .stallLimit = 1s});
    EXPECT_FALSE(reply.ok()) << broken;
    EXPECT_EQ(reply.body.size(), broken == Text("/late") ? 0 : 500) << broken;
  }
  EXPECT_FALSE(Fetch({.url = server.Url("/late"), .wholeLimit = 100ms}).ok());
}

TEST(Http, SilentServersShareTheTimeOfAJobAndSlowOnesAreRead) {
  TestServer server;
  server.On("/silent", {.delay = 1h});
  server.On("/slow", {.body = Text(20, 'x'), .delay = 60ms, .pace = 50ms});
  const auto timeOf = [&](const char* target, bool ok) {
    const auto begin = std::chrono::steady_clock::now();
    EXPECT_EQ(Fetch({.url = server.Url(target)}).ok(), ok) << target;
    return std::chrono::steady_clock::now() - begin;
  };
  const AnswersWithin patience(2400ms);
  EXPECT_GE(timeOf("/silent", false), 2400ms);
  EXPECT_TRUE(AnswersWithin::IsUsedUp());
  EXPECT_LT(timeOf("/silent", false), 1600ms);
  EXPECT_GT(timeOf("/slow", true), 600ms);
}

TEST(Http, GivesUpWhatOnlyDripsButNotASlowConnection) {
  TestServer server;
  server.On("/", {.body = Text(1000, 'x'), .pace = 50ms});
  const HttpReply reply = Fetch({.url = server.Url("/"), .slowLimit = 500ms});
  EXPECT_FALSE(reply.ok());
  EXPECT_LT(reply.body.size(), 100);

  const SpeedWatch::Clock::time_point begin;
  SpeedWatch watch(60s, 12'000, 0, begin);
  for (int second = 1; second < 600; ++second) {  // in bursts, as on a crowded connection
    const auto now = begin + std::chrono::seconds(second);
    EXPECT_GT(watch.Deadline(second / 30 * 9'000, now, 0s), now) << second;
  }
}

TEST(Http, ReadsNoHeadersWithoutEnd) {
  TestServer server;
  Text many;
  while (many.size() < (2 << 20)) many += "X-More: " + Text(100, 'x') + "\r\n";
  server.On("/in-front", {.headers = {many + "X-Last: 1"}, .body = "picture"});
  server.On("/behind", {.headers = {"Transfer-Encoding: chunked"},
                        .body = "7\r\npicture\r\n0\r\n" + many + "\r\n",
                        .end = TestReply::kNoLength});
  for (const char* target : {"/in-front", "/behind"}) {
    EXPECT_FALSE(Fetch({.url = server.Url(target)}).ok()) << target;
  }
}

TEST(Http, AFloodOfCookiesTakesNoLoginAway) {
  TestServer server;
  StoreCookie(server.Url("/"), "member=7; path=/");
  KeepLogin(server.Url("/"));
  StoreCookie("http://other.example/", "visit=1; path=/");
  TestReply flood{.body = "item"};
  for (int i = 0; i < 4000; ++i) {
    flood.headers.push_back("Set-Cookie: c" + NumberText(i) + "=" + NumberText(i) + "; path=/");
  }
  server.On("/", flood);
  for (int i = 0; i < 5; ++i) EXPECT_TRUE(Fetch({.url = server.Url("/")}).ok());
  EXPECT_TRUE(Contains(server.requests().back().Header("Cookie"), "member=7"));
  EXPECT_LT(server.requests().back().Header("Cookie").size(), 4000);
  EXPECT_EQ(CookiesFor("http://other.example/"), "visit=1");
}

TEST(Http, AStopEndsARunningReadAtOnce) {
  TestServer server;
  server.On("/silent", {.delay = 1h});
  server.On("/stalled", {.body = "12345", .end = TestReply::kStall, .endAfter = 2});
  size_t requests = 0;
  for (const char* target : {"/silent", "/stalled"}) {
    std::atomic<bool> wentOn = false;
    Worker worker = Worker::Start([&] {
      Fetch({.url = server.Url(target)});
      wentOn = true;
    });
    ASSERT_TRUE(server.WaitForRequests(++requests));
    worker.RequestStop();
    EXPECT_TRUE(worker.WaitForEnd(200ms)) << target;
    EXPECT_FALSE(wentOn) << target;
  }
}

TEST(Http, OnlyTrustedCertificatesAreAcceptedAndTheirSessionsResumed) {
  TestServer server(TestServer::kTls);
  server.On("/", {.headers = {"Connection: close"}, .body = "safe"});
  EXPECT_EQ(Fetch({.url = server.Url("/")}).status, 0);
  EXPECT_TRUE(server.requests().empty());

  setenv("SSL_CERT_FILE", server.certificateFile().c_str(), 1);
  for (int i = 0; i < 3; ++i) EXPECT_TRUE(Fetch({.url = server.Url("/")}).ok());
  EXPECT_EQ(server.resumed(), 2);
}

TEST(Http, AsksTheProxyWithItsPassword) {
  TestServer proxy;
  proxy.On("http://shop.example/item", {.body = "by proxy"});
  const HttpReply reply = Fetch({.url = "http://shop.example/item",
                                 .proxy = proxy.hostAndPort(),
                                 .proxyUser = "Aladdin",
                                 .proxyPassword = "open sesame"});
  EXPECT_EQ(TextOfBytes(reply.body), "by proxy");
  EXPECT_EQ(proxy.requests().at(0).Header("Proxy-Authorization"),
            "Basic QWxhZGRpbjpvcGVuIHNlc2FtZQ==");
}

void ForgetProxiesOfTheMachine() {
  for (const char* name : {"http_proxy", "HTTP_PROXY", "https_proxy", "HTTPS_PROXY", "all_proxy",
                           "ALL_PROXY", "no_proxy", "NO_PROXY"}) {
    unsetenv(name);
  }
}

TEST(Http, TakesTheWayOutThatTheSystemNamesForTheAddress) {
  ForgetProxiesOfTheMachine();
  TestServer proxy, server;
  proxy.On("*", {.body = "by proxy"});
  server.On("/", {.body = "directly"});
  const Text own = server.Url("/"), port = After(server.hostAndPort(), ":");
  const Text shop = "http://shop.localhost:" + port + "/", secure = "https://shop.localhost/";
  const struct {
    std::vector<std::pair<const char*, Text>> variables;
    Text url, reply, asked;  // what the proxy is asked for
  } cases[] = {
      {{{"http_proxy", "http://me:pass%20word@" + proxy.hostAndPort()}}, shop, "by proxy", shop},
      {{{"HTTP_PROXY", proxy.hostAndPort()}}, shop, "by proxy", shop},
      {{{"all_proxy", proxy.hostAndPort()}}, shop, "by proxy", shop},
      {{{"https_proxy", proxy.hostAndPort()}}, shop, "directly", ""},
      {{{"https_proxy", proxy.hostAndPort()}}, secure, "", "shop.localhost:443"},
      {{{"http_proxy", proxy.hostAndPort()}}, own, "directly", ""},
      {{{"http_proxy", proxy.hostAndPort()}, {"no_proxy", "a.cn, .localhost"}},
       shop,
       "directly",
       ""},
  };
  for (const auto& c : cases) {
    for (const auto& [name, value] : c.variables) setenv(name, value.c_str(), 1);
    const size_t before = proxy.requests().size();
    EXPECT_EQ(TextOfBytes(Fetch({.url = c.url}).body), c.reply) << c.variables[0].first << c.url;
    const std::vector<TestRequest> asked = proxy.requests();
    EXPECT_EQ(asked.size() > before ? asked.back().target : "", c.asked);
    for (const auto& [name, value] : c.variables) unsetenv(name);
  }
  EXPECT_EQ(proxy.requests().at(0).Header("Proxy-Authorization"), "Basic bWU6cGFzcyB3b3Jk");
}

TEST(Http, TakesTheWayOutThatIsSetInGnome) {
  ForgetProxiesOfTheMachine();
  TestServer proxy, server;
  proxy.On("*", {.body = "by proxy"});
  server.On("/", {.body = "directly"});
  const TestFolder folder;
  CreateFolder(folder.path("glib-2.0\\settings"));
  WriteFile(folder.path("glib-2.0\\settings\\keyfile"),
            "[system/proxy]\nmode='manual'\nignore-hosts=['*.near.localhost']\n"
            "[system/proxy/http]\nhost='127.0.0.1'\nport=" +
                After(proxy.hostAndPort(), ":") +
                "\nuse-authentication=true\nauthentication-user='me@work'\n"
                "authentication-password='p:a/s%41'\n");
  setenv("XDG_CONFIG_HOME", folder.native().c_str(), 1);
  setenv("GSETTINGS_BACKEND", "keyfile", 1);
  setenv("DESKTOP_SESSION", "gnome", 1);
  setenv("XDG_CURRENT_DESKTOP", "GNOME", 1);
  const QNetworkProxyQuery query(QUrl(QStringLiteral("http://shop.localhost/")));
  if (QNetworkProxyFactory::systemProxyForQuery(query).value(0).hostName().isEmpty()) {
    GTEST_SKIP() << "GNOME's settings can't be read here";
  }
  const Text port = After(server.hostAndPort(), ":");
  EXPECT_EQ(TextOfBytes(Fetch({.url = "http://shop.localhost:" + port}).body), "by proxy");
  EXPECT_EQ(proxy.requests().at(0).Header("Proxy-Authorization"), "Basic bWVAd29yazpwOmEvcyU0MQ==");
  EXPECT_EQ(TextOfBytes(Fetch({.url = "http://shop.near.localhost:" + port}).body), "directly");
}

TEST(Http, TheRefusalOfAProxyIsNoReply) {
  TestServer proxy;
  setenv("all_proxy", proxy.hostAndPort().c_str(), 1);
  for (const int status : {407, 502}) {
    proxy.On("*", {.status = status, .body = "Who are you?"});
    for (const char* url : {"http://shop.example/", "https://shop.example/"}) {
      const HttpReply reply = Fetch({.url = url});
      EXPECT_FALSE(reply.ok()) << url;
      EXPECT_TRUE(status != 407 || (reply.status == 0 && reply.body.empty())) << url;
    }
  }
}

TEST(Http, ASinkTakesTheBodyOfASuccessOnlyAndMayEndTheRead) {
  TestServer server;
  const Text page(1'000'000, 'x');
  server.On("/page", {.body = page});
  size_t taken = 0;
  HttpRequest request{.url = server.Url("/page"), .sink = [&](const HttpReply& reply, auto piece) {
                        EXPECT_EQ(reply.Header("Content-Length"), "1000000");
                        taken += piece.size();
                        return taken < 2'000'000;
                      }};
  EXPECT_TRUE(Fetch(request).ok());
  EXPECT_EQ(taken, 1'000'000);
  EXPECT_FALSE(Fetch(request).complete);
  request.url = server.Url("/missing");
  EXPECT_EQ(TextOfBytes(Fetch(request).body), "Nothing here");
}

std::vector<HttpRequest> Numbered(const TestServer& server, int count) {
  std::vector<HttpRequest> requests;
  for (int i = 0; i < count; ++i) requests.push_back({.url = server.Url("/" + NumberText(i))});
  return requests;
}

TEST(ReadAhead, HandsOutInOrderWhatRunsSeveralAtATime) {
  TestServer server;
  std::atomic<int> atOnce = 0, most = 0;
  for (int i = 0; i < 12; ++i) {
    server.On("/" + NumberText(i), [&, i](const TestRequest&) {
      most = std::max(most.load(), ++atOnce);
      EXPECT_TRUE(i >= 4 || server.WaitForRequests(4));
      Pause(std::chrono::milliseconds(i % 4 == 0 ? 60 : 5));  // the first is the last to arrive
      --atOnce;
      return TestReply{.body = NumberText(i)};
    });
  }
  ReadAhead pictures(Numbered(server, 12), 4);
  for (int i = 0; i < 12; ++i) {
    if (i == 5) {
      pictures.Skip();
    } else {
      EXPECT_EQ(TextOfBytes(pictures.Next().body), NumberText(i));
    }
  }
  EXPECT_LE(most, 4);
  EXPECT_LE(server.connections(), 5);  // the skipped read took its own with it
}

TEST(ReadAhead, EndsWithTheWorkerThatMadeIt) {
  TestServer server;
  for (int i = 0; i < 4; ++i) server.On("/" + NumberText(i), {.delay = 1h});
  Worker worker = Worker::Start([&] { ReadAhead(Numbered(server, 4), 4).Next(); });
  ASSERT_TRUE(server.WaitForRequests(4));
  worker.RequestStop();
  EXPECT_TRUE(worker.WaitForEnd(200ms));
}

TEST(Http, AnAnsweringFunctionStandsForTheNetwork) {
  AnswerHttpWith([](const HttpRequest& request) {
    if (request.url == "http://shop.example/old") {
      return HttpReply{.status = 302,
                       .complete = true,
                       .headers = "HTTP/1.1 302 Found\r\nSet-Cookie: seen=1\r\nLocation: /new"};
    }
    return HttpReply{.status = 200,
                     .complete = true,
                     .body = BytesOfText(request.url + " " + request.headers.at(0))};
  });
  ReadAhead reads({{.url = "shop.example/old"}}, 2);
  EXPECT_EQ(TextOfBytes(reads.Next().body), "http://shop.example/new Cookie: seen=1");
  AnswerHttpWith({});
}

}  // namespace
}  // namespace vantorel
