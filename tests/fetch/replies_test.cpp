#include "fetch/replies.h"

#include <gtest/gtest.h>

#include "fetch/notices.h"

namespace vantorel {
namespace {

TEST(Replies, TellWhatStandsInPlaceOfTheWantedOne) {
  using enum Trouble;
  const struct {
    Page page;
    Trouble why;
  } cases[] = {
      {{"<title>Captcha Interception</title>"}, kLoginNeeded},
      {{"<title>淘宝网</title><input id=\"fm-login-id\">"}, kLoginNeeded},
      {{"<script>window.location.href='https://passport.jd.com/uc/login'</script>"}, kLoginNeeded},
      {{"<title>京东</title><meta http-equiv=refresh content='0;url=//login.a.com/'>"},
       kLoginNeeded},
      {{R"({"rgv587_flag":"sm","url":"//a.com/punish"})"}, kLoginNeeded},
      {{R"(cb({"ret":["RGV587_ERROR::SM::哎哟喂,被挤爆啦"]}))"}, kLoginNeeded},
      {{.text = "<p>", .url = "https://a.com/psnl_verification.html?x=1"}, kLoginNeeded},
      {{.text = "<p>", .url = "https://safe.jd.com/dangerousVerify/index.action"}, kLoginNeeded},
      {{.text = "<p>", .url = "https://havanalogin.a.com/mini_login.htm?x=1"}, kLoginNeeded},
      {{.text = "<p>", .url = "https://a.com/search?q=captcha"}, kNotRecognised},
      {{"<script>var url = 'https://item.taobao.com/item.htm?id=1';"
        "if (a) location = '//login.taobao.com'</script>"},
       kNotRecognised},
      {{"<title>店铺</title><a href=\"//login.a.com\"><span>登录</span></a>"}, kNotRecognised},
      {{"<html><body><h1>系统繁忙，请稍后再试</h1>"}, kBusy},
      {{R"({"success":false,"msg":"访问过于频繁"})"}, kBusy},
      {{"<title>页面不存在</title>"}, kGone},
      {{""}, kNotRecognised},
      {{.trouble = kNoConnection}, kNoConnection},
  };
  for (const auto& [page, why] : cases) {
    const Page known = Known(page, "\"items\"");
    EXPECT_EQ(known.trouble, why) << page.text;
    EXPECT_EQ(known.text, "") << page.text;
  }
}

TEST(Replies, AHarmlessDialogIsNoLogin) {
  for (const TextView layer :
       {"<p>按住滑块，拖动到最右边</p>", "<b>请向右滑动</b><b>完成拼图</b>",
        "<p>按住左边按钮拖动完成上方拼图</p>", "<input type=\"password\">"}) {
    EXPECT_TRUE(IsLayerOfLoginOrCheck(layer)) << layer;
  }
  for (const TextView layer : {"<p>按住图片左右滑动</p>", "<p>滑动拼图玩具 满减</p>",
                               "<p>手机扫码登录</p>", "<svg><title>Log in</title></svg>优惠券",
                               "<b class=login-form>Sign in to see your addresses</b>"}) {
    EXPECT_FALSE(IsLayerOfLoginOrCheck(layer)) << layer;
  }
}

TEST(Replies, NotEveryCodeIsOneToLogInBy) {
  for (const TextView words : {"手机扫码登录", "手机扫码，安全登录", "请用微信扫一扫登录"}) {
    EXPECT_TRUE(AsksToScan(words)) << words;
  }
  for (const TextView words : {"扫码下载APP\n登录\n注册", "扫码领券，登录后使用"}) {
    EXPECT_FALSE(AsksToScan(words)) << words;
  }
}

TEST(Replies, OneWithItsSignIsGoodWhateverElseItSays) {
  EXPECT_FALSE(Known({"<title>登录器</title><ul class=list></ul>"}, {"=grid", "=list"}).failed());
}

TEST(Replies, ADescriptionWithoutWrapperMayBeTextAlone) {
  for (const Text reply : {"<p>纯棉</p>", "<html><title>详情</title><img src=\"//a.com/1.png\">",
                           "<p>请勿频繁清洗</p><img src=\"//a.com/1.jpg\">",
                           "<title>验证机</title><img src=\"//a.com/1.jpg\">"}) {
    EXPECT_TRUE(IsBareMarkup(reply)) << reply;
  }
  for (const Text reply : {"", "busy", "<div>系统繁忙</div>", R"({"code":500,"msg":"<b>no</b>"})",
                           "<html><title>提示</title>请明天再来", "<script>go()</script>",
                           "<title>温馨提示</title><img src=\"//a.com/logo.png\">",
                           "<title>系统繁忙</title><img src=\"//a.com/logo.jpg\">"}) {
    EXPECT_FALSE(IsBareMarkup(reply)) << reply;
  }
}

}  // namespace
}  // namespace vantorel
