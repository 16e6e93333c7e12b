#include "albums/album_window.h"

#include <atomic>
#include <thread>

#include "platform/disk.h"
#include "tests/support/batch/started_batch.h"
#include "tests/support/seen_window.h"
#include "tests/support/ui.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

// Three albums of two pictures.
struct MadeUpAlbumWindow final : AlbumWindow {
  MadeUpAlbumWindow() : AlbumWindow({.caption = "相册", .prompt = "网址：", .covers = {60, 40}}) {
    MakeJobs();
  }
  std::optional<Text> AcceptAddress() override { return ""; }
  Page ListAlbums(const Text&) override {
    for (const Text name : {"a", "b", "c"}) {
      AddAlbumRow({.title = name, .key = name, .cover = "http://covers.com/" + name + ".jpg"});
    }
    return {};
  }
  void DownloadAlbum(DownloadRun& run, const Album& album, int) override {
    const Text address = "http://album.com/" + album.key;
    run.AlbumFolder({"相册", album.title}, album.key)
        .Save(PicturesAt({address + "1.jpg", address + "2.jpg"}), {.tries = 2});
  }
};

// Requests to one host wait until it is opened.
struct Gate {
  std::atomic<bool> isOpen = false, isReached = false;

  void Pass() {
    isReached = true;
    for (int waited = 0; !isOpen && waited < 4000; ++waited) std::this_thread::sleep_for(5ms);
  }
};
Gate covers, pictures, batch;  // a read may still be leaving one when its test has ended

class AlbumWindowTest : public StartedBatch {
 protected:
  AlbumWindowTest() {
    for (Gate* gate : {&covers, &pictures, &batch}) gate->isOpen = gate->isReached = false;
    web.AnswerFirstWith([](const HttpRequest& request) -> std::optional<HttpReply> {
      if (Contains(request.url, "covers.com")) covers.Pass();
      if (Contains(request.url, "album.com")) pictures.Pass();
      if (Contains(request.url, "batch.com")) batch.Pass();
      return std::nullopt;
    });
    Open();
    tool.Open();
    Click(tool.按钮1);
    EXPECT_TRUE(WaitUntil([&] { return tool.按钮1.enabled(); }));
  }
  ~AlbumWindowTest() override {
    covers.isOpen = pictures.isOpen = batch.isOpen = true;
    tool.Close();
  }

  Text Ticks() const {
    Text ticks;
    for (int row = 0; row < rows.rowCount(); ++row) ticks += rows.ticked(row) ? "x" : "-";
    return ticks + (tool.全选项.checked() ? " x" : " -") + tool.全选项.text();
  }
  void StartBoth() {
    Click(tool.全选项);
    Click(tool.按钮2);
    Start("http://batch.com/1.jpg\r\nhttp://batch.com/2.jpg");
    EXPECT_TRUE(WaitUntil([] { return pictures.isReached && batch.isReached; }));
  }

  MadeUpAlbumWindow& tool = TheWindow<MadeUpAlbumWindow>();
  ListView& rows = tool.超级列表框1;
};

TEST_F(AlbumWindowTest, TheListIsWholeBeforeAnyCoverHasArrived) {
  EXPECT_EQ(tool.状态条1.text(), "获取完成，当前共有 3 个相册");
  EXPECT_TRUE(WaitUntil([] { return covers.isReached.load(); }));
}

TEST_F(AlbumWindowTest, RowsAreTickedByAClickOnThemOrOnTheirBoxAndNotByOneBesideThem) {
  Click(rows);
  EXPECT_EQ(Ticks(), "--- -全部选择");
  ClickRow(rows, 0);
  TickRow(rows, 1);
  ClickRow(rows, 2);
  Click(rows);
  EXPECT_EQ(Ticks(), "xxx -全部选择");
  Click(tool.全选项);
  EXPECT_EQ(Ticks(), "xxx x取消选择");
  ClickRow(rows, 1);
  EXPECT_EQ(Ticks(), "x-x -全部选择");
  Click(tool.全选项);
  TickRow(rows, 0);
  EXPECT_EQ(Ticks(), "-xx -全部选择");
}

TEST_F(AlbumWindowTest, ABatchThatIsStoppedBesideItChangesNothingOfTheDownload) {
  web.On("http://album.com/a1.jpg", PageReply("", 503));
  web.On("http://album.com/a1.jpg", PictureReply("http://album.com/a1.jpg"));
  StartBoth();
  Click(window.按钮2);
  batch.isOpen = true;
  WaitForEnd();
  const Text ofBatch = Saved(), links = window.编辑框4.text();
  const int progress = window.进度条1.position();

  pictures.isOpen = true;
  ASSERT_TRUE(WaitUntil([&] { return tool.按钮2.enabled(); }));
  EXPECT_EQ(tool.状态条1.text(), "下载完成！成功 6 个");
  EXPECT_EQ(CountOccurrences(Saved(), "album.com"), 6u);
  EXPECT_TRUE(Contains(Saved(), ofBatch));
  EXPECT_EQ(window.编辑框4.text(), links);
  EXPECT_EQ(window.进度条1.position(), progress);
}

TEST_F(AlbumWindowTest, ClosingItEndsItsDownloadAndNotTheBatch) {
  StartBoth();
  AskToClose(tool);
  pictures.isOpen = batch.isOpen = true;
  WaitForEnd();
  EXPECT_EQ(CountOccurrences(Saved(), "batch.com"), 2u);
  EXPECT_FALSE(FolderExists(saveFolder + "\\相册\\a"));

  tool.Open();
  EXPECT_TRUE(tool.按钮2.enabled());
  EXPECT_EQ(rows.rowCount(), 0);
}

using PagedListing = StartedBatch;

TEST_F(PagedListing, CanBeCancelledWhileItsFirstPageIsRead) {
  static Gate posts;
  web.On("http://lin.tuchong.com/", PageReply("site_id\":\"77\""));
  web.AnswerFirstWith([](const HttpRequest& request) -> std::optional<HttpReply> {
    if (!Contains(request.url, "/posts?")) return std::nullopt;
    posts.Pass();
    return PageReply("author_id multi-photo\",\"url\":\"" + request.url + "\"");
  });
  Open();
  ChooseEntry(window.图虫相册下图);
  std::vector<SeenWindow> windows = SeenWindow::All();
  SeenWindow tool = *std::ranges::find(windows, Text("图虫相册下图"), &SeenWindow::caption);
  tool.TypeAnew("网址", "lin.tuchong.com/");
  tool.Press("获取图片");
  ASSERT_TRUE(WaitUntil([] { return posts.isReached.load(); }));
  EXPECT_TRUE(tool.Press("取消获取"));
  EXPECT_TRUE(Contains(tool.AllTexts(), "正在取消"));
  posts.isOpen = true;
  WaitUntilIdle();
  EXPECT_TRUE(Contains(tool.AllTexts(), "已取消获取"));
  EXPECT_EQ(web.requests().size(), 2u);
}

}  // namespace
}  // namespace vantorel
