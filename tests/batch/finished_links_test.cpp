// Links whose items are whole, while a stick is slow and then full.
#include <gmock/gmock.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <filesystem>

#include "batch/batch.h"
#include "item/item_download.h"
#include "item/pack_export.h"
#include "platform/disk.h"
#include "platform/save_soon.h"
#include "platform/system.h"
#include "shell/link_box.h"
#include "tests/support/batch/started_batch.h"
#include "tests/support/ui.h"
#include "toolkit/data_pack.h"
#include "toolkit/encoding.h"
#include "toolkit/search.h"

namespace {

std::atomic<bool> g_stickIsFull;

}  // namespace

// The system's own, but for a slow stick, which may be full. Pictures don't wait for the disk,
// tables and packs do.
extern "C" int fsync(int file) {
  std::error_code gone;
  const auto path = std::filesystem::read_symlink("/proc/self/fd/" + std::to_string(file), gone);
  if (path.native().find("/stick/") == path.native().npos) return 0;
  usleep(100'000);
  if (g_stickIsFull) errno = ENOSPC;
  return g_stickIsFull ? -1 : 0;
}

namespace vantorel {
namespace {

using testing::HasSubstr;

class FinishedLinks : public StartedBatch {
 protected:
  FinishedLinks() {
    g_stickIsFull = false;
    saveFolder = folder.path("stick");
    CreateFolder(saveFolder);
    UseRouter([](Text&) {
      return Route{"", [](ItemDownload& item) {
                     item.Name({.title = AfterLast(item.link(), "/")});
                     if (item.Begin(Kind::kMain)) item.SaveMain({item.link() + ".jpg"});
                     item.AddToTable({.title = item.link() + "#"});
                     PackedProduct product;
                     product["title"] = item.link() + "#";
                     AddToPack(item, product);
                   }};
    });
    Open("删除已下载=是\r\nxx27=是\r\nxx14=是\r\n导出CSV数据包=是\r\n");
  }
  static Text Links(int first, int last) {
    Text links;
    for (int i = first; i <= last; ++i) links += "http://a.com/" + NumberText(i) + "\r\n";
    return links;
  }
  void When(TextView picture, std::function<void()> step) {
    web.AnswerFirstWith([=](const HttpRequest& request) -> std::optional<HttpReply> {
      if (EndsWith(request.url, picture)) step();
      return std::nullopt;
    });
  }
  // How many of the links stand in files of that kind.
  int InFiles(TextView ending, int links) const {
    Text all;
    for (const auto& file : std::filesystem::recursive_directory_iterator(NativePath(saveFolder))) {
      const Text path = PathText(file.path());
      if (EndsWith(path, ending)) all += TextOfUserFile(ReadFile(path));
    }
    int found = 0;
    for (int i = 1; i <= links; ++i) found += Contains(all, "/" + NumberText(i) + "#");
    return found;
  }
};

TEST_F(FinishedLinks, StayUntilTheirItemsAreInTheTableAndThePack) {
  When("/2.jpg", [] { g_stickIsFull = true; });
  Download(Links(1, 5));
  EXPECT_EQ(window.编辑框4.text(), Links(2, 5));
  EXPECT_THAT(window.标签1.tip(),
              HasSubstr("文件无法保存，请检查保存位置和磁盘空间：http://a.com/2"));
  EXPECT_FALSE(Contains(TextOfBytes(ReadFile(HistoryFile())), "a.com/2"));

  web.AnswerFirstWith({});
  g_stickIsFull = false;
  Click(window.按钮2);
  WaitForEnd();
  EXPECT_EQ(window.编辑框4.text(), "");
  EXPECT_EQ(InFiles(".xls", 5), 5);
  EXPECT_EQ(InFiles(".csv", 5), 5);
  EXPECT_EQ(Split(TextOfBytes(ReadFile(HistoryFile())), "\r\n").size(), 5u);
}

TEST_F(FinishedLinks, LeaveWhenTheProgramEndsInTheMiddleOfABatch) {
  std::atomic<bool> isAtLast = false, isHeld = true;
  When("/4.jpg", [&] {
    isAtLast = true;
    while (isHeld) usleep(1000);
  });
  Start(Links(1, 4));
  ASSERT_TRUE(WaitUntil([&] { return isAtLast.load(); }));
  window.Close();
  SaveWhatIsDue();
  LetFinishedLinksLeave();
  EXPECT_EQ(InFiles(".csv", 4), 3);
  Open();
  EXPECT_EQ(window.编辑框4.text(), Links(4, 4));
  isHeld = false;
  WaitUntilIdle();
}

}  // namespace
}  // namespace vantorel
