#include "collectors/item_search_window.h"

#include <algorithm>

#include "collectors/link_cuts.h"
#include "platform/dialogs.h"
#include "toolkit/search.h"
#include "tools/hand_over.h"
#include "tools/tool_boxes.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

struct Marketplace {
  TextView name;
  void (*search)(LinkRun& run, const KeywordQuery& query);
  bool hasPages = true;
};
constexpr Marketplace kMarketplaces[] = {
    {"淘宝", SearchTaobaoItems},
    {"天猫", SearchTmallItems},
    {"1688", Search1688Offers},
    {"京东", SearchJdItems},
    {"批发户", SearchPfhooItems},
    {"唯品会", SearchVipItems},
    {"拼多多", SearchPinduoduoItems, false},
};

const Marketplace& ChosenIn(const DropList& list) {
  return kMarketplaces[std::max(list.chosen(), 0)];
}

}  // namespace

std::vector<Text> ItemSearchWindow::MarketplaceNames() {
  std::vector<Text> names;
  for (const Marketplace& marketplace : kMarketplaces) names.emplace_back(marketplace.name);
  return names;
}

ItemSearchWindow::ItemSearchWindow() : Window("搜索宝贝下载", {680, 550}, Border::kResizable) {
  Grow(kWidens, {&编辑框1, &进度条1});
  Grow(kMovesRight, {&透明标签2, &组合框1, &透明标签3, &组合框2, &透明标签4, &编辑框2, &透明标签5,
                     &编辑框4, &透明标签6, &透明标签7, &滑块条1, &透明标签8, &按钮1});
  Grow(kWidens | kHeightens, {&编辑框3});
  Grow(kWidens | kMovesDown, {&标签1});
  Grow(kMovesRight | kMovesDown, {&按钮2});

  onCreated = [this] { 进度条1.SetVisible(false); };
  按钮1.onClick = [this] { StartSearch(); };
  按钮2.onClick = [this] { AddLinksToMainList(*this, 编辑框3); };
  编辑框3.onDoubleClick = [this] { OfferToClear(); };
}

void ItemSearchWindow::StartSearch() {
  const std::vector<Text> keywords = TakeKeywords(编辑框1);
  if (keywords.empty()) return 编辑框1.Focus();

  if (!ChosenIn(组合框1).hasPages) {
    for (EditBox* box : {&编辑框2, &编辑框4}) box->SetText("1");
  }
  const int firstPage = TakePageRange(编辑框2, 编辑框4, Reversed::kKeepLast).first;
  // The user may have typed in the box, and a marker counts only on a line of its own.
  const Text found = 编辑框3.text();
  if (!found.empty() && !EndsWith(found, "\r\n")) 编辑框3.Append("\r\n");

  searching_.Start([this, keywords, firstPage] {
    GatherLinks({编辑框3, 标签1, 进度条1},
                {.sort = 组合框2.chosen(), .pause = [this] { return 滑块条1.position() * 100ms; }},
                [&](LinkRun& run) { RunKeywordSearch(run, keywords, firstPage); });
  });
}

void ItemSearchWindow::RunKeywordSearch(LinkRun& run, const std::vector<Text>& keywords,
                                        int firstPage) {
  const Marketplace& marketplace = ChosenIn(组合框1);
  for (const Text& keyword : keywords) {
    if (&keyword != &keywords.front()) Pause(marketplace.hasPages ? run.wish().pause() : 100ms);
    // The last page can be changed meanwhile, for the keywords still to come.
    const int lastPage = marketplace.hasPages ? std::max(CountOf(编辑框4.text()), firstPage) : 1;
    run.Mark(keyword + "_" + marketplace.name + "_" + 组合框2.text() + "_" + NumberText(firstPage) +
             "-" + NumberText(lastPage));
    marketplace.search(run, {keyword, {firstPage, lastPage}});
  }
}

void ItemSearchWindow::OfferToClear() {
  // The links still to come would lose their marker line, and with it their folder.
  if (searching_.running()) return;
  if (!AskYesNo("是否清空已获取的链接？", "Halvecor提醒您：", this)) return;
  编辑框3.Empty();
  标签1.SetText({});
}

void OpenItemSearch() { TheWindow<ItemSearchWindow>().OpenModal(); }

}  // namespace vantorel
