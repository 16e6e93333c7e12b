#include "platform/browser_view.h"

#include <gmock/gmock.h>

#include <QApplication>
#include <QCheckBox>
#include <QFileDialog>
#include <QLineEdit>
#include <QTest>
#include <QTimer>

#include "platform/application.h"
#include "platform/cookies.h"
#include "platform/disk.h"
#include "platform/qt_text.h"
#include "platform/shared.h"
#include "platform/system.h"
#include "platform/web_requests.h"
#include "tests/support/browser_fence.h"
#include "tests/support/members_site.h"
#include "tests/support/opened_things.h"
#include "tests/support/test_folder.h"
#include "toolkit/html.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

struct WebWindow : Window {
  WebWindow() : Window("网页", {640, 480}) {}
  BrowserView 浏览框{this, {0, 0, 640, 480}};
};

ptrdiff_t VisibleWindows() {
  const QWidgetList all = QApplication::topLevelWidgets();
  return std::count_if(all.begin(), all.end(), [](QWidget* one) { return one->isVisible(); });
}

class BrowserViewTest : public testing::Test {
 protected:
  BrowserViewTest() { window.Open(); }
  ~BrowserViewTest() override { window.Close(); }

  void Visit(TextView target) {
    browser.Navigate(site.Url(target));
    ASSERT_TRUE(WaitUntil([&] { return browser.loaded(); }));
  }
  Text CookiesSentTo(TextView target) const {
    Text cookies;
    for (const TestRequest& request : site.requests()) {
      if (request.target == target) cookies = request.Header("Cookie");
    }
    return cookies;
  }

  TestServer site;
  WebWindow window;
  BrowserView& browser = window.浏览框;
};

TEST_F(BrowserViewTest, ReadsWhatItsPageHasBecome) {
  site.On("/shop", PageOf("<div id=old>旧</div><script>document.body.innerHTML ="
                          "'<p id=photos></p><div name=photos class=thumb>新\"品</div>'</script>"
                          "<p data-imgs='{\"name\":\"红\"}'></p>"));
  Visit("/shop");
  EXPECT_TRUE(Contains(browser.PageSource(), "data-imgs='{\"name\":\"红\"}'"));
  EXPECT_TRUE(Contains(browser.PageSource(), "<div name=\"photos\" class=\"thumb\">新\"品</div>"));
  EXPECT_FALSE(Contains(browser.PageSource(), "旧"));
  Text fromWorker;
  const Worker worker = Worker::Start([&] { fromWorker = browser.PageSource(); });
  EXPECT_TRUE(WaitUntil([&] { return !worker.running(); }));
  EXPECT_EQ(fromWorker, browser.PageSource());
}

TEST_F(BrowserViewTest, ReadsAPageOnceAllOfItsTextIsThereWhateverStillHangs) {
  constexpr TextView kText = "<p>包</p><SCRIPT><p>详情</p>";
  const TestReply hangs{.body = "-", .end = TestReply::kStall};
  site.On("/hangs.js", hangs);
  site.On("/hangs.png", hangs);
  site.On("/quick.js", {.body = "var a"});
  const struct {
    Text script;
    TestReply::End end;
    Text read;
  } cases[] = {
      {"<img src=/hangs.png><script async src=/hangs.js></script>", TestReply::kWhole, "详情"},
      {"<script>setTimeout(() => document.body.append('客服'), 500)</script>"
       "<script src=/hangs.js></script>",
       TestReply::kWhole, "详情"},
      {"<script src=/quick.js></script>", TestReply::kStall, "包"},
      {"<script>onload = () => document.write('<p>新</p>')</script>", TestReply::kWhole, "新"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.script);
    TestReply page = PageOf(Replace(Text(kText), "<SCRIPT>", c.script));
    page.end = c.end;
    page.endAfter = page.body.size() - 10;
    const Text target = "/item?id=" + NumberText(&c - cases);
    site.On(target, page);
    browser.Navigate(site.Url(target));
    const auto isRead = [&] { return Contains(browser.PageSource(), c.read); };
    EXPECT_EQ(WaitUntil(isRead, c.end == TestReply::kStall ? 8s : 20s), c.end != TestReply::kStall);
  }
}

TEST_F(BrowserViewTest, ReadsAPageAnewEachTime) {
  for (TextView price : {"5元", "4元"}) {
    TestReply page = PageOf(price);
    page.headers.push_back("Cache-Control: max-age=3600");
    site.On("/item", page);
    Visit("/item");
    EXPECT_TRUE(Contains(browser.PageSource(), price));
    Visit("/other");
  }
}

// On a slow line the browser holds the one before for seconds.
TEST_F(BrowserViewTest, ReadsNoOldPageWhileItIsOpenedAnew) {
  std::atomic<int> opened = 0;
  site.On("/hangs.png", {.body = "-", .end = TestReply::kStall});
  site.On("/item", [&](const TestRequest&) {
    const int time = ++opened;
    TestReply page = PageOf("第" + NumberText(time) + "次<img src=/hangs.png>");
    if (time > 1) page.delay = 1s;
    return page;
  });
  const auto shows = [&](TextView text) {
    return [&, text] { return Contains(browser.PageSource(), text); };
  };
  browser.Navigate(site.Url("/item"));
  EXPECT_TRUE(WaitUntil(shows("第1次")));
  for (const TextView next : {"第2次", "第3次"}) {
    browser.Reload();
    EXPECT_EQ(browser.PageSource(), "");
    EXPECT_TRUE(WaitUntil(shows(next)));
    EXPECT_FALSE(browser.loaded());
  }
}

TEST_F(BrowserViewTest, KeepsWhatSitesStoreForTheUserAlone) {
  site.On("/shop", PageOf("<script>localStorage.member = 7</script>"));
  Visit("/shop");
  const std::filesystem::path folder = NativePath(SettingsFolder() + "\\browser");
  EXPECT_TRUE(WaitUntil([&] { return exists(folder / "Local Storage"); }));
  EXPECT_EQ(status(folder).permissions(), std::filesystem::perms::owner_all);
}

TEST_F(BrowserViewTest, SharesItsCookiesWithPlainReads) {
  site.On("/login", {.headers = {"Set-Cookie: member=7; HttpOnly; path=/"}});
  site.On("/shop", PageOf("<script>document.cookie = 'byScript=8';"
                          "document.write('[' + document.cookie + ']')</script>"));
  PlainRead(site.Url("/login"));
  Visit("/shop");
  EXPECT_EQ(CookiesSentTo("/shop"), "member=7");
  EXPECT_TRUE(Contains(browser.PageSource(), "[byScript=8]"));
  EXPECT_TRUE(WaitUntil([&] { return CookiesFor(site.Url("/")) == "member=7; byScript=8"; }));
  ClearCookies();
  Visit("/login");
  EXPECT_EQ(CookiesSentTo("/login"), "");
  EXPECT_TRUE(WaitUntil([&] { return CookiesFor(site.Url("/")) == "member=7"; }));
}

TEST_F(BrowserViewTest, SendsNoLoginInTheClear) {
  Shared<Text> sent;
  AnswerBrowserWith([&](const HttpRequest& request, bool isPage) -> HttpReply {
    const bool isMember = Contains(Join(request.headers, " "), "member=7");
    if (isPage)
      sent.Change([&](Text& all) { all += request.url + (isMember ? " member\n" : "\n"); });
    if (request.url == "https://www.store.com/") {
      return {.status = 200,
              .complete = true,
              .body = BytesOfText("<script>onload = () => setTimeout(() => {"
                                  "document.cookie = 'member=7';"
                                  "location = 'http://www.store.com/3'})</script>")};
    }
    if (!Contains(request.url, "login."))
      return {.status = 200, .complete = true, .body = BytesOfText("<p>")};
    return {.status = 302,
            .complete = true,
            .headers =
                "Set-Cookie: member=7; domain=shop.com; path=/\r\n"
                "Location: http://item.shop.com/1"};
  });
  const std::pair<Text, Text> visits[] = {{"https://login.shop.com/", "/1"},
                                          {"http://other.com/a", "/a"},
                                          {"http://item.shop.com/2", "/2"},
                                          {"https://www.store.com/", "/3"}};
  for (const auto& [url, end] : visits) {
    browser.Navigate(url);
    EXPECT_TRUE(WaitUntil([&] { return browser.loaded() && EndsWith(browser.url(), end); }));
  }
  AnswerBrowserWith({});
  EXPECT_EQ(
      sent.get(),
      "https://login.shop.com/\nhttps://item.shop.com/1 member\nhttps://other.com/a\n"
      "https://item.shop.com/2 member\nhttps://www.store.com/\nhttps://www.store.com/3 member\n");
  EXPECT_EQ(CookiesFor("http://item.shop.com/"), "");
}

TEST_F(BrowserViewTest, OpensAPageOverHttpsUnlessItCantBeHad) {
  AnswerBrowserWith([](const HttpRequest& request, bool) -> HttpReply {
    const bool isPlain = request.url.starts_with("http:");
    if (Contains(request.url, "old.com") && !isPlain) return {};
    if (Contains(request.url, "back.com") && !isPlain) {
      return {.status = 302,
              .complete = true,
              .headers = "Location: " + Replace(request.url, "https:", "http:")};
    }
    const bool isThere = !Contains(request.url, "half.com") || isPlain;
    return {.status = isThere ? 200 : 404,
            .complete = true,
            .body = BytesOfText("<a href='http://" + After(request.url, "to=") +
                                "' style='position:fixed;inset:0'>")};
  });
  const auto isAt = [&](const Text& url) { return browser.loaded() && browser.url() == url; };
  for (const Text url : {"http://old.com/1", "http://old.com/2", "http://back.com/1",
                         "http://half.com/1", "https://new.com/?to=next.com/"}) {
    browser.Navigate(Replace(url, "https:", "http:"));
    EXPECT_TRUE(WaitUntil([&] { return isAt(url); })) << browser.url();
    EXPECT_TRUE(Contains(browser.PageSource(), "inset")) << url;
  }
  EXPECT_TRUE(ClickPage(browser, [&] { return isAt("https://next.com/"); })) << browser.url();
  AnswerBrowserWith({});
}

TEST_F(BrowserViewTest, GoesTheWayThatPlainReadsGo) {
  TestServer proxy;
  proxy.On("*", [](const TestRequest& request) -> TestReply {
    if (request.Header("Proxy-Authorization") != "Basic bWU6cGFzcyB3b3Jk") {
      return {.status = 407, .headers = {"Proxy-Authenticate: Basic realm=\"office\""}};
    }
    if (request.method == "CONNECT") return {.status = 403};
    return {.headers = {"Content-Type: text/html"}, .body = "by proxy"};
  });
  site.On("/item", PageOf("宝贝"));
  Visit("/item");
  unsetenv("no_proxy");  // the fence's
  setenv("all_proxy", ("http://me:pass%20word@" + proxy.hostAndPort()).c_str(), 1);
  // What the browser asks for first still goes the way that it knew before.
  for (int tries = 0; tries < 10 && !Contains(browser.PageSource(), "by proxy"); ++tries) {
    browser.Navigate("http://shop.example/" + NumberText(tries));
    EXPECT_TRUE(WaitUntil([&] { return browser.loaded(); }));
  }
  EXPECT_TRUE(Contains(browser.PageSource(), "by proxy"));
  Visit("/item");  // on this machine
  EXPECT_TRUE(Contains(browser.PageSource(), "宝贝"));
}

TEST_F(BrowserViewTest, KeepsAPlainPageApartFromTheHttpsHostsOfItsSite) {
  Shared<Text> inTheClear;
  AnswerBrowserWith([&](const HttpRequest& request, bool) -> HttpReply {
    if (request.url == "https://my.mall.com/") {
      return {.status = 200,
              .complete = true,
              .headers = "Set-Cookie: member=7",
              .body = BytesOfText("<p>")};
    }
    if (request.url.starts_with("https:")) {
      return {.status = 302, .complete = true, .headers = "Location: http://my.mall.com/a.png"};
    }
    inTheClear.Change([&](Text& all) { all += Join(request.headers, " "); });
    return {.status = 200,
            .complete = true,
            .body = BytesOfText("<img src='https://my.mall.com/a.png' onerror=\""
                                "document.cookie = 'visit=1; domain=mall.com'\">")};
  });
  browser.Navigate("https://my.mall.com/");
  EXPECT_TRUE(WaitUntil([&] { return browser.loaded() && HasHttpsCookiesFor(browser.url()); }));
  browser.Navigate("http://www.mall.com/");
  EXPECT_TRUE(WaitUntil([&] { return !ReadBrowserCookies("www.mall.com").empty(); }));
  AnswerBrowserWith({});
  EXPECT_FALSE(Contains(inTheClear.get(), "member=7"));
  EXPECT_EQ(CookiesFor("http://www.mall.com/"), "visit=1");
  EXPECT_EQ(ReadBrowserCookies("my.mall.com", "member"), "member=7");
}

TEST_F(BrowserViewTest, LetsALoginPageOpenAWindowThatClosesByItself) {
  site.On("/login", PageOf("<body style='height:100vh' onclick=\"window.open('/other', '',"
                           "'width=300,height=200')\">其他帐号"));
  site.On("/other", PageOf("<script>setTimeout(() => { opener.location = '/item'; window.close() },"
                           "500)</script>"));
  site.On("/item", PageOf("宝贝"));
  Visit("/login");
  EXPECT_TRUE(ClickPage(browser, [] { return VisibleWindows() == 2; }));
  EXPECT_TRUE(WaitUntil([&] { return browser.url() == site.Url("/item") && browser.loaded(); }));
  EXPECT_TRUE(WaitUntil([&] { return VisibleWindows() == 1; }));
}

// Whoever waits for the page waits for its boxes too, so the user's hand comes from a timer.
template <class F>
void WhenAsked(QTimer& timer, F answer) {
  QObject::connect(&timer, &QTimer::timeout, [answer] {
    if (auto* const box = qobject_cast<QDialog*>(QApplication::activeModalWidget())) answer(*box);
  });
  timer.start(50);
}

TEST_F(BrowserViewTest, KeepsPagesFromHoldingTheProgram) {
  site.On("/login",
          PageOf("<body style='height:100vh' onclick=\"clearInterval(timer); while (tries-- > 0)"
                 " window.open('/other')\"><script>let tries = 9;"
                 "const timer = setInterval(() => window.open('/other'), 20);"
                 "onbeforeunload = event => event.preventDefault()</script>"));
  site.On("/other", PageOf("<script>opener</script>"));
  site.On("/loop", PageOf("<script>while (true) alert('密码错误')</script>"));
  Visit("/login");
  PauseHandlingEvents(500ms);
  EXPECT_EQ(VisibleWindows(), 1) << "nobody has clicked";
  EXPECT_TRUE(ClickPage(browser, [] { return VisibleWindows() == 2; }));
  PauseHandlingEvents(500ms);
  EXPECT_EQ(VisibleWindows(), 2);

  std::vector<Text> asked;
  QTimer user;
  WhenAsked(user, [&](QDialog& box) {
    auto* const silence = box.findChild<QCheckBox*>();
    asked.push_back(TextOfQt(box.windowTitle()) + (silence->isVisible() ? " +" : ""));
    silence->setChecked(silence->isVisible());
    box.accept();
  });
  browser.Navigate(site.Url("/loop"));
  EXPECT_TRUE(WaitUntil([&] { return asked.size() == 2; }));
  PauseHandlingEvents(500ms);
  EXPECT_THAT(asked, testing::ElementsAre("网页 127.0.0.1 的消息", "网页 127.0.0.1 的消息 +"));
  browser.Navigate(site.Url("/item"));
  const auto isThere = [&] { return browser.url() == site.Url("/item") && browser.loaded(); };
  EXPECT_TRUE(WaitUntil(isThere, 30s));
  EXPECT_EQ(VisibleWindows(), 1);
}

TEST_F(BrowserViewTest, ClosesWhileItsPageAsksSomething) {
  site.On("/loop", PageOf("<script>while (true) confirm('再来？')</script>"));
  QTimer user;
  int closed = 0;
  WhenAsked(user, [&](QDialog&) {
    ++closed;
    window.Close();
  });
  for (int i = 1; i <= 3; ++i) {
    window.Open();
    browser.Navigate(site.Url("/loop"));
    EXPECT_TRUE(WaitUntil([&] { return closed == i && VisibleWindows() == 0; }));
  }
}

constexpr TextView kUpload =
    "<input type=file accept='image/*,.pdf' style='position:fixed;inset:0;width:100%;height:100%'"
    " onchange='document.body.append(files[0].name)'>";

TEST_F(BrowserViewTest, LetsTheUserChooseAFileForThePage) {
  const TestFolder folder;
  for (const Text name : {"证件.png", "证件.pdf", "证件.txt"}) WriteFile(folder.path(name), "x");
  site.On("/login", PageOf(kUpload));
  Visit("/login");
  QTimer user;
  bool isAsked = false;
  WhenAsked(user, [&](QDialog& box) {
    if (std::exchange(isAsked, true)) return;
    EXPECT_TRUE(Contains(browser.PageSource(), "type=\"file\"")) << "the page goes on meanwhile";
    auto& files = dynamic_cast<QFileDialog&>(box);
    const QString patterns = files.nameFilters().value(0);
    EXPECT_TRUE(patterns.contains(QStringLiteral("*.png")));
    EXPECT_FALSE(patterns.contains(QStringLiteral("*.txt")));
    auto* const name = box.findChild<QLineEdit*>();
    name->setText(QtText(ShownPath(folder.path("证件.png"))));
    QTest::keyClick(name, Qt::Key_Return);
  });
  const auto hasEffect = [&] { return isAsked; };
  EXPECT_TRUE(ClickPage(browser, hasEffect, 10s));
  EXPECT_TRUE(WaitUntil([&] { return Contains(browser.PageSource(), "证件.png"); }));
}

TEST_F(BrowserViewTest, ClosesWhileItsUserChoosesAFile) {
  site.On("/login", PageOf(kUpload));
  site.On("/asks",
          PageOf("<body onclick=\"setTimeout(() => alert('登录超时'), 300)\">" + Text(kUpload)));
  enum { kNothing, kQuestionOfPage, kNoSuchFile };
  for (const auto above : {kNothing, kQuestionOfPage, kNoSuchFile}) {
    window.Open();
    Visit(above == kQuestionOfPage ? "/asks" : "/login");
    QTimer user;
    WhenAsked(user, [&](QDialog& box) {
      if (above == kNothing || !dynamic_cast<QFileDialog*>(&box)) return window.Close();
      if (above == kQuestionOfPage) return;
      auto* const name = box.findChild<QLineEdit*>();
      name->setText(QStringLiteral("missing.png"));
      QTimer::singleShot(0, name, [name] { QTest::keyClick(name, Qt::Key_Return); });
    });
    const auto isClosed = [&] { return !window.isOpen(); };
    EXPECT_TRUE(ClickPage(browser, isClosed, 10s));
    EXPECT_TRUE(WaitUntil([] { return VisibleWindows() == 0; }));
  }
}

TEST_F(BrowserViewTest, FollowsALinkToANewTab) {
  site.On("/login", PageOf("<a href=/other target=_blank style='position:fixed;inset:0'>其他帐号"));
  site.On("/other", PageOf("宝贝"));
  Visit("/login");
  EXPECT_TRUE(ClickPage(browser, [&] { return browser.url() == site.Url("/other"); }));
  EXPECT_EQ(VisibleWindows(), 1);
}

TEST_F(BrowserViewTest, FillsInABoxOfThatSiteAlone) {
  site.On("/login", PageOf("<body><script>setTimeout(() => document.body.innerHTML = \"<input "
                           "id=name oninput='document.body.append(value)'>\", 100)</script>"));
  site.On("/frame", PageOf("<iframe src=/login></iframe><div id=heard></div><script>setInterval("
                           "() => heard.append(frames[0].document.body.innerText), 50)</script>"));
  browser.FillIn("127.0.0.1", "name", "张\"三");
  Visit("/frame");
  EXPECT_TRUE(WaitUntil([&] {
    return Contains(InsideOf(browser.PageSource(), "id=\"heard\"").value_or(""), "张\"三");
  }));
  browser.Navigate(Replace(site.Url("/login"), "127.0.0.1", "localhost"));
  EXPECT_TRUE(WaitUntil([&] { return Contains(browser.PageSource(), "<input"); }));
  PauseHandlingEvents(1s);
  EXPECT_FALSE(Contains(browser.PageSource(), "张"));
}

TEST_F(BrowserViewTest, OpensTheWebOnly) {
  const TestFolder folder;
  WriteFile(folder.path("secret.html"), "秘密");
  const Text file = FileUrl(folder.path("secret.html"));
  site.On("/shop", PageOf("<body>宝贝<script>location = '" + file + "'</script>"));
  site.On("/app", PageOf("<body>宝贝<script>location = 'taobao://item'</script>"));
  OpenedThings opened;
  for (const Text& address : {file, site.Url("/shop"), site.Url("/app")}) {
    browser.Navigate(address);
    EXPECT_TRUE(WaitUntil([&] { return browser.loaded(); }));
    PauseHandlingEvents(200ms);
    EXPECT_FALSE(Contains(browser.PageSource(), "秘密"));
  }
  EXPECT_TRUE(Contains(browser.PageSource(), "宝贝"));
  EXPECT_TRUE(opened.addresses.empty());
}

TEST_F(BrowserViewTest, NamesTheAddressOfThePageThatIsThere) {
  site.On("/item", PageOf("宝贝"));
  site.On("/login", {.status = 302, .headers = {"Location: /item"}});
  for (const Text& address :
       {site.hostAndPort() + "/item", site.hostAndPort() + "/item", site.Url("/login")}) {
    browser.Navigate(address);
    ASSERT_TRUE(WaitUntil([&] { return browser.loaded(); }));
    EXPECT_EQ(browser.url(), site.Url("/item"));
  }
}

TEST_F(BrowserViewTest, HasNoTextWhereNothingArrived) {
  site.On("/check", {.status = 403, .body = "滑动验证"});
  Visit("/check");
  EXPECT_TRUE(Contains(browser.PageSource(), "滑动验证"));
  site.On("/gone", {.body = "宝", .end = TestReply::kCut});
  Visit("/gone");
  EXPECT_EQ(browser.PageSource(), "");
}

}  // namespace
}  // namespace vantorel
