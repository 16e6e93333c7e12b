// Through the real windows and a small site that wants a login.
#include "browser/ask_browser.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <QTimer>

#include "browser/browser_rules.h"
#include "browser/browser_windows.h"
#include "platform/application.h"
#include "platform/cookies.h"
#include "platform/web_requests.h"
#include "platform/worker.h"
#include "shell/main_window.h"
#include "shell/program_state.h"
#include "tests/support/members_site.h"
#include "tests/support/test_folder.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

Text ItemPage(const Text& id) { return "<ul id=J_UlThumb>宝贝" + id + "</ul>"; }

// A moment after it has loaded, as shops draw theirs.
Text DrawnItemPage(const Text& id) {
  return "<title>商品</title><script>setTimeout(() => document.body.innerHTML = '" +
         Replace(ItemPage(id), "Thumb", "' + 'Thumb") + "', 300)</script>";
}

// What a worker asked for, while the test is the user.
class Asked {
 public:
  Asked(WantedPage wanted, const PageRequest& request, std::stop_token stop = {})
      : worker(Worker::Start([=, this] {
          const WindsDownWith wish(stop);
          page = AskBrowser(wanted, request);
        })) {}
  ~Asked() {
    worker.RequestStop();
    worker.WaitForEnd(10s);
  }
  bool Ends() {
    return WaitUntil([&] { return !worker.running(); });
  }

  std::optional<Text> page;
  Worker worker;
};

TEST(AskBrowser, GoesOnOnceTheUserHasLoggedInAndRemembersIt) {
  const TestFolder folder;
  KeepCookiesIn(folder.path("cookies"));
  MembersSite site(ItemPage);
  auto& window = TheWindow<ItemPageBrowserWindow>();
  Asked item(WantedPage::kTmallItem, {.url = site.Url("/item?id=1")});
  BrowserView& browser = window.超文本浏览框1;
  ASSERT_TRUE(WaitUntil([&] { return Contains(browser.url(), "/login") && browser.loaded(); }));
  EXPECT_TRUE(window.visible());
  EXPECT_EQ(window.标签2.text(), site.Url(""));
  ASSERT_TRUE(site.LogIn(browser));
  ASSERT_TRUE(item.Ends());
  ASSERT_TRUE(item.page);
  EXPECT_TRUE(Contains(*item.page, "宝贝1"));
  EXPECT_TRUE(WaitUntil([&] { return !window.isOpen(); }));

  ClearVisitCookies();  // as a batch does before its next link
  EXPECT_TRUE(Contains(TextOfBytes(PlainRead(site.Url("/item?id=2"))), "宝贝2"));
  StopAllWorkers(10s);
  KeepCookiesIn({});
  ClearCookies();
  KeepCookiesIn(folder.path("cookies"));
  EXPECT_TRUE(Contains(TextOfBytes(PlainRead(site.Url("/item?id=3"))), "宝贝3"));
}

TEST(AskBrowser, EndsWithTheWindowAndWithTheWishToStop) {
  MembersSite site(ItemPage);
  auto& window = TheWindow<ItemPageBrowserWindow>();
  const PageRequest request = {.url = site.Url("/item?id=1")};
  Asked closed(WantedPage::kTmallItem, request);
  ASSERT_TRUE(WaitUntil([&] { return window.visible(); }));
  AskToClose(window);
  EXPECT_FALSE(window.visible());
  EXPECT_TRUE(closed.Ends());
  EXPECT_FALSE(closed.page);

  std::stop_source stop;
  Asked stopped(WantedPage::kTmallItem, request, stop.get_token());
  ASSERT_TRUE(WaitUntil([&] { return window.visible(); }));
  stop.request_stop();
  EXPECT_TRUE(stopped.worker.WaitForEnd(200ms));
  EXPECT_FALSE(stopped.page);
  EXPECT_TRUE(WaitUntil([&] { return !window.isOpen(); }));
}

TEST(AskBrowser, LeavesTheUserTimeForACaptcha) {
  MembersSite site(ItemPage);
  auto& window = TheWindow<CaptchaLoginWindow>();
  BrowserView& browser = window.超文本浏览框1;
  Asked item(WantedPage::kCaptcha, {.url = site.Url("/item?id=1")});
  ASSERT_TRUE(WaitUntil([&] { return window.visible() && Contains(browser.url(), "/login"); }));
  EXPECT_FALSE(WaitUntil([&] { return !item.worker.running(); }, 3s));
  ASSERT_TRUE(site.LogIn(browser));
  ASSERT_TRUE(item.Ends());
  EXPECT_TRUE(Contains(item.page.value_or(""), "宝贝1"));
}

// A batch forgets what sites have set before each of its links.
TEST(AskBrowser, LeavesALoginItsOwnCookiesWhileAnotherJobForgetsThem) {
  MembersSite site(ItemPage);
  TestReply login = PageOf("<title>登录</title>");
  login.headers.push_back("Set-Cookie: form=1; path=/");
  site.On("/login", login);
  StoreCookie("http://shop.example/", "visit=1; path=/");
  Asked item(WantedPage::kTmallItem, {.url = site.Url("/item?id=1")});
  const auto cookies = [&] { return CookiesFor(site.Url("/")); };
  ASSERT_TRUE(WaitUntil([&] { return cookies() == "form=1"; }, 20s));
  ClearVisitCookies();
  EXPECT_EQ(cookies(), "form=1");
  EXPECT_EQ(CookiesFor("http://shop.example/"), "");

  ASSERT_TRUE(WaitUntil([] { return !g_loginWantedAt.get().empty(); }));
  auto& window = TheWindow<ItemPageBrowserWindow>();
  AskToClose(window);
  ASSERT_TRUE(item.Ends());
  ASSERT_TRUE(WaitUntil([&] { return !window.isOpen(); }));
  ClearVisitCookies();
  EXPECT_EQ(cookies(), "");
}

// Its adverts may never come. Whoever refuses it doesn't wait for them, unless he comes back to it.
TEST(AskBrowser, EndsWithALoginThatIsRefusedBeforeItHasLoaded) {
  MembersSite site(ItemPage);
  site.On("/advert.png", {.body = "-", .end = TestReply::kStall});
  site.On("/login", PageOf("<title>登录</title><img src=/advert.png>"));
  auto& window = TheWindow<ItemPageBrowserWindow>();
  Asked item(WantedPage::kTmallItem, {.url = site.Url("/item?id=1")});
  const auto isAwaited = [&] { return g_loginWantedAt.get() == site.Url("/item?id=1"); };
  ASSERT_TRUE(WaitUntil([&] { return window.visible() && isAwaited(); }, 20s));
  AskToClose(window);
  window.Open();
  EXPECT_FALSE(WaitUntil([&] { return !item.worker.running(); }, 3s));
  EXPECT_TRUE(window.visible());
  AskToClose(window);
  EXPECT_TRUE(item.Ends());
  EXPECT_FALSE(item.page);
}

// Many logins end on the shop's home page, where users take them for done and close the window.
// Others close it as soon as they see the item.
TEST(AskBrowser, GoesOnForWhoeverClosesTheWindowAfterHisLoginAndRemembersIt) {
  const struct {
    WantedPage wanted;
    Text loginEndsAt;
    std::chrono::seconds delay{};  // he doesn't wait for the item
  } cases[] = {{WantedPage::kItemToJudge, "/home"},
               {WantedPage::kTmallItem, "/home"},
               {WantedPage::kItemToJudge, ""},
               {WantedPage::kTmallItem, ""},
               {WantedPage::kItemToJudge, "", 3s}};
  for (const auto& [wanted, loginEndsAt, delay] : cases) {
    SCOPED_TRACE(loginEndsAt);
    MembersSite site(DrawnItemPage, loginEndsAt);
    site.delay = delay;
    auto& window = RuleFor(wanted).window();
    BrowserView& browser = window.超文本浏览框1;
    Asked item(wanted, {.url = site.Url("/item?id=1")});
    ASSERT_TRUE(
        WaitUntil([&] { return window.visible() && Contains(browser.url(), "/login"); }, 20s));
    const auto isLoggedIn = [&] { return Contains(CookiesFor(site.Url("")), "member="); };
    ASSERT_TRUE(ClickPage(browser, isLoggedIn));
    if (delay == 0s) {
      ASSERT_TRUE(WaitUntil([&] { return !Contains(browser.url(), "/login"); }));
      ASSERT_TRUE(WaitUntil([&] { return browser.loaded(); }));
    }
    AskToClose(window);
    ASSERT_TRUE(item.Ends());
    EXPECT_FALSE(window.visible());
    EXPECT_TRUE(Contains(item.page.value_or(""), "宝贝1"));
    ClearVisitCookies();
    EXPECT_TRUE(Contains(TextOfBytes(PlainRead(site.Url("/item?id=2"))), "宝贝2"));
    ClearCookies();
  }
}

// Nothing on the page tells of a login before it leads on, and a login page sets cookies by itself.
TEST(AskBrowser, AsksTheSiteWhetherHeIsKnownWhoClosesTheWindowBeforeHisLoginLeadsOn) {
  const std::pair<WantedPage, Text> cases[] = {{WantedPage::kItemToJudge, "member"},
                                               {WantedPage::kTmallItem, "member"},
                                               {WantedPage::kTmallItem, "visitor"}};
  for (const auto& [wanted, cookie] : cases) {
    MembersSite site(DrawnItemPage);
    site.On("/login",
            PageOf("<title>登录</title><body style='height:100vh' onclick=\""
                   "document.cookie = '" +
                   cookie + "=7; path=/'; document.body.textContent = '登录成功，正在跳转…'\">"));
    BrowserWindow& window = RuleFor(wanted).window();
    Asked item(wanted, {.url = site.Url("/item?id=1")});
    ASSERT_TRUE(WaitUntil([&] { return g_loginWantedAt.get() == site.Url("/item?id=1"); }, 20s));
    const auto hasCookie = [&] { return Contains(CookiesFor(site.Url("/")), cookie); };
    ASSERT_TRUE(ClickPage(window.超文本浏览框1, hasCookie));
    AskToClose(window);
    ASSERT_TRUE(item.Ends());
    EXPECT_EQ(Contains(item.page.value_or(""), "宝贝1"), cookie == "member");
    ClearCookies();
  }
}

// Behind the password a site may want a code that it sends to the user's phone, on a page that
// nothing but its box tells from the shop's others, if that.
TEST(AskBrowser, WaitsWhileTheLoginGoesOnOnAPageOfAnotherKind) {
  MembersSite site(ItemPage);
  const Text body = "<body style='height:100vh' onclick=\"";
  site.On("/login",
          PageOf("<title>登录</title>" + body + "location = '/code' + location.search\">"));
  const Text code = "<title>账户中心</title>" + body +
                    "document.cookie = 'member=7; path=/'; location = location.search.slice(4)\">";
  const auto troubleOn = [](const Page& page) {
    return Contains(page.text, "宝贝1") ? Trouble::kNone : Trouble::kNotRecognised;
  };
  const struct {
    WantedPage wanted;
    Text box = {};
    int rounds = 2;  // the first time it passes for the login's end
  } cases[] = {{WantedPage::kItemToJudge},
               {WantedPage::kItem},
               {WantedPage::kItem, "<input placeholder=短信动态码>", 1}};
  for (const auto& [wanted, box, rounds] : cases) {
    site.On("/code", PageOf(code + box));
    BrowserWindow& window = RuleFor(wanted).window();
    BrowserView& browser = window.超文本浏览框1;
    Asked item(wanted, {.url = site.Url("/item?id=1"), .troubleOn = troubleOn, .isBarred = true});
    const auto isAt = [&](TextView path) { return Contains(browser.url(), path); };
    for (int round = 0; round < rounds; ++round) {
      ASSERT_TRUE(WaitUntil([&] { return window.visible() && isAt("/login"); }, 20s));
      ASSERT_TRUE(ClickPage(browser, [&] { return isAt("/code"); }));
    }
    EXPECT_FALSE(WaitUntil([&] { return !isAt("/code"); }, 4s));
    ASSERT_TRUE(ClickPage(browser, [&] { return !isAt("/code"); }));
    ASSERT_TRUE(item.Ends());
    EXPECT_TRUE(Contains(item.page.value_or(""), "宝贝1"));
    ClearCookies();
  }
}

TEST(AskBrowser, ShowsItsWindowOnceALoginIsWantedAndTakesWhatTheUserLeavesThere) {
  TestServer site;
  site.On("/offers", PageOf("<div class=login-form style='height:100vh' onclick=\""
                            "document.body.textContent = '全部产品'\">登录</div>"));
  auto& window = TheWindow<MemberLoginBrowserWindow>();
  Asked asked(WantedPage::kMemberPage, {.url = site.Url("/offers")});
  ASSERT_TRUE(WaitUntil([&] { return window.isOpen(); }));
  EXPECT_FALSE(window.visible());
  ASSERT_TRUE(WaitUntil([&] { return window.visible(); }));
  BrowserView& browser = window.超文本浏览框1;
  ASSERT_TRUE(ClickPage(browser, [&] { return Contains(browser.PageSource(), "全部产品"); }));
  AskToClose(window);
  ASSERT_TRUE(asked.Ends());
  EXPECT_TRUE(Contains(asked.page.value_or(""), "全部产品"));
}

TEST(AskBrowser, ShowsItsWindowForALoginOrCheckOnly) {
  const Text item = "<p>{\"mediaItems\":[]}", gone = "<title>Shop</title>Sorry, it is gone";
  const auto later = [](int milliseconds, const Text& act) {
    return "<script>setTimeout(() => { " + act + " }, " + NumberText(milliseconds) + ")</script>";
  };
  const Text fill = "document.body.innerHTML = '" + Replace(item, "media", "media' + '") + "'";
  const Text frame = "<iframe src=/login style='position:fixed;inset:0;width:100%;height:100%'>";
  const struct {
    Text name;
    TestReply page;
    int times = 100;  // that it comes before the item
    bool isBarred = false, isSeen = false, hasItem = false;
  } cases[] = {
      {"a server that is away for a while", {.status = 502}, 2, true, false, true},
      {"one that is out of order", {.status = 503, .body = "Please wait"}, 100, true},
      {"an item that is gone", PageOf(gone)},
      {"a notice where a login stood before", PageOf("<title>404</title>" + gone), 100, true},
      {"a page that is filled late", PageOf(later(4000, fill)), 100, true, false, true},
      {"a login that a script opens late", PageOf(gone + later(3000, "location = '/login'")), 100,
       false, true},
      {"a login over the page", PageOf(gone + frame), 100, false, true},
      {"a check that is not known as one", PageOf("<title>Shop</title>1 + 1 = ?"), 100, true, true},
  };
  auto& window = TheWindow<MemberLoginBrowserWindow>();
  for (const auto& [name, page, times, isBarred, isSeen, hasItem] : cases) {
    SCOPED_TRACE(name);
    TestServer site;
    site.On("/login", PageOf("<title>Sign in</title>"));
    std::atomic<int> asked = 0;
    site.On("/item", [&, page = page, times = times](const TestRequest&) {
      return asked++ < times ? page : PageOf(item);
    });
    Asked shown(WantedPage::kAlibabaItem, {.url = site.Url("/item"), .isBarred = isBarred});
    const auto isOpen = [&] { return window.isOpen() && window.visible(); };
    ASSERT_TRUE(WaitUntil([&] { return isOpen() || !shown.worker.running(); }, 60s));
    EXPECT_EQ(isOpen(), isSeen);
    EXPECT_EQ(Contains(shown.page.value_or(""), "mediaItems"), hasItem);
  }
}

TEST(AskBrowser, GoesOnToThePageBehindACheckHoweverSlowItIs) {
  TestServer site;
  site.On("/check", PageOf("<body style='height:100vh' onclick=\"this.className = 'J_TWidget'\">"));
  TestReply list = PageOf("第2页");
  list.delay = 11s;  // the browser still holds the page of the check, which looks done by now
  site.On("/list", list);
  Asked asked(WantedPage::kTaobaoCheck, {.url = site.Url("/list"), .check = site.Url("/check")});
  BrowserView& browser = TheWindow<TaobaoLoginWindow>().超文本浏览框1;
  ASSERT_TRUE(WaitUntil([&] { return browser.url() == site.Url("/check") && browser.loaded(); }));
  ASSERT_TRUE(ClickPage(browser, [&] { return browser.url() == site.Url("/list"); }));
  ASSERT_TRUE(WaitUntil([&] { return !asked.worker.running(); }, 30s));
  EXPECT_TRUE(Contains(asked.page.value_or(""), "第2页"));
}

TEST(AskBrowser, WaitsForWhatScriptsDrawButForNoAdvertAndNoClock) {
  TestServer site;
  site.On("/advert.js", {.body = "-", .end = TestReply::kStall});
  site.On("/poll", PageOf(""));
  site.On("/slow.png", {.delay = 2s});
  site.On("/colours", {.delay = 5s});
  const Text gallery = "<ul id=J_UlThumb></ul>";
  const Text draw =
      "fetch('/colours').then(() => "
      "document.body.insertAdjacentHTML('beforeend', '<p>红' + '色'));";
  const auto troubleOn = [](const Page& page) {
    return Contains(page.text, "J_UlThumb") ? Trouble::kNone : Trouble::kNotRecognised;
  };
  const std::pair<WantedPage, Text> cases[] = {
      {WantedPage::kTmallItem, "<script async src=/advert.js></script>" + gallery + "<p>红色"},
      {WantedPage::kTmallItem,
       gallery + "<script>" + draw + "setInterval(() => fetch('/poll'), 300)</script>"},
      {WantedPage::kItem, "<img src=/slow.png>" + gallery + "<script>" + draw + "</script>"}};
  for (const auto& [wanted, page] : cases) {
    site.On("/item", PageOf(page));
    Asked item(wanted, {.url = site.Url("/item"), .troubleOn = troubleOn});
    ASSERT_TRUE(WaitUntil([&] { return !item.worker.running(); }, 25s)) << page;
    EXPECT_TRUE(Contains(item.page.value_or(""), "红色")) << page;
  }
}

// A page whose data are lost at first, and how often it is opened.
class LossySite : public TestServer {
 public:
  explicit LossySite(TestReply loss) {
    On("/item", [this](const TestRequest&) {
      TestReply page = PageOf(
          "<ul id=J_UlThumb></ul><script>fetch('/hits'); fetch('/time'); fetch('/colours')"
          ".then(reply => reply.json()).then(colour => document.body.append(colour))</script>");
      if (opened++ > 0) page.delay = 3s;  // the one before must not pass for it meanwhile
      return page;
    });
    On("/colours", [=, this](const TestRequest&) {
      TestReply reply = losses-- > 0 ? loss : TestReply();
      reply.headers = {"Content-Type: application/json"};
      if (reply.status == 200) reply.body = "\"\\u7ea2\\u8272\"";  // 红色
      return reply;
    });
  }
  std::atomic<int> opened = 0, losses = 1;
};

TEST(AskBrowser, OpensAPageOnceMoreThatHasLostItsDataButNotForWhatTheSiteRefuses) {
  const std::pair<TestReply, int> cases[] = {{{.status = 502}, 2},
                                             {{.end = TestReply::kCut}, 2},
                                             {{.status = 502, .delay = 4s}, 2},
                                             {{.status = 403}, 1}};
  for (const auto& [loss, openings] : cases) {
    SCOPED_TRACE(NumberText(loss.status) + ", " + NumberText(loss.end));
    LossySite site(loss);
    Asked item(WantedPage::kItemToJudge, {.url = site.Url("/item")});
    ASSERT_TRUE(WaitUntil([&] { return !item.worker.running(); }, 40s));
    EXPECT_EQ(Contains(item.page.value_or(""), "红色"), openings == 2);
    EXPECT_EQ(site.opened, openings);
  }
}

TEST(AskBrowser, OpensNoPageTwiceForDataThatThreeHaveLostAgainButForOthers) {
  LossySite site({.status = 502});
  site.On("/hits", {.status = 502});
  site.On("/time", {.status = 502, .delay = 2500ms});  // when the page is being opened anew
  const std::stop_source job;
  for (const auto& [losses, openings] : {std::pair(0, 2), {1, 2}, {0, 2}, {0, 1}, {1, 2}}) {
    site.opened = 0;
    site.losses = losses;
    Asked item(WantedPage::kItemToJudge, {.url = site.Url("/item")}, job.get_token());
    ASSERT_TRUE(WaitUntil([&] { return !item.worker.running(); }, 25s));
    EXPECT_TRUE(Contains(item.page.value_or(""), "红色"));
    EXPECT_EQ(site.opened, openings);
  }
}

TEST(AskBrowser, GivesEachItsOwnPage) {
  TestServer site;
  site.On("/page", [](const TestRequest& request) {
    return PageOf("<div class=top-nav-bar-box>" + request.target +
                  "</div><script>"
                  "requestAnimationFrame(() => document.body.append('画好了'))</script>");
  });
  Asked first(WantedPage::kMemberPage, {.url = site.Url("/page?a")});
  Asked second(WantedPage::kMemberPage, {.url = site.Url("/page?b")});
  Asked third(WantedPage::kRendered, {.url = site.Url("/page?c")});
  for (auto* const asked : {&first, &second, &third}) {
    ASSERT_TRUE(WaitUntil([&] { return !asked->worker.running(); }, 20s));
  }
  EXPECT_TRUE(Contains(first.page.value_or(""), "/page?a"));
  EXPECT_TRUE(Contains(second.page.value_or(""), "/page?b"));
  EXPECT_TRUE(Contains(third.page.value_or(""), "/page?c"));
  EXPECT_TRUE(Contains(third.page.value_or(""), "</script>画好了")) << "nobody has seen it";
}

TEST(AskBrowser, ShowsALoginThatHangsInItsOwnMessages) {
  MembersSite site(ItemPage);
  site.On("/login", PageOf("<script>while (true) alert('请登录')</script>"));
  Asked item(WantedPage::kMemberPage, {.url = site.Url("/item?id=1")});
  bool isSeen = false;
  QTimer user;
  QObject::connect(&user, &QTimer::timeout, [&] {
    if (!QApplication::activeModalWidget()) return;
    isSeen = true;
    item.worker.RequestStop();
  });
  user.start(50);
  EXPECT_TRUE(WaitUntil([&] { return isSeen; }, 40s));
}

TEST(InternalBrowser, OpensTheSiteThatAskedLastElseThatOfTheFirstLink) {
  MembersSite site(ItemPage), other(ItemPage);
  auto& main = TheWindow<MainWindow>();
  main.Open();
  TypeAnew(main.编辑框4, "-------->1.夏装<--------\r\n" + site.Url("/item?id=1"));
  OpenInternalBrowser();
  auto& window = TheWindow<InternalBrowserWindow>();
  BrowserView& browser = window.超文本浏览框1;
  ASSERT_TRUE(WaitUntil([&] { return Contains(browser.url(), "/login") && browser.loaded(); }));
  ASSERT_TRUE(site.LogIn(browser));
  ASSERT_TRUE(WaitUntil([&] { return window.地址框.text() == site.Url("/item?id=1"); }));
  ASSERT_TRUE(WaitUntil([&] { return browser.loaded(); }));
  AskToClose(window);
  EXPECT_TRUE(window.isOpen() && !window.visible()) << "the site may still be at work";
  ClearVisitCookies();
  EXPECT_TRUE(Contains(TextOfBytes(PlainRead(site.Url("/item?id=2"))), "宝贝2"));

  ClearCookies();  // they belong to the machine, not to one server on it
  Asked item(WantedPage::kTmallItem, {.url = other.Url("/item?id=3")});
  ASSERT_TRUE(WaitUntil([&] { return g_loginWantedAt.get() == other.Url("/item?id=3"); }));
  OpenInternalBrowser();
  ASSERT_TRUE(WaitUntil([&] { return Contains(browser.url(), other.Url("/login")); }));
  const auto before = browser.lastInput();
  Press(window, "A");
  EXPECT_GT(browser.lastInput(), before);
  for (const TextView key : {"Tab", "Tab", "Tab", "A"}) {
    PauseHandlingEvents(std::chrono::milliseconds(200));  // the page says whether it has more boxes
    Press(window, key);
  }
  EXPECT_EQ(window.地址框.text(), browser.url()) << "the keyboard is in the page";

  item.worker.RequestStop();
  ASSERT_TRUE(item.Ends());
  ASSERT_TRUE(other.LogIn(browser));
  AskToClose(window);
  OpenInternalBrowser();
  EXPECT_TRUE(WaitUntil([&] { return Contains(browser.url(), site.Url("")); }));
}

}  // namespace
}  // namespace vantorel
