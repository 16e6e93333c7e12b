// 速卖通: a store's items or those of one group, as its scripts draw them, or as older stores have
// them in pages of their own.
#include "collectors/categories/categories.h"
#include "collectors/drawn_pages.h"
#include "collectors/lists/list_address.h"
#include "collectors/shop_pages.h"
#include "collectors/shops/shops.h"
#include "item/page_parts.h"
#include "toolkit/elements.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {

void WalkAliExpressCards(LinkRun& run, const Text& store, const Text& group) {
  const SortCodes sorts = {"bestmatch_sort", "orders_desc", "orders_desc", "new_desc",
                           "orders_desc",    "price_desc",  "price_asc"};
  const auto link = [](const Text& card) {
    const Text address =
        LinkOnPage(UpToQuery(AttributeOf(card, "href")), "https://www.aliexpress.com");
    const bool isItem =
        Contains(GetUrlHost(address), "aliexpress.") && Contains(card, "<img", Letters::kAnyCase);
    return isItem ? address : Text();
  };
  const auto pagesOn = [](const Text& page) {
    return int(IntegerOf(AttributeOf(ElementWith(page, " totalpage"), "totalpage")));
  };
  // Many stores have got another number: the page says where they are now.
  constexpr TextView kMoved = "ae:reload_path";
  Text list = "https://www.aliexpress.com/store/" + store +
              "/pages/all-items.html?shop_sortType=" + run.Sort(sorts);
  if (!group.empty()) list += "&productGroupId=" + group;
  // A browser doesn't tell the status, and would wait for the list.
  if (const Page sent = ReadOnce(list); sent.trouble == Trouble::kGone) return run.Fail(sent);
  for (int moves = 0; moves < 2 && !list.empty(); ++moves) {
    const auto moved = WalkDrawnList(
        run, {.request = {.address = [list](int) { return list; },
                          .layouts = {{.card = "a[href*='/item/']",
                                       .link = link,
                                       .next = "[totalpage] *",
                                       // The bar may leave out the next number: "1 … 4 … 9 >".
                                       .nextSays = {"#", ">", "Next"}},
                                      {.card = "meta[property='" + Text(kMoved) + "']"}},
                          .drawnWithin = std::chrono::seconds(70)},
              .total = pagesOn,
              .isOlder = [=](const Page& page) { return Contains(page.text, kMoved); }});
    list = moved ? LinkOnPage(AttributeIn(moved->text, kMoved, "content"), list) : Text();
  }
}

void WalkAliExpressStore(LinkRun& run) {
  const auto address = [&](int number) {
    return run.address() + "/search/" + NumberText(number) +
           ".html?origin=n&SortType=" + run.Sort(kAliExpressSorts);
  };
  const Page first = ReadOnce(address(1));
  if (!IsAliExpressList(first.text)) return WalkAliExpressCards(run, AfterLast(run.address(), "/"));
  run.Walk({.read = [&](int number) { return ReadAliExpressPage(address(number)); },
            .links = AliExpressLinks,
            .sign = IsAliExpressList,
            .total = AliExpressPageTotal,
            .first = first,
            .asksUser = true});
}

void CollectAliExpressGroup(LinkRun& run) { WalkAliExpressGroup(run, run.address()); }

}  // namespace vantorel
