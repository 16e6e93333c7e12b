#include "browser/browser_rules.h"

#include <gtest/gtest.h>

namespace vantorel {
namespace {

TEST(BrowserRules, KnowTheWantedPageFromWhatStandsInItsWay) {
  const Text login = "<div class=\"login-form\">请登录</div><span>登录</span>";
  struct {
    WantedPage wanted;
    Text page;
    Verdict verdict;
  } const cases[] = {
      {WantedPage::kTaobaoShop, "<b class=\"page-info\">1/12</b>", Verdict::kDone},
      {WantedPage::kTaobaoShop, "<B class=page-info>1/12</B>", Verdict::kDone},
      {WantedPage::kTaobaoShop, login, Verdict::kWait},
      {WantedPage::kTaobaoCategories, "<a data-item-id=\"7\">", Verdict::kDone},
      {WantedPage::kTaobaoCategories, login, Verdict::kWait},
      {WantedPage::kAlibabaItem, "<DIV class=thumb>", Verdict::kLooksRight},
      {WantedPage::kAlibabaItem, R"({"mediaItems":[]})", Verdict::kDone},
      {WantedPage::kAlibabaItem, "<div class=\"thumbnail\">", Verdict::kWait},
      {WantedPage::kMemberPage, login + "<div class=\"top-nav-bar-box\">", Verdict::kShow},
      {WantedPage::kMemberPage, "<div>正在跳转</div>", Verdict::kReload},
      {WantedPage::kVideoPage, login + "<video>", Verdict::kDone},
      {WantedPage::kVideoPage, "请拖动到最右边", Verdict::kShow},
      {WantedPage::kVideoPage, "<title>杯子</title><a>登录</a>已下架", Verdict::kLooksRight},
      {WantedPage::kItemToJudge, "<h1>宝贝</h1>", Verdict::kLooksRight},
      {WantedPage::kItemToJudge, "<title>会员</title><input type=\"password\">", Verdict::kShow},
      {WantedPage::kItemToJudge, login + R"(x5secdata 滑动验证 {"offerImgList":[]})",
       Verdict::kDone},
      {WantedPage::kItemToJudge, "<title>滑动门</title>" + login + "x5secdata",
       Verdict::kLooksRight},
      {WantedPage::kItemToJudge, "<title>Captcha Interception</title>", Verdict::kShow},
      {WantedPage::kItemToJudge, "<title>淘宝网</title><input id=\"fm-login-id\">", Verdict::kShow},
      {WantedPage::kItemToJudge, "<script>go('/_____tmd_____/punish')</script>", Verdict::kShow},
      {WantedPage::kTmallItem, "__ICE_APP_CONTEXT__", Verdict::kWait},
      {WantedPage::kTmallItem, "<ul id=J_UlThumb>", Verdict::kLooksRight},
      {WantedPage::kTmallItem, R"(__ICE_APP_CONTEXT__ {"headImageVO":{}})", Verdict::kDone},
      {WantedPage::kAliExpressItem, R"(DCData = {"imagePathList":[]})", Verdict::kDone},
      {WantedPage::kCaptcha, "<TITLE>X5</TITLE>", Verdict::kWait},
      {WantedPage::kCaptcha, "<title>宝贝</title>", Verdict::kLooksRight},
      {WantedPage::kSellerItems, "SecurityMatrix 咱是正常人", Verdict::kWait},
      {WantedPage::kWeiboHome, "{\"url\":\"http:\\/\\/ww1\"}", Verdict::kDone},
      {WantedPage::kWeiboHome, "<li><a>登录</a></li> http:\\/\\/ww1", Verdict::kShow},
      {WantedPage::kQqSpace, "<title>QQ空间-分享生活，留住感动</title>", Verdict::kShow},
  };
  for (const auto& [wanted, page, verdict] : cases) {
    EXPECT_EQ(RuleFor(wanted).judge({page}, {}), verdict) << page;
  }
  const Page check{.text = "<p>unusual traffic", .url = "https://a.com/_____tmd_____/punish"};
  EXPECT_EQ(RuleFor(WantedPage::kCaptcha).judge(check, {}), Verdict::kWait);
}

TEST(BrowserRules, SendTheUserToNoForeignCheck) {
  const Text url = "https://shop1.taobao.com/search.htm";
  for (const TextView check : {"https://sec.taobao.com/query.htm?x", "http://list.tmall.com/q",
                               "https://shop1.taobao.com:443/check"}) {
    EXPECT_TRUE(IsCheckAddress(check, url)) << check;
  }
  for (const TextView check :
       {"", "https://taobao.com.example/", "https://nottaobao.com/", "javascript:alert(1)",
        "https://sec.taobao.com:80@other.example/", "https://other.example\\.taobao.com/"}) {
    EXPECT_FALSE(IsCheckAddress(check, url)) << check;
  }
}

}  // namespace
}  // namespace vantorel
