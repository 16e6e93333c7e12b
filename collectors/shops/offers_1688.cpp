// 1688: a shop's list of offers.
#include "collectors/shop_pages.h"
#include "collectors/shops/shops.h"

namespace vantorel {

void Collect1688ShopOfferLinks(LinkRun& run) {
  WalkDrawnOffers(run, run.address() + "/page/offerlist.htm");
}

}  // namespace vantorel
