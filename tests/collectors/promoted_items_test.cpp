#include <gmock/gmock.h>

#include <atomic>

#include "collectors/promoted_items_window.h"
#include "platform/disk.h"
#include "tests/support/batch/started_batch.h"
#include "tests/support/opened_things.h"
#include "tests/support/ui.h"
#include "toolkit/encoding.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

// Every page has the items a, b and c. The picture of b comes only when the test says so.
class PromotedItems : public StartedBatch {
 protected:
  PromotedItems() {
    web.AnswerFirstWith([this](const HttpRequest& request) -> std::optional<HttpReply> {
      while (EndsWith(request.url, "/b.jpg") && !open) Pause(5ms);
      // Of a small one nothing is told until the next shows that it is no icon of the site.
      if (EndsWith(request.url, "/a.jpg")) return PictureReply(request.url, 500, 20);
      if (EndsWith(request.url, ".jpg")) return std::nullopt;
      Text page;
      for (const Text name : {"a", "b", "c"}) {
        page += "data-ks-lazyload=\"https://a.com/" + name + ".jpg\" title=\"" + name + "\"";
      }
      return PageReply(page);
    });
    Open("xx13=是");
    tool.Open();
    TypeAnew(tool.编辑框1, "裙");
  }
  ~PromotedItems() override { tool.Close(); }

  std::atomic<bool> open;
  PromotedItemImageWindow& tool = TheWindow<PromotedItemImageWindow>();
  ListView& list = tool.超级列表框1;
};

TEST_F(PromotedItems, AStopLeavesNoRowHalfDoneAndAsksForNoFurtherPage) {
  Click(tool.按钮1);
  ASSERT_TRUE(WaitUntil([&] { return list.cell(1, tool.kState) == "正在下载"; }));
  Click(tool.按钮1);
  EXPECT_EQ(tool.按钮1.text(), "正在停止中");
  open = true;
  WaitUntilIdle();

  EXPECT_EQ(tool.按钮1.text(), "立即下载");
  EXPECT_TRUE(StartsWith(tool.透明标签7.text(), "已停止下载"));
  EXPECT_LT(list.rowCount(), 3);
  EXPECT_EQ(list.cell(list.rowCount() - 1, tool.kState), "下载成功");
  EXPECT_EQ(CountOccurrences(Saved(), "\n"), size_t(list.rowCount()));
  EXPECT_THAT(web.requests(), testing::Not(testing::Contains(testing::EndsWith("page=1"))));
}

TEST_F(PromotedItems, RowsAreChosenExportedAndLeadToTheirFolder) {
  OpenedThings opened;
  open = true;
  TypeAnew(tool.编辑框3, "1");
  Click(tool.按钮1);
  WaitUntilIdle();
  EXPECT_EQ(tool.透明标签7.text(), "已完成下载，成功 3 个");
  EXPECT_TRUE(StartsWith(Saved(), "裙\\001_a.jpg"));

  Click(tool.超级按钮3);
  EXPECT_THAT(list.selected(), testing::ElementsAre(0, 1, 2));
  DoubleClickRow(list, 1);
  ASSERT_TRUE(WaitUntil([&] { return !opened.addresses.empty(); }));
  EXPECT_THAT(opened.addresses[0], testing::HasSubstr("/%E8%A3%99"));  // 裙

  Click(tool.超级按钮4);
  nextAnswer = {folder.path("表.xls")};
  Click(tool.超级按钮5);
  WaitUntilIdle();
  EXPECT_EQ(TextOfUserFile(ReadFile(folder.path("表.xls"))),
            "序号\t商品名称\t价格\t付款人数\t掌柜\r\n1\ta\t\t\t\r\n3\tc\t\t\t");
}

}  // namespace
}  // namespace vantorel
