// A site that shows its items to members only, a batch, and the user between them.
#include "browser/browser_windows.h"
#include "tests/support/batch/started_batch.h"
#include "tests/support/members_site.h"

namespace vantorel {
namespace {

class LoginTest : public StartedBatch {};

TEST_F(LoginTest, IsAskedForOnceAndHoldsForTheLinksToCome) {
  AnswerHttpWith({});  // the site is a real server
  MembersSite site([&](const Text& id) {
    return "<title>商品" + id + "</title><ul id=\"J_UlThumb\"><img src=\"" +
           site.Url("/" + id + ".jpg") + "\"></ul>";
  });
  Text links;
  for (const Text id : {"1", "2", "3"}) {
    site.On("/" + id + ".jpg", {.body = PictureReply(id).body.raw()});
    links += site.Url("/item?id=" + id) + "\r\n";
  }
  Open("文件夹标题=商品标题\r\n删除已下载=是\r\n导出CSV数据包=否\r\n");
  Start(links);

  auto& login = TheWindow<MemberLoginBrowserWindow>();
  ASSERT_TRUE(WaitUntil([&] { return login.visible(); }));
  AskToClose(login);
  // The window opens again so soon that only its address tells the two links apart.
  const auto asksForSecond = [&] {
    return login.visible() && Contains(login.超文本浏览框1.url(), "/login?to=/item?id=2");
  };
  ASSERT_TRUE(WaitUntil(asksForSecond)) << "the batch goes on";
  ASSERT_TRUE(site.LogIn(login.超文本浏览框1));
  WaitForEnd();
  const Text saved = Saved();
  EXPECT_TRUE(Contains(saved, "商品2\\主图\\1.jpg = 2") &&
              Contains(saved, "商品3\\主图\\1.jpg = 3"));
  EXPECT_FALSE(Contains(saved, "登录"));
  EXPECT_EQ(window.编辑框4.text(), site.Url("/item?id=1") + "\r\n");
}

}  // namespace
}  // namespace vantorel
