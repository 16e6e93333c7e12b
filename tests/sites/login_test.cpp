// Sites that show their items to members only, a batch, and the user between them.
#include <gmock/gmock.h>

#include "browser/browser_windows.h"
#include "browser/user_turn.h"
#include "platform/application.h"
#include "platform/cookies.h"
#include "tests/support/batch/started_batch.h"
#include "tests/support/members_site.h"

namespace vantorel {
namespace {

using testing::HasSubstr;

struct Shop : MembersSite {
  explicit Shop(const Text& loginEndsAt = {})
      : MembersSite([this](const Text& id) { return ItemPage(id); }, loginEndsAt) {}

  Text ItemPage(const Text& id) const {
    return "<title>商品" + id + "</title><ul id=\"J_UlThumb\"><img src=\"" +
           Url("/" + id + ".jpg") + "\"></ul>";
  }
  Text Link(const Text& id) {
    On("/" + id + ".jpg", {.body = PictureReply(id).body.raw()});
    return Url("/item?id=" + id) + "\r\n";
  }
};

// JD sends strangers to its home page, and whoever has logged in too.
TEST_F(StartedBatch, AJdLoginThatBeginsAndEndsOnTheHomePageHoldsForAllItems) {
  web.AnswerFirstWith([](const HttpRequest& request) -> std::optional<HttpReply> {
    if (Contains(Join(request.headers, "\n"), "member=7")) return {};
    if (!ContainsAny(request.url, {"item.jd.com", "item.m.jd.com"})) return {};
    return HttpReply{
        .status = 302, .complete = true, .headers = "Location: https://www.jd.com/?reason=403"};
  });
  const Text logIn = "<title>京东(JD.COM)-正品低价</title><body style='height:100vh' onclick=\"";
  web.On("http*://www.jd.com/*", PageReply(logIn + "location = 'https://passport.jd.com/new'\">"));
  web.On(
      "https://passport.jd.com/new",
      PageReply("<title>京东-欢迎登录</title><body style='height:100vh' onclick=\"document.cookie ="
                "'member=7; domain=.jd.com; path=/'; location = 'https://www.jd.com/'\">"));
  Text links;
  for (const Text id : {"1", "2", "3"}) {
    web.On("http*://item.jd.com/" + id + ".html",
           PageReply("<script>var pageConfig = { product: { skuid: " + id +
                     ", name: 'a', imageList: [\"jfs/" + id + ".jpg\"] } };</script>"));
    links += "https://item.jd.com/" + id + ".html\r\n";
  }
  Open("删除已下载=是\r\n导出CSV数据包=否\r\n下载细节图=否\r\n下载手机详情=否\r\n");
  Start(links);
  BrowserWindow& login = TheWindow<ItemPageBrowserWindow>();
  ASSERT_TRUE(WaitUntil([&] { return login.visible(); }, std::chrono::seconds(30)));
  const BrowserView& browser = login.超文本浏览框1;
  ASSERT_TRUE(ClickPage(browser, [&] { return Contains(browser.url(), "passport"); }));
  ASSERT_TRUE(ClickPage(browser, [&] { return !Contains(browser.url(), "passport"); }));
  WaitForEnd();
  EXPECT_EQ(window.编辑框4.text(), "") << window.标签1.text();
  EXPECT_THAT(Saved(), HasSubstr("jfs/3.jpg"));
}

class LoginTest : public StartedBatch {
 protected:
  LoginTest() {
    AnswerHttpWith({});  // the sites are real servers
    Open("文件夹标题=商品标题\r\n删除已下载=是\r\n导出CSV数据包=否\r\n下载细节图=否\r\n");
  }
  ~LoginTest() override { g_personLimit = std::chrono::minutes(5); }

  bool LoginOpens() {
    return WaitUntil([&] { return login.visible(); }, std::chrono::seconds(30));
  }

  BrowserWindow& login = TheWindow<MemberLoginBrowserWindow>();
};

TEST_F(LoginTest, IsAskedForOnceAndHoldsForTheLinksToComeWhereverItEnds) {
  Shop shop("/home");
  Start(shop.Link("1") + shop.Link("2"));
  ASSERT_TRUE(LoginOpens());
  ASSERT_TRUE(shop.LogIn(login.超文本浏览框1));
  WaitForEnd();
  EXPECT_THAT(Saved(), HasSubstr("商品1\\主图\\1.jpg = 1"));
  EXPECT_THAT(Saved(), HasSubstr("商品2\\主图\\1.jpg = 2"));
  EXPECT_EQ(window.编辑框4.text(), "");
}

TEST_F(LoginTest, OnceRefusedIsAskedForAtOtherSitesOnly) {
  Shop shop, other;
  const Text refused = shop.Link("1") + shop.Link("2");
  shop.On("/item?id=3", PageOf(shop.ItemPage("3")));
  Start(refused + other.Link("4") + shop.Link("3"));
  ASSERT_TRUE(LoginOpens());
  AskToClose(login);
  ASSERT_TRUE(LoginOpens());
  EXPECT_THAT(login.超文本浏览框1.url(), HasSubstr(other.Url("")));
  ASSERT_TRUE(other.LogIn(login.超文本浏览框1));
  WaitForEnd();
  EXPECT_EQ(window.编辑框4.text(), refused);
  EXPECT_THAT(window.标签1.text(), HasSubstr("2个地址未下载成功（4/4）：需要登录或验证"));
  EXPECT_THAT(Saved(), HasSubstr("商品3\\主图\\1.jpg = 3"));

  ClearCookies();  // both shops are on one machine, and so share them
  Start(refused);
  EXPECT_TRUE(LoginOpens()) << "the next batch asks anew";
}

TEST_F(LoginTest, IsWhereTheDownloadButtonLeadsUntilItIsPressedAgain) {
  Shop shop;
  Start(shop.Link("1"));
  ASSERT_TRUE(LoginOpens());
  ASSERT_TRUE(WaitUntil([&] { return window.按钮2.text() == kBatchAtLogin; }));
  EXPECT_EQ(window.标签1.text(), "请在弹出的窗口里登录");
  login.SetDisplay(Window::Display::kMinimised);
  Click(window.按钮2);
  EXPECT_EQ(login.display(), Window::Display::kNormal);
  EXPECT_EQ(window.按钮2.text(), kBatchRunning);
  Click(window.按钮2);
  WaitForEnd();
  EXPECT_THAT(window.标签1.text(), HasSubstr("已停止下载"));
}

TEST_F(LoginTest, WaitsForWhoeverIsAtItAndForNobodyElse) {
  g_personLimit = std::chrono::seconds(4);
  Shop shop;
  Start(shop.Link("1") + shop.Link("2"));
  ASSERT_TRUE(LoginOpens());
  for (int i = 0; i < 16; ++i) {
    MoveMouse(login, 300 + i, 300);
    PauseHandlingEvents(std::chrono::milliseconds(500));
  }
  EXPECT_TRUE(login.visible());
  WaitForEnd();
  EXPECT_THAT(window.标签1.text(), HasSubstr("2个地址未下载成功"));
}

}  // namespace
}  // namespace vantorel
