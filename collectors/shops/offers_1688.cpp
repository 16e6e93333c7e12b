// 1688: a shop's list of offers, or that of a factory.
#include "collectors/offers_1688.h"

#include "collectors/shops/shops.h"
#include "toolkit/search.h"

namespace vantorel {

void Collect1688ShopOfferLinks(LinkRun& run) {
  const bool isFactory = Contains(run.address(), k1688Factory);
  WalkShopOffers(run, run.address() + (isFactory ? "" : "/page/offerlist.htm"));
}

}  // namespace vantorel
