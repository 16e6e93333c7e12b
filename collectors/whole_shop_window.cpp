#include "collectors/whole_shop_window.h"

#include "browser/site_login.h"
#include "collectors/shop_address.h"
#include "collectors/shops/shops.h"
#include "platform/cookies.h"
#include "platform/dialogs.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"
#include "tools/hand_over.h"

namespace vantorel {

WholeShopLinksWindow::WholeShopLinksWindow()
    : Window("批量获取宝贝链接", {630, 551}, Border::kResizable) {
  Grow(kWidens, {&编辑框1, &进度条1});
  Grow(kMovesRight, {&按钮1, &按钮4, &标签7, &组合框1, &标签211, &滑块条1, &标签8, &标签6});
  Grow(kWidens | kHeightens, {&编辑框2, &超文本浏览框1});
  Grow(kWidens | kMovesDown, {&标签4, &标签5});
  Grow(kMovesRight | kMovesDown, {&按钮2, &按钮3});

  onCreated = [this] {
    编辑框2.SetReadOnly(true);
    进度条1.SetVisible(false);
    超文本浏览框1.SetVisible(false);
  };
  按钮1.onClick = [this] { StartWholeShopCollection(); };
  按钮4.onClick = [this] { ToggleLoginBrowser(超文本浏览框1, 编辑框1.text()); };
  按钮2.onClick = [this] { AddLinksToMainList(*this, 编辑框2); };
  按钮3.onClick = [this] {
    for (EditBox* box : {&编辑框1, &编辑框2}) box->Empty();
    for (Label* label : {&标签4, &标签6}) label->SetText({});
  };
}

void WholeShopLinksWindow::StartWholeShopCollection() {
  超文本浏览框1.SetVisible(false);
  if (Trim(编辑框1.text()).empty()) return ShowMessage("店铺地址不能不输入的！", {}, this);
  const Text typed = WithHttp(编辑框1.text());
  const std::optional<Shop> shop = ShopAt(typed);
  编辑框1.SetText(shop ? shop->address : typed);
  if (!shop) return ShowMessage("请输入正确的店铺首页地址？！\r\n\r\n" + Text(kExamples), {}, this);

  collecting_.Start([this, shop = *shop] {
    ClearVisitCookies();
    Text address = shop.address;
    const Page led = LeadsToShop(address) ? FollowToShop(address) : Page();
    编辑框1.SetText(address);
    const Shop own = ShopAt(address).value_or(shop);
    // The page of another shop would bring that shop's items.
    const bool showsShop = GetUrlHost(超文本浏览框1.url()) == GetUrlHost(address);
    GatherLinks({编辑框2, 标签4, 进度条1, &标签6},
                {.address = address,
                 .sort = 组合框1.chosen(),
                 .pause = [this] { return std::chrono::milliseconds(滑块条1.position()); },
                 .shownPage = showsShop ? 超文本浏览框1.PageSource() : Text()},
                [&](LinkRun& run) { led.failed() ? run.Fail(led) : own.walk(run); });
  });
}

void OpenWholeShopLinks() { TheWindow<WholeShopLinksWindow>().OpenModal(); }

}  // namespace vantorel
