// 唯品会: a brand's sale or store, from the site's list interface.
#include <algorithm>

#include "collectors/link_cuts.h"
#include "collectors/shops/shops.h"
#include "toolkit/dates.h"
#include "toolkit/json.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr int kItemsPerPage = 200;

Text ListAddress(const Text& brand, const Text& sort, int number) {
  return "https://list.vip.com/api-ajax.php?callback=getMerchandiseIds"
         "&getPart=getMerchandiseRankList&fromIndex=" +
         NumberText((number - 1) * kItemsPerPage) + "&mInfoNum=0&batchSize=0&r=" + brand +
         "&q=0%7C0%7C0%7C0%7C" + sort + "%7C" + NumberText(number) +
         "&sizeNames=&props=&preview=0&sell_time_from=&time_from=&token=&_=" +
         NumberText(GetUnixTimeNow(Precision::kMilliseconds));
}

}  // namespace

void WalkVipStore(LinkRun& run) {
  Page store;
  Text brand = NumberText(IntegerOf(After(run.address(), "//list.vip.com/")));
  if (brand == "0") {
    store = ReadOnce(run.address());
    brand = NumberText(CountOfKey(store.text, "active_product_brand"));
  }
  if (brand == "0") return run.Fail(OrNotOffered(WhyNoListOn(store)));

  const Text sort = run.Sort({"0", "1", "2", "1", "2", "4", "3"});
  const auto links = [&](const Text& page) {
    return LinksOfIds("https://detail.vip.com/detail-" + brand + "-",
                      Json::Behind(page, "\"products\"").texts(), ".html");
  };
  const auto total = [](const Text& page) { return std::max(CountOfKey(page, "pageCount"), 1); };
  const auto read = [&](int number) {
    const auto ask = [&] { return ReadOnce(ListAddress(brand, sort, number)); };
    // The first page gets a second try: without its total no other is read.
    return number == 1 ? ReadUntil("\"products\"", ask, 2) : ask();
  };
  run.Walk({.read = read,
            .links = links,
            .sign = EmptyListAt("products"),
            .total = total,
            .mayBeClosed = true});
}

}  // namespace vantorel
