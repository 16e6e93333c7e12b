// The values of an item's sale property that has pictures, mostly its colours. Older pages list
// them in eight layouts. Pure functions of the page as it came.
#pragma once

#include <map>
#include <vector>

#include "toolkit/json.h"

namespace vantorel {

struct SkuValue {
  Text id;    // "1627207:28320", property and value; empty where the page doesn't tell it
  Text name;  // cleaned for file names; may be empty
  Text nameOnPage;
  Text address;             // of the full-size picture
  std::vector<Text> sizes;  // that it comes in
};
SkuValue PicturedValue(Text nameOnPage, Text address, Text id = {});

// In page order, without those that have no picture.
std::vector<SkuValue> SkuValues(TextView page, TextView link);
// Gives each value what follows it in each combination that the page tells of it, as a size.
void AddSizesBeside(TextView page, std::vector<SkuValue>& values);

// The two layouts that newer pages have kept. `fullSize` gives nothing for what is no picture.
using ToFullSize = Text (*)(TextView address);
std::vector<SkuValue> OfferValues(const Json& properties, ToFullSize fullSize);  // of 1688
// The first list of an AliExpress page that has pictures.
std::vector<SkuValue> PropertyValues(TextView page, ToFullSize fullSize);

// What the seller calls the values. Taobao's pages have it.
struct NamedValue {
  Text id, name;
  Text picture;  // full size; may be empty
};
std::vector<NamedValue> NamedValues(TextView page);
// What the list shows of each value, by its id.
std::map<Text, Text> ListItemsOn(TextView page);

}  // namespace vantorel
