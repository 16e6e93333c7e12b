#include "collectors/drawn_pages.h"

#include <unordered_set>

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

// The last item of every sort list is the lowest price first, for which a bar is clicked twice.
std::vector<Text> WordsOfOrder(const LinkRun& run, const SortCodes& words) {
  constexpr int kCheapestFirst = 6;
  const Text word = words.empty() ? Text() : Text(run.Sort(words));
  if (word.empty()) return {};
  return std::vector<Text>(run.wish().sort == kCheapestFirst ? 2 : 1, word);
}

}  // namespace

std::optional<Page> WalkDrawnList(LinkRun& run, const DrawnListing& listing) {
  ListRequest request = listing.request;
  if (!request.verdict) request.verdict = WhyNoEntriesCome;
  request.order = WordsOfOrder(run, listing.order);
  DrawnList list(std::move(request));
  DrawnPage shown;
  struct {
    int got = 0, due = 0;
  } last;  // entries on the last page that had new ones, and those that the site has promised there
  std::unordered_set<Text> seen;
  bool isBegun = false;
  // Also behind a page that was lost: there is no way past it.
  const auto isOver = [&] { return isBegun && !shown.hasNext; };
  const auto read = [&](int number) {
    if (isOver()) return Page{.trouble = Trouble::kGone};
    shown = list.Read(number).value_or(DrawnPage{.page = {.trouble = Trouble::kTimeOver}});
    // Behind the last page some sites show an earlier one.
    const size_t known = seen.size();
    seen.insert(shown.links.begin(), shown.links.end());
    if (seen.size() > known) {
      run.CameShort(last.got, last.due);
      last = {shown.cards, shown.due};
    }
    if (shown.cut != Trouble::kNone) run.Fail(shown.cut);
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
  if (shown.isEnd) last = {shown.cards, shown.due};
  if (shown.isEnd || shown.promisesNext) run.CameShort(last.got, last.due);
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
  WalkDrawnList(run, {.request = {.address = address,
                                  .layouts = {{.card = "[class*=" + Text(kCard) + "]",
                                               .link = link,
                                               .usual = kPageOfSearch}}},
                      .range = pages});
}

}  // namespace vantorel
