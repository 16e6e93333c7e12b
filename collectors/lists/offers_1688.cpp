// 1688: the pages of a shop's list, or of a search.
#include "collectors/offers_1688.h"

#include "collectors/lists/list_address.h"
#include "collectors/lists/lists.h"
#include "collectors/shop_address.h"

namespace vantorel {

void Collect1688ListPageLinks(LinkRun& run) {
  const Text list = WithoutFields(run.address(), {"pageNum", "pageNo", "beginPage"});
  IsOnDomain(list, {"s.1688.com"}) ? WalkFoundOffers(run, list) : WalkShopOffers(run, list);
}

}  // namespace vantorel
