// 敦煌网: the pages of a list, whose addresses are learnt from the page bar of the one typed.
#include "collectors/link_cuts.h"
#include "collectors/lists/list_address.h"
#include "collectors/lists/lists.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

Links ListedProducts(const Text& page) {
  Links links = Pieces(page, "\"photo\">");
  for (Text& link : links) link = GetTextBetween(link, "href=\"", "\"");
  return links;
}

// Addresses count the pages from 0.
Text EndOfAddress(int number) { return "-" + NumberText(number - 1) + ".htm"; }

}  // namespace

void CollectDhgateListLinks(LinkRun& run) {
  run.CountAnew("已获取：", " 个网址");
  const Page typed = ReadOnce(run.address());
  // The bar has this page's number in bold, and behind it the link of the next one.
  const int shown = CountOf(CutBetweenFromEnd(typed.text, "</b><a ", ">"));
  if (shown == 0) {
    return run.Walk({.read = [&](int) { return typed; },
                     .links = ListedProducts,
                     .sign = kNoFrame,
                     .range = {{1, 1}}});
  }

  const Text next = LinkOnPage(GetTextBetween(typed.text, "</b><a href=\"", "\""), run.address());
  const auto read = [&](int number) {
    if (number == shown) return typed;
    return ReadOnce(
        Replace(next, EndOfAddress(shown + 1), EndOfAddress(number), Letters::kAnyCase));
  };
  run.Walk({.read = read, .links = ListedProducts, .sign = kNoFrame});
}

}  // namespace vantorel
