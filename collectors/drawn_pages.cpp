#include "collectors/drawn_pages.h"

#include "collectors/link_cuts.h"
#include "toolkit/elements.h"
#include "toolkit/search.h"

namespace vantorel {

namespace {

std::optional<Trouble> WhyNoEntriesCome(const Page& page) {
  constexpr size_t kFewWords = 300;
  if (page.text.size() < kFewWords && StartsWith(page.text, "404")) return Trouble::kGone;
  const Trouble why = WhyNoEntriesOn(page, kNoFrame);
  if (why == Trouble::kNotRecognised || why == Trouble::kLoginNeeded) return std::nullopt;
  return why;
}

}  // namespace

std::optional<Page> WalkDrawnList(LinkRun& run, const DrawnListing& listing) {
  ListRequest request = listing.request;
  if (!request.verdict) request.verdict = WhyNoEntriesCome;
  DrawnList list(std::move(request));
  DrawnPage shown;
  bool isBegun = false;
  // Also behind a page that was lost: there is no way past it.
  const auto isOver = [&] { return isBegun && !shown.hasNext; };
  const auto read = [&](int number) {
    if (isOver()) return Page{.trouble = Trouble::kGone};
    shown = list.Read(number).value_or(DrawnPage{.page = {.trouble = Trouble::kTimeOver}});
    isBegun |= !shown.links.empty();
    if (!shown.hasOrder) run.Remark("网页上没有所选的排序方式。");
    return shown.page;
  };
  std::optional<Page> first;
  if (listing.isOlder) {
    first = read(listing.range ? listing.range->first : run.wish().firstPage);
    if (shown.links.empty() && listing.isOlder(*first)) return Page{first->text, {}, first->url};
  }
  const Pace& pause = listing.pause ? listing.pause : run.wish().pause;
  run.Walk({.read = read,
            .links = [&](const Text&) { return shown.links; },
            .sign = listing.frame,
            .total = listing.total,
            .first = first,
            .asksUser = true,
            .pause = [&] { return isOver() || !pause ? std::chrono::milliseconds(0) : pause(); },
            .range = listing.range,
            .more = [&](const Text&) { return shown.promisesNext; }});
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
