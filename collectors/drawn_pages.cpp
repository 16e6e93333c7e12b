#include "collectors/drawn_pages.h"

#include "browser/late_parts.h"
#include "collectors/link_cuts.h"
#include "toolkit/html.h"

namespace vantorel {

Page DrawnPage(const Text& url, const Text& entry) {
  const auto drawn = AskBrowserForParts(url, {{.selectors = {entry}}});
  if (!drawn || drawn->loginNeeded) return {.trouble = Trouble::kLoginNeeded};
  return {.text = drawn->page,
          .trouble = drawn->page.empty() ? Trouble::kNoConnection : Trouble::kNone};
}

void WalkDrawnList(LinkRun& run, const DrawnList& list) {
  const auto links = [&, first = Links()](const Text& page) mutable {
    const Links found = list.links(page);
    // Either that was all, or the site takes no page number from an address.
    if (!found.empty() && found == first) run.Remark("后面的页与第一页相同。");
    if (first.empty()) first = found;
    return found;
  };
  run.Walk({.read = [&](int number) { return DrawnPage(list.address(number), list.entry); },
            .links = links,
            .sign = kNoFrame,
            .asksUser = true,
            .range = list.range,
            .mayBeClosed = true});
}

void WalkDrawnJdSearch(LinkRun& run, const Text& search, std::pair<int, int> pages) {
  constexpr TextView kCard = "plugin_goodsCardWrapper";
  const auto links = [](const Text& page) {
    std::vector<Text> ids;
    for (const Text& card : ElementsWith(page, kCard)) ids.push_back(AttributeOf(card, "data-sku"));
    return LinksOfIds("http://item.jd.com/", ids, ".html");
  };
  WalkDrawnList(run,
                {// The site counts half pages.
                 .address = [&](int n) { return search + "&page=" + NumberText(2 * n - 1); },
                 .entry = "[class*=" + Text(kCard) + "]",
                 .links = links,
                 .range = pages});
}

}  // namespace vantorel
