// What an item's page says of it, whatever its layout. Pure functions of the page as it came.
//
// Older pages are cut at markers (item_names.h, main_picture_list.h, sku_values.h,
// item_properties.h). Newer ones keep the item as data in a script (data_pages.h); they hold the
// older markers too, around adverts and icons, so none of those is looked for on them.
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "sites/taobao/item_properties.h"
#include "sites/taobao/sku_values.h"

namespace vantorel {

// Pages whose scripts bring parts of the item only in a browser (late_facts.h).
enum class LateLayout { kNone, kTaobao, kAliExpress };

// Each is empty when the page tells none.
struct ItemFacts {
  Text title;  // without what the site adds
  Text shop;
  Text number;  // 货号, cleaned for file names
  Text price;   // as the page writes it: "12.50-15.80"
  Text sellerId;
  Text place;  // that it is sent from; newer pages only

  std::vector<Text> mainPictures;  // full size, each once
  bool hasNoMainPictures = false;  // the page says so
  Text mainVideo;
  std::vector<SkuValue> skuValues;  // those that have a picture

  std::vector<NamedValue> colours;  // the values that the SKU table lists, with or without picture
  std::map<Text, Text> valueNames;  // of all values, by their ids
  std::vector<Sku> skus;
  std::vector<Text> attributes;  // "材质:棉"

  // Newer pages only; description_sources.h has the ways of the older ones.
  bool isFromData = false;
  Text descriptionAddress;
  Text descriptionHtml;  // where the page itself holds it
  LateLayout lateLayout = LateLayout::kNone;

  // A shop's own page, which lists no main pictures: all that it shows stands in for them.
  bool isPosterPage = false;
};

ItemFacts FactsOn(TextView page, TextView link);
bool IsDataPage(TextView page);                      // a newer page, or an empty shell of one
std::optional<ItemFacts> ItemInData(TextView page);  // nothing for a shell or an older page

}  // namespace vantorel
