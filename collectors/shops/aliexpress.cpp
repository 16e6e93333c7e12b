// 速卖通: the pages of a store's search.
#include "collectors/shop_pages.h"
#include "collectors/shops/shops.h"

namespace vantorel {

void WalkAliExpressStore(LinkRun& run) {
  const auto read = [&](int number) {
    return ReadAliExpressPage(run.address() + "/search/" + NumberText(number) +
                              ".html?origin=n&SortType=" + run.Sort(kAliExpressSorts));
  };
  run.Walk({.read = read,
            .links = AliExpressLinks,
            .sign = IsAliExpressList,
            .total = AliExpressPageTotal,
            .asksUser = true});
}

}  // namespace vantorel
