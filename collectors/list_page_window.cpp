#include "collectors/list_page_window.h"

#include <algorithm>

#include "browser/site_login.h"
#include "collectors/link_cuts.h"
#include "collectors/lists/list_address.h"
#include "collectors/lists/lists.h"
#include "collectors/shop_address.h"
#include "platform/dialogs.h"
#include "toolkit/search.h"
#include "tools/hand_over.h"
#include "tools/tool_boxes.h"

namespace vantorel {

ListPageLinksWindow::ListPageLinksWindow()
    : Window("批量获取宝贝链接 - 淘宝、天猫、阿里 的宝贝列表页", {830, 611}, Border::kResizable) {
  Grow(kWidens, {&编辑框1, &编辑框5, &进度条1});
  Grow(kMovesRight, {&透明标签1, &编辑框3, &透明标签2, &编辑框4, &透明标签3, &按钮1, &按钮4});
  Grow(kWidens | kHeightens, {&编辑框2, &超文本浏览框1});
  Grow(kWidens | kMovesDown, {&标签4, &标签5});
  Grow(kMovesRight | kMovesDown, {&按钮2, &按钮3});

  onCreated = [this] {
    for (EditBox* box : {&编辑框2, &编辑框5}) box->SetReadOnly(true);
    for (Unit* unit : std::vector<Unit*>{&进度条1, &超文本浏览框1}) unit->SetVisible(false);
  };
  编辑框1.onChange = [this] {
    if (std::exchange(rewritten_, {}) != 编辑框1.text()) SyncPageRangeFromListAddress();
  };
  按钮1.onClick = [this] { StartListCollect(); };
  按钮4.onClick = [this] { ToggleLoginBrowser(超文本浏览框1, 编辑框1.text()); };
  按钮2.onClick = [this] { AddLinksToMainList(*this, 编辑框2); };
  按钮3.onClick = [this] {
    for (EditBox* box : {&编辑框1, &编辑框2}) box->Empty();
    标签4.SetText({});
  };
}

void ListPageLinksWindow::SyncPageRangeFromListAddress() {
  if (const int shown = PageShownBy(编辑框1.text()); shown > 0) 编辑框3.SetNumber(shown);
  if (编辑框4.number() < 编辑框3.number()) 编辑框4.SetText(编辑框3.text());
}

// The range that the user has chosen since he typed the address stays as it is.
void ListPageLinksWindow::RewriteAddress(const Text& address) {
  if (address == 编辑框1.text()) return;
  rewritten_ = address;
  编辑框1.SetText(address);
}

void ListPageLinksWindow::StartListCollect() {
  超文本浏览框1.SetVisible(false);
  if (Trim(编辑框1.text()).empty()) return ShowMessage("列表地址不能不输入的！", {}, this);
  const Text typed = WithHttp(编辑框1.text());
  const std::optional<ListToCollect> list = ListPageAt(typed);
  RewriteAddress(list ? list->address : typed);
  if (!list) return ShowMessage("请输入正确的列表地址？！\r\n\r\n" + Text(kExamples), {}, this);

  if (list->collect == CollectDhgateListLinks) TakePageRange(编辑框3, 编辑框4, Reversed::kExchange);
  const int first = std::max(CountOf(编辑框3.text()), 1);
  const int last = std::max(CountOf(编辑框4.text()), first);
  collecting_.Start([this, list = *list, first, last] {
    const LinkOutcome outcome =
        GatherLinks({编辑框2, 标签4, 进度条1},
                    {.address = list.address, .firstPage = first, .lastPage = last}, list.collect);
    if (outcome.whole && list.collect == CollectJdListLinks)
      进度条1.SetVisible(true);  // stays full
  });
}

void OpenListPageLinks() { TheWindow<ListPageLinksWindow>().OpenModal(); }

}  // namespace vantorel
