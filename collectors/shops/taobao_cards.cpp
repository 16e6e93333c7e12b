// 淘宝 and 天猫: the lists that a shop's page draws by script. Its address doesn't tell whether it
// has one of these or an older one.
#include "collectors/drawn_pages.h"
#include "collectors/lists/list_address.h"
#include "collectors/shop_address.h"
#include "collectors/shop_pages.h"
#include "toolkit/elements.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

Text ItemLink(TextView site, TextView id) {
  const TextView stem = IsOnDomain(site, {"tmall.hk"})    ? kTmallHkItemStem
                        : IsOnDomain(site, {"tmall.com"}) ? kTmallItemStem
                                                          : kTaobaoItemStem;
  return id.empty() ? Text() : "http://" + Text(stem) + id;
}

}  // namespace

std::optional<Page> WalkTaobaoCards(LinkRun& run, const Text& list) {
  const Page sent = ReadUntil("", list, {.encoding = Encoding::kDetected, .tries = 2});
  if (IsShopOutOfReach(sent)) return sent;
  const std::vector<Text> orders[] = {{},       {"销量"}, {"人气"},        {"新品"},
                                      {"收藏"}, {"价格"}, {"价格", "价格"}};
  const int sort = run.wish().sort;
  const std::vector<Text> order = orders[sort > 0 && sort < std::ssize(orders) ? sort : 0];
  const ListLayout shelf{
      .card = "[class*='cardContainer--']",
      .link = [](const Text& address) { return ItemLink(address, FieldOf(address, "id")); },
      .isClicked = true,
      .next = "[class*='loadStatus--']",
      .scrolls = true,
      .order = order};
  const ListLayout numbered{
      .card = "a[data-item-id]",
      .link =
          [list](const Text& card) { return ItemLink(list, AttributeOf(card, "data-item-id")); },
      .scrolls = true,
      .order = order};
  const ListLayout older{.card =
                             "[class*='J_TWidget'], [data-widgetid], .page-info, "
                             ".ui-page-s-len, [value*='/i/asynSearch.htm']",
                         .link = [](const Text&) { return Text(); }};
  return WalkDrawnList(run, {.request = {.address = [list](int) { return list; },
                                         .layouts = {shelf, numbered, older},
                                         .notices = {{"没有找到相应的店铺信息", Trouble::kGone},
                                                     {"抱歉！页面无法访问", Trouble::kNotOpen}}},
                             .isOlder = [](const Page& page) {
                               return IsShopList(page.text) ||
                                      ContainsAny(page.text, {kShopWidget, "J_TWidget", "?mid=w"});
                             }});
}

}  // namespace vantorel
