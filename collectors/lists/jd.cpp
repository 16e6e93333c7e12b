// 京东: the pages of a keyword search. The site sends each page in two halves and counts those, or
// leaves it to a browser to draw them.
#include "collectors/drawn_pages.h"
#include "collectors/lists/list_address.h"
#include "collectors/lists/lists.h"
#include "toolkit/encoding.h"
#include "toolkit/escapes.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

constexpr int kItemsPerHalf = 30;

Links ListedItems(const Text& page) {
  constexpr TextView kItemHost = "//item.jd.com/";
  Links links;
  for (const Text& path : Pieces(page, kItemHost, "\"")) {
    if (!Contains(path, ".html")) continue;
    links.push_back(kItemHost + Remove(Remove(path, "#comments-list"), "#comment"));
  }
  return links;
}

}  // namespace

Text WithJdKeywordEncoded(const Text& address) {
  const Text keyword = FieldOf(address, "keyword");
  if (keyword.empty() || Contains(keyword, "%")) return address;
  return Replace(address, keyword, UrlEncodeGbk(GbkToUtf8(keyword)));
}

void CollectJdListLinks(LinkRun& run) {
  Text search = WithoutFields(run.address(), {"page", "s", "pos"});
  if (FieldOf(search, "click") == "1") search = WithoutFields(search, {"click"});
  const auto read = [&](int half) {
    const int position = kItemsPerHalf * half;
    const Text fields = "s=" + NumberText(position + 1) +
                        "&scrolling=y&pos=" + NumberText(position) + "&page=" + NumberText(half);
    return ReadUntil("", WithField(search, fields), {.tries = 3});
  };
  const Sign sign{"J_goodsList", "gl-warp"};
  const int first = run.wish().firstPage, last = run.wish().lastPage;
  const Page firstHalf = read(2 * first - 1);
  if (ListedItems(firstHalf.text).empty() && !sign.IsOn(firstHalf.text)) {
    if (!MayHelpToLogIn(WhyNoListOn(firstHalf))) return run.Fail(firstHalf);
    return WalkDrawnJdSearch(run, search, {first, last});
  }
  run.Walk({.read = read,
            .links = ListedItems,
            .sign = sign,
            .first = firstHalf,
            .range = {{2 * first - 1, 2 * last}},
            .readsPerPage = 2});
}

}  // namespace vantorel
