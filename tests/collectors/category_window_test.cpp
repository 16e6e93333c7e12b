#include "collectors/category_window.h"

#include <gmock/gmock.h>

#include <atomic>

#include "collectors/categories/jd_modules.h"
#include "platform/disk.h"
#include "tests/support/batch/started_batch.h"
#include "tests/support/ui.h"
#include "toolkit/search.h"
#include "tools/tool_boxes.h"

namespace vantorel {
namespace {

// Opens with the rows of an earlier run, the second of which is broken.
class CategoryWindow : public StartedBatch {
 protected:
  CategoryWindow() {
    web.AnswerFirstWith([this](const HttpRequest& request) -> std::optional<HttpReply> {
      if (!Contains(request.url, "/offerlist_1.htm?sortType=default")) return std::nullopt;
      ++walks;
      return PageReply(
          "<em class=\"page-count\">1</em><a href=\"//detail.1688.com/offer/5.html\">裙</a>");
    });
    Open();
    WriteFile(KeptFile("lb_url.qz"), "http://red.1688.com");
    WriteFile(KeptFile("lb_list.qz"),
              "https://red.1688.com/page/offerlist_1.htm\\<!qz!>外套<?qz?>x<?qz?>b<!qz!>裙<?qz?>");
    tool.Open();
    tool.滑块条1.SetPosition(1);
  }
  ~CategoryWindow() override { tool.Close(); }

  std::atomic<int> walks = 0;
  CategoryDownloadWindow& tool = TheWindow<CategoryDownloadWindow>();
};

TEST_F(CategoryWindow, CollectsFromRestoredRowsOnceForTwoQuickPresses) {
  EXPECT_THAT(CaptionsWithoutRoom(tool), testing::IsEmpty());
  ASSERT_EQ(tool.超级列表框1.rowCount(), 2);
  EXPECT_THAT(tool.超级列表框1.row(1), testing::ElementsAre("3", "b", "裙"));
  ClickRow(tool.超级列表框1, 0);
  Click(tool.选择框1);  // nobody knows the shop's name any more
  tool.按钮3.onClick();
  tool.按钮3.onClick();
  ASSERT_TRUE(WaitUntil([&] { return tool.按钮3.enabled(); }, std::chrono::seconds(30)));
  EXPECT_EQ(tool.编辑框2.text(),
            "-------->外套<--------\r\nhttp://detail.1688.com/offer/5.html\r\n");
  EXPECT_EQ(walks, 1);

  ClickRow(tool.超级列表框1, 0);
  Click(tool.按钮3);
  EXPECT_EQ(tool.编辑框2.text(), "");
  EXPECT_THAT(said, testing::ElementsAre("请先勾选要获取的分类！"));
}

TEST_F(CategoryWindow, JdKnowsAnInstallationByOneKey) {
  const Text cookies = *JdReading().cookies;
  EXPECT_THAT(cookies, testing::MatchesRegex("user-key=[0-9a-f-]{36}; cn=0;"));
  EXPECT_EQ(JdReading().cookies, cookies);
}

}  // namespace
}  // namespace vantorel
