#include "batch/batch.h"

#include <gmock/gmock.h>

#include <atomic>
#include <thread>

#include "platform/disk.h"
#include "platform/system.h"
#include "shell/link_box.h"
#include "tests/support/batch/started_batch.h"
#include "tests/support/ui.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using testing::ElementsAre;

constexpr TextView kResuming = "xx13=是\r\nxx23=是\r\n删除已下载=是\r\n文件夹标题=商品标题\r\n";

class BatchTest : public StartedBatch {
 protected:
  // An item with three main pictures and two in its description.
  static Text Link(TextView number) { return "http://www.daling.com/detail-" + Text(number); }
  void Sell(TextView number) {
    const Text picture = " <img src=\"//a.com/" + Text(number) + "_";
    web.On(Link(number),
           PageReply("<title>商品" + Text(number) + "-达令</title><ul da-detail" + picture +
                     "1.jpg\" />" + picture + "2.jpg\" />" + picture + "3.jpg\"><!--商品展示-->" +
                     picture + "4.jpg\">" + picture + "5.jpg\"><!--用户评论-->"));
  }
};

TEST_F(BatchTest, GetsTheRestOnTheNextRun) {
  Text links;
  for (TextView number : {"1", "12", "3"}) {
    Sell(number);
    links += Link(number) + "\r\n";
  }
  const Text last = "http://detail.ju.taobao.com/home.htm?item_id=4";
  links += last;
  web.On(last,
         PageReply("<title>凉席</title><ul class=\"thumbnails\"><li big=\"//a.com/m.jpg\"></ul>"));

  Open(kResuming);
  Download(links);
  const Text whole = Saved();
  EXPECT_EQ(window.编辑框4.text(), "");
  EXPECT_EQ(window.标签1.text(), "（4/4）全部下载完毕！");

  std::filesystem::remove_all(NativePath(saveFolder));
  CreateFolder(saveFolder);
  Open(kResuming + Text("xx27=是\r\n"));
  std::atomic<bool> wentAway = false;
  web.AnswerFirstWith([&](const HttpRequest& request) -> std::optional<HttpReply> {
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
    if (Contains(request.url, "/12_2")) return PageReply("{\"error\":\"找不到图片\"}");
    if (Contains(request.url, "/12_4")) return PageReply("", 503);
    if (Contains(request.url, "/3_3")) {
      HttpReply cut = PictureReply(request.url);
      cut.complete = false;
      return cut;
    }
    if (request.url == last) return PageReply("<title>系统繁忙</title>");
    if (request.url == Link("3") && !wentAway.exchange(true)) return HttpReply();
    return std::nullopt;
  });
  Download(links);
  EXPECT_EQ(
      window.标签1.text(),
      "（4/4）全部下载完毕！有3个地址没有下载完整，已保留在地址框中，可再次下载：第2、3、4个");
  EXPECT_EQ(Split(window.编辑框4.text(), "\r\n"), (std::vector<Text>{Link("12"), Link("3"), last}));
  EXPECT_THAT(Saved(), testing::HasSubstr("<img src=\"http://a.com/12_4.jpg\">"));
  EXPECT_FALSE(FolderExists(saveFolder + "\\聚划算4_Vantorel"));

  web.AnswerFirstWith({});
  const size_t before = web.requests().size();
  Click(window.按钮2);
  WaitForEnd();
  EXPECT_EQ(Saved(), whole);
  EXPECT_EQ(window.编辑框4.text(), "");
  EXPECT_EQ(web.requests().size() - before, 7u);  // three pages and four pictures
}

TEST_F(BatchTest, StopsBehindTheRunningItemAndGoesOnWithTheRest) {
  Sell("1");
  Sell("2");
  Open(kResuming);
  std::atomic<bool> held = true;
  web.AnswerFirstWith([&](const HttpRequest&) {
    while (held) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    return std::optional<HttpReply>();
  });
  Start("-------->夏装<--------\r\n" + Link("1") + "\r\n" + Link("2"));
  ASSERT_TRUE(WaitUntil([this] { return !web.requests().empty(); }));
  Click(window.按钮2);
  EXPECT_EQ(window.按钮2.text(), kBatchStopping);
  Type(window.编辑框4, "nothing");  // the links belong to the batch
  Press(window, "Delete");
  EXPECT_EQ(window.编辑框2.text(), saveFolder);
  held = false;
  WaitForEnd();
  EXPECT_EQ(window.标签1.text(), "（1/2）已停止下载！");
  EXPECT_THAT(Saved(), testing::HasSubstr("商品1\\细节图\\002.jpg = http://a.com/1_5.jpg"));
  EXPECT_EQ(window.编辑框4.text(), "-------->夏装<--------\r\n" + Link("2"));

  Click(window.编辑框4);
  Press(window, "Ctrl+Return");
  EXPECT_EQ(window.按钮2.text(), kBatchRunning);
  WaitForEnd();
  EXPECT_THAT(Saved(), testing::HasSubstr("商品2\\主图\\3.jpg"));
  EXPECT_EQ(window.编辑框4.text(), "-------->夏装<--------");
}

TEST_F(BatchTest, PassesOverWhatTheHistoryHolds) {
  Sell("1");
  Sell("12");
  Open("xx27=是\r\n");
  Download(Link("12"));
  Download("HTTPS://www.daling.com/Detail-12 \r\n" + Link("1"));  // 1 is but a part of 12
  EXPECT_EQ(window.编辑框4.text(), Link("1"));
  EXPECT_EQ(window.标签1.text(), "（1/1）全部下载完毕！");
  Download(Link("12"));
  EXPECT_THAT(said, ElementsAre("宝贝链接还未输入！"));
  using std::filesystem::perms;
  EXPECT_EQ(std::filesystem::status(NativePath(HistoryFile())).permissions(),
            perms::owner_read | perms::owner_write);
}

TEST_F(BatchTest, SaysWhatKeepsItFromStarting) {
  Open();
  Click(window.按钮2);
  Start("-------->夏装1.0<--------");
  EXPECT_THAT(said, ElementsAre("宝贝链接还未输入！", "宝贝链接还未输入！"));
  for (CheckBox* kind : {&window.选择框1, &window.选择框5, &window.选择框11, &window.选择框13}) {
    kind->SetChecked(false);
  }
  Start(Link("1"));
  EXPECT_THAT(said.back(), testing::StartsWith("您还未选择要下载的"));
  window.选择框1.SetChecked(true);
  WriteFile(folder.path("file"), "");
  window.编辑框2.SetText(folder.path("file"));
  Start(Link("1"));
  EXPECT_THAT(said.back(), testing::StartsWith("文件夹无法创建"));
  EXPECT_EQ(window.按钮2.text(), kBatchIdle);
}

TEST_F(BatchTest, TellsAtItsEndWhatTheUserCanChange) {
  Sell("1");
  Open(kResuming);
  WriteFile(saveFolder + "\\商品1", "in the way of the item's folder");
  const Text jd = "http://item.jd.com/12.html";
  Download(jd + "\r\n" + Link("1"));
  EXPECT_EQ(
      window.标签1.text(),
      "（2/2）全部下载完毕！文件无法保存，请检查保存位置和磁盘空间！暂时还不能下载京东的商品！"
      "有1个地址没有下载完整，已保留在地址框中，可再次下载：第2个");
  EXPECT_EQ(window.编辑框4.text(), jd + "\r\n" + Link("1"));
}

TEST_F(BatchTest, SwitchesTheComputerOffOnceAtItsRealEnd) {
  static int switchedOff;
  switchedOff = 0;
  PowerOffWith([] { ++switchedOff; });
  Sell("1");
  Sell("2");
  Open();
  Click(window.选择框15);
  Start(Link("1") + "\r\n" + Link("2"));
  Click(window.按钮2);
  WaitForEnd();
  EXPECT_EQ(switchedOff, 0);  // the user stopped it
  Download(Link("1") + "\r\n" + Link("2"));
  EXPECT_EQ(switchedOff, 1);
}

}  // namespace
}  // namespace vantorel
