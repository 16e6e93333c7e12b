// 天猫: the pages of a shop's list widget, as one of the shop's pages names it.
#include "collectors/lists/list_address.h"
#include "collectors/lists/list_cuts.h"
#include "collectors/lists/lists.h"
#include "collectors/shop_address.h"
#include "collectors/shop_pages.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// The list stands between the upper page bar and the lower one; the rest is recommended only.
Links ListedItems(const Text& page, TextView itemStem) {
  constexpr TextView kUpperBar = "ui-page-s-next";
  const Text front = UpTo(page, "确定</button>");
  return LinksAfterStem(Contains(front, kUpperBar) ? Piece(front, kUpperBar) : front, itemStem);
}

}  // namespace

void CollectListPageLinks(LinkRun& run) {
  const auto shopPage = WalkTaobaoCards(run, run.address());
  if (!shopPage) return;
  const Text page = Replace(WithFieldsUnescaped(shopPage->text), "&amp;", "&", Letters::kAnyCase);
  const Text query = GetTextBetween(Replace(page, ">", "\""), kShopListPath, "\"");
  if (query.empty()) return RefuseShopPage(run, *shopPage);

  const auto read = [&](int number) {
    const auto pageOf = [&](const Text& list) {
      return ReadTaobaoPage(
          WithField(WithoutFields(list, {"pageNo"}), "pageNo=" + NumberText(number)),
          {.checks = 2, .clearsCookies = true});
    };
    const Page drawn = pageOf(ShopHome(run.address()) + kShopListPath + query);
    return Contains(drawn.text, kRenderError) ? pageOf(run.address()) : drawn;
  };
  run.Walk({.read = read,
            .links = [&](const Text& text) { return ListedItems(text, ItemStemAt(run.address())); },
            .sign = IsShopList,
            .total = [](const Text& text) { return PagesNamedBy(text, kTmallPageBar); },
            .asksUser = true});
}

}  // namespace vantorel
