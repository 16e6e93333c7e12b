// The sites whose shops can be collected whole, one file each in this folder.
#pragma once

#include "collectors/link_run.h"

namespace vantorel {

struct Shop {
  Text address;  // in the form that its walker wants
  void (*walk)(LinkRun& run);
};
// Of an address that begins with "http://". Nothing for another site, and for an item's page.
std::optional<Shop> ShopAt(const Text& address);

void WalkAliExpressStore(LinkRun& run);
void CollectAliExpressGroup(LinkRun& run);
void Collect1688ShopOfferLinks(LinkRun& run);
void WalkEellyStore(LinkRun& run);
void WalkJdShop(LinkRun& run);
void WalkTmallHkShop(LinkRun& run);
void WalkVipStore(LinkRun& run);
void WalkYahooTwStore(LinkRun& run);

// These two get a page of the shop, by a login if need be, and go on with the reader that fits it.
void CollectTaobaoShop(LinkRun& run);
void CollectTmallShop(LinkRun& run);

// False when neither the page nor an interface knows the seller.
bool CollectShopItemsBySellerId(LinkRun& run, const Page& shopPage);
void CollectShopItemsByAsyncSearch(LinkRun& run, const Page& shopPage);
void CollectShopItemsBySearchPage(LinkRun& run, const Page& shopPage);
void WalkTaobaoShop(LinkRun& run, const Page& shopPage);  // by the list widget of a Tmall shop

}  // namespace vantorel
