#include "sites/taobao/item_facts.h"

#include "sites/taobao/data_pages.h"
#include "sites/taobao/item_names.h"
#include "sites/taobao/item_page.h"
#include "sites/taobao/listing_table.h"
#include "sites/taobao/main_picture_list.h"
#include "sites/taobao/main_video.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

// Of any site, as links that no other site takes come here. Its pictures are of many other items.
bool IsSearchLink(TextView link) {
  return ContainsAny("." + GetUrlHost(link), {".search.", ".s.", ".list.", ".category."});
}

ItemFacts FactsAtMarkers(TextView page, TextView link) {
  ItemFacts facts{.title = ItemTitleOn(page),
                  .shop = ShopNameOn(page),
                  .number = ItemNumberOn(page),
                  .price = ListingPriceOn(page),
                  .sellerId = SellerIdOn(page),
                  .mainPictures = MainPictures(page, link),
                  .mainVideo = MainVideoAddress(PageForPictureLists(page)),
                  .skuValues = SkuValues(page, link),
                  .colours = NamedValues(page),
                  .skus = SkusOn(page),
                  .attributes = AttributesOn(page)};
  for (const Sku& sku : facts.skus) {
    for (const Text& id : sku.ids) {
      if (facts.valueNames.contains(id)) continue;
      facts.valueNames[id] = GetTextBetween(ListItemOf(page, id), "<span>", "</span>");
    }
  }
  // Pages that only lead on to another one have no title.
  facts.isPosterPage = !ListsMainPictures(page, link) && !IsItemLink(link) && !IsSearchLink(link) &&
                       !facts.title.empty();
  if (facts.isPosterPage) facts.mainPictures = PosterPictures(page);
  return facts;
}

}  // namespace

ItemFacts FactsOn(TextView page, TextView link) {
  bool isShell = false;
  for (const auto read : {TaobaoItemOn, OfferOn, AliExpressItemOn}) {
    std::optional<ItemFacts> facts = read(page);
    isShell = isShell || facts;
    if (!facts || facts->mainPictures.empty()) continue;
    if (facts->title.empty()) facts->title = ItemTitleOn(page);
    facts->isFromData = true;
    return *facts;
  }
  // Shops' own pages are built with the same scripts.
  if (isShell && IsItemLink(link)) return {.isFromData = true};
  return FactsAtMarkers(WithPlainSlashes(page), link);
}

}  // namespace vantorel
