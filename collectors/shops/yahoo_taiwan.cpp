// Yahoo奇摩超級商城: a store's search list, always by sales. The mall has announced its end for
// December 2023.
#include <algorithm>

#include "collectors/link_cuts.h"
#include "collectors/shops/shops.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr int kItemsPerPage = 48;
constexpr TextView kHasClosed = "该商城已于 2023 年 12 月关闭。";

}  // namespace

void WalkYahooTwStore(LinkRun& run) {
  Page store;
  Text id = Piece(AfterLast(UpTo(run.address(), "?"), "/"), ":");
  if (id.empty()) {
    store = ReadOnce(run.address());
    id = GetTextBetween(store.text, "yecstore://store/", "\"");
  }
  id = UpTo(id, ";");
  if (id.empty()) return run.Fail(WhyNoListOn(store), kHasClosed);

  const Text list =
      "https://tw.mall.yahoo.com/search?m=list&sid=" + id + "&s=-sc_salerank&view=both";
  const auto read = [&](int number) {
    return ReadOnce(number == 1 ? list : list + "&b=" + NumberText((number - 1) * kItemsPerPage));
  };
  const Page first = read(1);
  const int items = CountOf(Remove(GetTextBetween(first.text, "共 <strong>", "</"), ","));
  const int due = (items + kItemsPerPage - 1) / kItemsPerPage;
  const int total = items > 0 ? std::max(items / kItemsPerPage + 1, 2) : 0;
  run.CountAnew();
  run.Walk({.read = read,
            .links = [](const Text& page) { return Pieces(page, "<tr><td><a href=\"", "\""); },
            .sign = "共 <strong>",
            .total = [&](const Text&) { return total; },
            .first = first,
            .spare = total - due,
            .items = items,
            .failure = kHasClosed});
}

}  // namespace vantorel
