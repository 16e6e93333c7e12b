#include "collectors/drawn_pages.h"

#include "collectors/link_cuts.h"
#include "toolkit/elements.h"

namespace vantorel {

std::optional<Page> WalkDrawnList(LinkRun& run, const DrawnListing& listing) {
  DrawnList list(listing.request);
  DrawnPage shown;
  bool isOver = false;  // nothing behind the last page can be had
  const auto read = [&](int number) {
    if (isOver) return Page{.trouble = Trouble::kGone};
    const bool isBegun = !shown.links.empty();
    shown = list.Read(number).value_or(DrawnPage{.page = {.trouble = Trouble::kTimeOver}});
    isOver = isBegun && !shown.hasNext;
    if (!shown.hasOrder) run.Remark("网页上没有所选的排序方式。");
    return shown.page;
  };
  std::optional<Page> first;
  if (listing.isOlder) {
    first = read(listing.range ? listing.range->first : run.wish().firstPage);
    if (shown.links.empty() && listing.isOlder(*first)) return Page{first->text, {}, first->url};
  }
  run.Walk({.read = read,
            .links = [&](const Text&) { return shown.links; },
            .sign = listing.frame,
            .total = listing.total,
            .first = first,
            .asksUser = true,
            .range = listing.range});
  return std::nullopt;
}

void WalkDrawnJdSearch(LinkRun& run, const Text& search, std::pair<int, int> pages) {
  constexpr TextView kCard = "plugin_goodsCardWrapper";
  const auto link = [](const Text& card) {
    const Links links = LinksOfIds("http://item.jd.com/", {AttributeOf(card, "data-sku")}, ".html");
    return links.empty() ? Text() : links[0];
  };
  // The site counts half pages.
  const auto address = [search](int n) { return search + "&page=" + NumberText(2 * n - 1); };
  WalkDrawnList(run,
                {.request = {.address = address,
                             .layouts = {{.card = "[class*=" + Text(kCard) + "]", .link = link}}},
                 .range = pages});
}

}  // namespace vantorel
