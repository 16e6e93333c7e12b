// 1688: a shop's list of offers.
#include <algorithm>

#include "collectors/drawn_pages.h"
#include "collectors/shop_pages.h"
#include "collectors/shops/shops.h"

namespace vantorel {

void Collect1688ShopOfferLinks(LinkRun& run) {
  const Text list = run.address() + "/page/offerlist.htm";
  // The site lets plain reads in once a browser has been there.
  const Page shown = DrawnPage(list, kDrawnOffer);
  const Text sorted = list + "?sortType=" + run.Sort(k1688Sorts);
  const auto read = [&](int number) {
    return Read1688Page(sorted + "&pageNum=" + NumberText(number));
  };
  const Page first = read(1);
  if (IsDrawnBy1688(first)) return WalkDrawnOffers(run, sorted);
  // A list without a page bar has one page. Where the browser got no list, the total is left open.
  const int least = IsOfferList(shown.text) || !OfferLinks(shown.text).empty() ? 1 : 0;
  const auto total = [&](const Text& page) {
    return std::max({OfferPageTotal(shown.text), OfferPageTotal(page), least});
  };
  run.Walk({.read = read,
            .links = OfferLinks,
            .sign = IsOfferList,
            .total = total,
            .first = first,
            .asksUser = true});
}

}  // namespace vantorel
