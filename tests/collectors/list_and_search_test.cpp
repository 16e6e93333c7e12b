#include <gmock/gmock.h>

#include <atomic>

#include "collectors/category_window.h"
#include "collectors/item_search_window.h"
#include "collectors/list_page_window.h"
#include "platform/dialogs.h"
#include "tests/support/batch/started_batch.h"
#include "tests/support/ui.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

using ListPages = StartedBatch;

TEST_F(ListPages, AnAddressProposesThePageThatItShows) {
  const struct {
    TextView address, range;
  } cases[] = {
      {"red.taobao.com/search.htm?pageNo=5#anchor", "5-5"},
      {"red.1688.com/offerlist.htm?PAGENUM=1&a=b", "1-3"},
      {"search.jd.com/Search?keyword=a&page=7", "4-4"},
      {"search.jd.com/Search?keyword=a&page=2", "1-3"},
      {"pub.alimama.com/promo/search/index.htm?toPage=6", "6-6"},
      {"s.1688.com/offer_search.htm?page=9", "2-3"},
      {"red.taobao.com/search.htm?pageNo=x", "2-3"},
  };
  Open();
  auto& list = TheWindow<ListPageLinksWindow>();
  list.Open();
  for (const auto& c : cases) {
    TypeAnew(list.编辑框3, "2");
    TypeAnew(list.编辑框4, "3");
    TypeAnew(list.编辑框1, c.address);
    EXPECT_EQ(list.编辑框3.text() + "-" + list.编辑框4.text(), c.range) << c.address;
  }
  list.Close();
}

TEST_F(ListPages, ALongClosingLineIsReadableToItsEnd) {
  Open();
  const std::pair<Window*, Label*> lines[] = {
      {&TheWindow<ListPageLinksWindow>(), &TheWindow<ListPageLinksWindow>().标签4},
      {&TheWindow<WholeShopLinksWindow>(), &TheWindow<WholeShopLinksWindow>().标签4},
      {&TheWindow<CategoryDownloadWindow>(), &TheWindow<CategoryDownloadWindow>().标签2},
      {&TheWindow<ItemSearchWindow>(), &TheWindow<ItemSearchWindow>().标签1}};
  for (const auto& [tool, line] : lines) {
    tool->Open();
    line->SetText("共获得 1234 个宝贝链接！未能取全：第 12 页等 3 处（" +
                  TroubleText(Trouble::kLoginNeeded) + "）20 页中取到 17 页。");
    EXPECT_THAT(CaptionsWithoutRoom(*tool), testing::IsEmpty());
    tool->Close();
  }
}

// The keyword "b" is answered only when the test says so.
class KeywordSearch : public StartedBatch {
 protected:
  KeywordSearch() {
    web.AnswerFirstWith([this](const HttpRequest& request) -> std::optional<HttpReply> {
      const Text keyword = Piece(request.url, "keywords=", "&");
      if (keyword == "b") {
        for (reached = true; !open;) Pause(5ms);
      }
      return PageReply("<div id=\"pro_" + keyword + "\">");
    });
    Open();
    search.Open();
    search.滑块条1.SetPosition(1);
    search.组合框1.ChooseText("批发户");
    TypeAnew(search.编辑框1, "a\r\nb\r\nc");
    TypeAnew(search.编辑框4, "1");
    Click(search.按钮1);
    EXPECT_TRUE(WaitUntil([&] { return reached.load(); }));
  }
  ~KeywordSearch() override { search.Close(); }

  std::atomic<bool> reached, open;
  ItemSearchWindow& search = TheWindow<ItemSearchWindow>();
};

TEST_F(KeywordSearch, ADoubleClickEmptiesTheResultsOnlyAfterTheRunAndAYes) {
  std::atomic<bool> yes = true;
  AnswerQuestionsWith([&](const Question&) { return std::vector<Text>{yes ? "是" : "否"}; });
  DoubleClick(search.编辑框3);
  open = true;
  ASSERT_TRUE(WaitUntil([&] { return search.按钮2.enabled(); }));
  yes = false;
  DoubleClick(search.编辑框3);
  EXPECT_THAT(search.编辑框3.text(), testing::HasSubstr("/p/a.html"));
  yes = true;
  DoubleClick(search.编辑框3);
  EXPECT_EQ(search.编辑框3.text() + search.标签1.text(), "");
}

TEST_F(KeywordSearch, EndsWithItsWindow) {
  AskToClose(search);
  search.Open();
  open = true;
  TypeAnew(search.编辑框1, "d");
  search.组合框1.ChooseText("批发户");
  TypeAnew(search.编辑框4, "1");
  Click(search.按钮1);
  ASSERT_TRUE(WaitUntil([&] { return search.按钮2.enabled(); }));
  EXPECT_EQ(search.编辑框3.text(),
            "-------->d_批发户_默认_1-1<--------\r\nhttp://www.pfhoo.com/p/d.html\r\n");
  EXPECT_THAT(web.requests(), testing::Not(testing::Contains(testing::HasSubstr("keywords=c"))));
}

}  // namespace
}  // namespace vantorel
