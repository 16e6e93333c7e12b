// 淘宝 and 极有家: a page of Taobao's own search, and the search pages of a shop.
#include "collectors/lists/list_address.h"
#include "collectors/lists/list_cuts.h"
#include "collectors/lists/lists.h"
#include "collectors/shop_address.h"
#include "collectors/shop_pages.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr TextView kNextPage = "下一页</a>";

// The typed address where its page has a page bar, else the address of the list widget that the
// page names. Empty when it has neither.
Text ShopListAddress(const Text& address, const Text& shopPage) {
  constexpr TextView kWidget = "J_ShopAsynSearchURL";
  Text page = WithFieldsUnescaped(shopPage);
  if (Contains(page, kWidget)) page = Piece(page, kWidget, "<script");
  if (Contains(page, kNextPage)) return address;
  if (!Contains(page, "?mid=w")) return {};

  const Text query = Trim(UpTo(UpTo(After(page, "?mid=w"), ">"), "\""));
  const Text list = ShopHome(address) + "/i/asynSearch.htm?mid=w" + Replace(query, "&amp;", "&");
  const std::vector<Text> categories = NumbersAfter(page, "catId=");
  return categories.empty() ? list : list + "&catId=" + categories.front();
}

}  // namespace

void CollectTaobaoListLinks(LinkRun& run) {
  run.Walk({.read = [&](int) { return ReadOnce(run.address(), {.encoding = Encoding::kDetected}); },
            .links =
                [](const Text& page) {
                  return LinksOfIds("http://" + Text(kTaobaoItemStem), NumbersOfKey(page, "nid"));
                },
            .sign = EmptyListAt("auctions"),
            .range = {{1, 1}},
            .mayBeClosed = true});
}

void CollectTaobaoShopListLinks(LinkRun& run) {
  const auto shopPage = WalkTaobaoCards(run, run.address());
  if (!shopPage) return;
  const Text name = Contains(run.address(), "pageNum=") ? "pageNum" : "pageNo";
  const Text list = WithoutFields(ShopListAddress(run.address(), shopPage->text), {name});
  if (list.empty()) return RefuseShopPage(run, *shopPage);

  const auto read = [&](int number) {
    const Text field = name + "=" + NumberText(number);
    const Text url = Replace(list, "&path=", "&" + field + "&path=", Letters::kAnyCase);
    return ReadTaobaoPage(url == list ? WithField(list, field) : url,
                          {.checks = 1, .clearsCookies = true});
  };
  const auto links = [](const Text& page) {
    // What stands above the page bar is the shop's decoration.
    return LinksAfterStem(Contains(page, kNextPage) ? After(page, kNextPage) : page,
                          kTaobaoItemStem);
  };
  run.Walk({.read = read,
            .links = links,
            .sign = IsShopList,
            .total = [](const Text& page) { return PagesNamedBy(page, "page-info"); },
            .asksUser = true});
}

}  // namespace vantorel
