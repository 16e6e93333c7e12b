// 衣联网: the search pages on a shop's own host.
#include "collectors/link_cuts.h"
#include "collectors/shops/shops.h"
#include "item/page_parts.h"
#include "toolkit/elements.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {

void WalkEellyStore(LinkRun& run) {
  // Without an id the search is tried all the same: its host names the shop too.
  const Text id = GetTextBetween(ReadPlain(run.address()), "STORE_ID = \"", "\"");
  const Text search =
      "https://" + GetUrlHost(run.address()) + "/index.php?app=store&act=search&id=" + id;
  const int total = CountOf(GetTextBetween(ReadPlain(search), "span>1/", "<"));
  const auto links = [](const Text& page) {
    const Text list = InsideOf(page, "search_goods_list\">", "</ul").value_or(Text());
    return AttributesIn(InsideOf(list, "<ul").value_or(Text()), "g_href");
  };
  run.CountAnew("已获得：", " 个网址");
  run.Walk({.read = [&](int number) { return ReadOnce(search + "&page=" + NumberText(number)); },
            .links = links,
            .sign = "search_goods_list",
            .total = [&](const Text&) { return total; },
            .most = 100,
            .pause = [&] { return run.wish().pause() / 10; }});
}

}  // namespace vantorel
