// What fixtures can't tell of Tieba and Huaban: typed answers, kept boxes, a stop at one moment.
#include <atomic>

#include "platform/worker.h"
#include "tests/support/batch/started_batch.h"
#include "tests/support/seen_window.h"
#include "tests/support/ui.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

class LinkBoxTool : public StartedBatch {
 protected:
  LinkBoxTool() { Open(); }
  ~LinkBoxTool() override {
    for (SeenWindow seen : SeenWindow::All()) {
      if (Contains(seen.caption(), "图片下载")) seen.AskToClose();
    }
  }

  SeenWindow OpenTool(const MenuEntry& entry, const Text& caption) {
    ChooseEntry(entry);
    const std::vector<SeenWindow> all = SeenWindow::All();
    return all.at(size_t(std::ranges::find(all, caption, &SeenWindow::caption) - all.begin()));
  }
  SeenWindow OpenTieba() { return OpenTool(window.贴吧图片批量下载, "百度贴吧图片下载"); }
  SeenWindow OpenHuaban() { return OpenTool(window.花瓣网图片批量下载, "花瓣网图片下载"); }

  static bool Shows(const SeenWindow& tool, TextView words) {
    return WaitUntil([&] { return Contains(tool.AllTexts(), words); });
  }

  // Starts, and presses stop while that address is being read and the link box is empty.
  void StopAt(const Text& address, SeenWindow tool, TextView start) {
    web.AnswerFirstWith([this, address](const HttpRequest& request) -> std::optional<HttpReply> {
      // Only a read that knows of the stop is given up when it drips.
      EXPECT_EQ(WindingDown(), reached_) << request.url;
      if (request.url != address) return {};
      reached_ = true;
      pressed_.Wait(10s);
      return {};
    });
    ASSERT_TRUE(tool.Press(start));
    ASSERT_TRUE(WaitUntil([&] { return reached_ && tool.TypeAnew("#1", ""); }));
    EXPECT_TRUE(tool.Press("停止下载"));
    EXPECT_TRUE(Shows(tool, "正在停止"));
    pressed_.Give(true);
    WaitUntilIdle();
    EXPECT_TRUE(Shows(tool, start));
  }

 private:
  std::atomic<bool> reached_ = false;
  Answer<bool> pressed_;
};

TEST_F(LinkBoxTool, TiebaAddsTheThreadsOfAListOnceEachAndSaysWhyThereAreNone) {
  const Text list = "http://tieba.baidu.com/f?kw=%E8%8A%B1&ie=utf-8";
  web.On(list, PageReply("<a href=\"/p/12\"><a href=\"/p/1\">"));
  web.On(list, PageReply("<a href=\"/p/1\"><a href=\"/p/3\">"));
  web.On(list, PageReply("<title>百度安全验证</title>"));
  SeenWindow tool = OpenTieba();
  tool.TypeAnew("#1", "https://tieba.baidu.com/p/12");
  for (int i = 0; i < 3; ++i) {
    nextAnswer = {i == 0 ? list : "http://tieba.baidu.com/f?kw=花&ie=utf-8"};
    ASSERT_TRUE(WaitUntil([&] { return tool.Press("批量获取贴吧贴子"); }));
    WaitUntilIdle();
  }
  EXPECT_EQ(Split(Remove(*tool.Content("#1"), "\r"), "\n"),
            (std::vector<Text>{"https://tieba.baidu.com/p/12", "http://tieba.baidu.com/p/1",
                               "http://tieba.baidu.com/p/3"}));
  const Text refusal = "没有获取到贴子：需要登录或验证，请用“程序 → 先登录再下图”";
  EXPECT_TRUE(WaitUntil([&] { return std::ranges::count(said, refusal); }));
}

TEST_F(LinkBoxTool, EachHasItsOwnLinksAgainWhenItOpens) {
  for (const bool isFirstTime : {true, false}) {
    SeenWindow tieba = OpenTieba();
    if (isFirstTime) tieba.TypeAnew("#1", "贴子");
    EXPECT_EQ(tieba.Content("#1"), "贴子");
    tieba.AskToClose();
    SeenWindow huaban = OpenHuaban();
    if (isFirstTime) huaban.TypeAnew("#1", "画板");
    EXPECT_EQ(huaban.Content("#1"), "画板");
    huaban.AskToClose();
  }
}

TEST_F(LinkBoxTool, AStoppedThreadGetsThePageInHandAndNoOther) {
  web.On("http://tieba.baidu.com/p/1",
         PageReply("<title>游</title>共<span class=\"red\">3</span>"
                   "<img class=\"BDE_Image\" src=\"http://t.com/a.jpg\">"));
  SeenWindow tool = OpenTieba();
  tool.TypeAnew("#1", "http://tieba.baidu.com/p/1\r\nhttp://tieba.baidu.com/p/2");
  tool.Press("指定页码从第：");
  StopAt("http://tieba.baidu.com/p/1", tool, "开始下载");
  EXPECT_TRUE(Shows(tool, "链接：http://tieba.baidu.com/p/1 已停止"));
  EXPECT_TRUE(Shows(tool, "已停止下载，成功 1 个"));
  EXPECT_EQ(Saved(), "贴吧\\游\\1_1.jpg = http://t.com/a.jpg\n");
  EXPECT_TRUE(web.unknown().empty());
}

TEST_F(LinkBoxTool, AStoppedBoardGetsThePinInHandAndNoOther) {
  const Text board = "https://api.huaban.com/v3/boards/7", host = "https://gd-hbimg.huaban.com/";
  web.On(board + "?*", PageReply(R"({"board":{"title":"花","pin_count":2}})"));
  web.On(
      board + "/pins?*",
      PageReply(
          R"({"pins":[{"pin_id":1,"file":{"key":"a.jpg"}},{"pin_id":2,"file":{"key":"b.jpg"}}]})"));
  SeenWindow tool = OpenHuaban();
  tool.TypeAnew("#1", "http://huaban.com/boards/7/\r\nhttp://huaban.com/boards/8/");
  StopAt(host + "a.jpg", tool, "立即下载");
  EXPECT_TRUE(Shows(tool, "已停止下载，成功 1 个"));
  EXPECT_TRUE(Contains(tool.Rows(), "1 | 花 | 2 | 已停止"));
  EXPECT_EQ(Saved(), "花\\1.jpg = " + host + "a.jpg\n");
  EXPECT_TRUE(web.unknown().empty());
}

}  // namespace
}  // namespace vantorel
