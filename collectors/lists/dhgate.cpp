// 敦煌网: the pages of a list. Today's hold their products as data. Older ones show them as photos,
// and name the next page in a page bar.
#include <algorithm>

#include "collectors/link_cuts.h"
#include "collectors/lists/list_address.h"
#include "collectors/lists/lists.h"
#include "toolkit/json.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

Json ProductsInData(const Text& page) {
  return Json::Parse(After(After(page, "\"__NEXT_DATA__\""), ">"))
      .At("props.pageProps.data.totalProducts");
}

Links LinksInData(const Text& page) {
  Links links;
  for (const Json& product : ProductsInData(page).items()) {
    Text link = product["productDetailUrl"].text();
    if (link.empty()) link = product["productDurl"].text();
    links.push_back(LinkOnPage(UpTo(UpTo(link, "?"), "#"), "http://www.dhgate.com"));
  }
  return links;
}

Links ListedPhotos(const Text& page) {
  Links links = Pieces(page, "\"photo\">");
  for (Text& link : links) link = GetTextBetween(link, "href=\"", "\"");
  return links;
}

// Addresses count the pages from 0.
Text EndOfAddress(int number) { return "-" + NumberText(number - 1) + ".htm"; }

void WalkPhotos(LinkRun& run, const Page& typed) {
  // The bar has this page's number in bold, and behind it the link of the next one.
  const int shown = CountOf(CutBetweenFromEnd(typed.text, "</b><a ", ">"));
  if (shown == 0) {
    return run.Walk({.read = [&](int) { return typed; },
                     .links = ListedPhotos,
                     .sign = kNoFrame,
                     .range = {{1, 1}}});
  }

  const Text next = LinkOnPage(GetTextBetween(typed.text, "</b><a href=\"", "\""), run.address());
  const auto read = [&](int number) {
    if (number == shown) return typed;
    return ReadOnce(
        Replace(next, EndOfAddress(shown + 1), EndOfAddress(number), Letters::kAnyCase));
  };
  run.Walk({.read = read, .links = ListedPhotos, .sign = kNoFrame});
}

}  // namespace

void CollectDhgateListLinks(LinkRun& run) {
  run.CountAnew("已获取：", " 个网址");
  const Reading asBrowser{.headers = Text(kBrowserAgent)};
  const Page typed = ReadOnce(run.address(), asBrowser);
  if (!ListedPhotos(typed.text).empty()) return WalkPhotos(run, typed);

  const int shown = std::max(PageShownBy(run.address()), 1);
  const Text list = WithoutFields(run.address(), {"pageNum", "page"});
  const auto read = [&](int number) {
    if (number == shown) return typed;
    // Some lists count their pages from 0 and some from 1, each in a field of its own.
    return ReadOnce(
        WithField(list, "pageNum=" + NumberText(number - 1) + "&page=" + NumberText(number)),
        asBrowser);
  };
  run.Walk({.read = read, .links = LinksInData, .sign = [](const Text& page) {
              return ProductsInData(page).IsList();
            }});
}

}  // namespace vantorel
