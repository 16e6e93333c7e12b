#include <gmock/gmock.h>

#include "app/bind.h"
#include "collectors/url_check_window.h"
#include "tests/support/batch/started_batch.h"
#include "tests/support/ui.h"

namespace vantorel {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct UrlCheck : StartedBatch {
  UrlCheck() {
    web.On("http://a.com/12", PageReply("<meta charset=utf-8><p>立即购买</p>"));
    web.On("http://a.com/1", PageReply("<p>此商品已下架</p>"));  // names no encoding
    web.On("http://httpshop.com/2", PageReply("<meta charset=utf-8><p>别的页面</p>"));
    web.On("http://a.com/garbled", PageReply("<p>????? </p>"));
    web.On("http://a.com/gone", PageReply("<p>Not Found</p>", 404));
    web.On("http://a.com/removed", PageReply("<title>淘宝网</title><a>登录</a>您查看的宝贝不存在"));
    web.On("http://a.com/down", PageReply("", 503));
    BindTools();
    Open();
    ChooseEntry(window.网址验证工具);
  }
  void Check(TextView links) {
    TypeAnew(tool.编辑框1, links);
    Click(tool.按钮1);
    ASSERT_TRUE(WaitUntil([this] { return tool.按钮1.enabled(); }, std::chrono::seconds(60)));
  }

  UrlCheckWindow& tool = TheWindow<UrlCheckWindow>();
};

TEST_F(UrlCheck, SortsByWordsOfInvalidPagesAndNamesWhatCouldNotBeRead) {
  Check(
      "-------->男 装<--------\r\na.com/down\r\n a.com/1 2\r\n\r\n//a.com/12\r\n"
      "httpshop.com/2\r\na.com/garbled\r\na.com/gone\r\na.com/removed");

  EXPECT_EQ(tool.编辑框2.text(),
            "-------->男 装<--------\r\nhttp://a.com/12\r\nhttp://httpshop.com/2\r\n");
  EXPECT_EQ(tool.编辑框3.text(),
            "http://a.com/1\r\nhttp://a.com/garbled\r\nhttp://a.com/gone\r\n"
            "http://a.com/removed\r\nhttp://a.com/down\r\n");
  EXPECT_EQ(tool.透明标签5.text(), "当前共：7 个网址");
  EXPECT_EQ(tool.透明标签6.text(), "有效网址：2 个");
  EXPECT_EQ(tool.透明标签7.text(), "无效网址：5 个（末尾 1 个未能读取）");
  EXPECT_THAT(said, ElementsAre(HasSubstr("网络连接失败：1 个")));
  EXPECT_THAT(CaptionsWithoutRoom(tool), IsEmpty());
}

TEST_F(UrlCheck, WhatStandsInAnItemsPlaceIsNotReadAndAnItemMayHaveAnyName) {
  const std::vector<Text> unread = {
      "<title>Captcha Interception</title><img src=a.jpg><script>'/_____tmd_____/verify'</script>",
      "<script>window.location.href='https://passport.jd.com/uc/login'</script>",
      "<title>京东-欢迎登录</title>新人领￥188<input type=\"password\">",
      "<title>请完成安全验证 - 某某商城</title><img src=logo.jpg>",
      "<title>系统繁忙，请您稍后再试</title><img src=logo.jpg>",
      "<title>温馨提示</title><img src=logo.jpg><p>今天不营业</p>",
      "<p>人太多了，请等一等</p>",
      R"({"success":false})",
      R"({"code":7,"msg":"<b>no</b>"})",
      ""};
  const std::vector<Text> valid = {
      "<title>验证机</title><form class=login-form><input type=\"password\"></form>加入购物车",
      "<title>指纹验证门锁-京东</title><b class=price>99</b>", "<title>提示牌</title>￥9",
      "<title>某某商城</title><p>加载中，请稍候</p>",
      "<title>Login Book for Passwords</title><img src=1.jpg>"};
  Text unreadLinks, validLinks = "http://a.com/thai\r\n";
  web.On("http://a.com/thai",
         {.status = 200,
          .complete = true,
          .body = BytesOfText(
              "<meta charset=utf-8>\xe0\xb8\xa0\xe0\xb8\xb2\xe0\xb8\xa9\xe0\xb8\xb2\xe0\xb9\x84")});
  int number = 0;
  for (const auto& [pages, links] : {std::pair(&unread, &unreadLinks), {&valid, &validLinks}}) {
    for (const Text& page : *pages) {
      const Text link = "http://detail.1688.com/offer/" + NumberText(++number);
      web.On(link, PageReply(page));
      *links += link + "\r\n";
    }
  }
  Check(unreadLinks + validLinks);
  EXPECT_EQ(tool.编辑框2.text(), validLinks);
  EXPECT_EQ(tool.透明标签7.text(), "无效网址：10 个（末尾 10 个未能读取）");
}

TEST_F(UrlCheck, SortsByWordsOfValidPagesAndRemembersTheRule) {
  Click(tool.单选框1);
  TypeAnew(tool.编辑框4, "\r\n立即购买\r\n\r\n加入购物车");
  Click(tool.选择框2);
  Check("a.com/12\r\nhttpshop.com/2");
  EXPECT_EQ(tool.编辑框2.text(), "http://a.com/12\r\n");
  EXPECT_EQ(tool.编辑框3.text(), "http://httpshop.com/2\r\n");
  EXPECT_THAT(said, IsEmpty());

  AskToClose(tool);
  ChooseEntry(window.网址验证工具);
  EXPECT_EQ(tool.编辑框4.text(), "立即购买\r\n加入购物车");
  EXPECT_TRUE(tool.单选框1.checked() && !tool.单选框2.checked());
  EXPECT_TRUE(tool.选择框2.checked() && !tool.选择框1.checked());
}

TEST_F(UrlCheck, CopiesListsFromAndToTheMainWindow) {
  window.编辑框4.SetText(kLinkBoxHint);
  Click(tool.按钮2);
  EXPECT_EQ(tool.编辑框1.text(), "");

  window.编辑框4.SetText("a.com/12\r\na.com/1");
  Click(tool.按钮2);
  Click(tool.选择框1);
  Click(tool.按钮3);  // nothing is valid yet
  Check(tool.编辑框1.text());
  window.编辑框4.SetText("a.com/12");
  Click(tool.按钮4);
  EXPECT_EQ(window.编辑框4.text(), "a.com/12\r\nhttp://a.com/1\r\n");
  Click(tool.按钮3);
  EXPECT_EQ(window.编辑框4.text(), "http://a.com/12\r\n");
}

}  // namespace
}  // namespace vantorel
