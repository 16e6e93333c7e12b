// What a data pack says of an item, in the words of its page. Pure functions of an older
// page that has been through WithoutBlanksAtColons.
#pragma once

#include <optional>

#include "toolkit/text.h"

namespace vantorel {

struct PackCategory {
  Text number = "0";
  Text ofShop = "0";
};
PackCategory CategoryOn(TextView page);

// Where the goods are sent from. Some pages tell it, others lead to a document that does.
Text PlaceOn(TextView page);
Text PlaceDocument(TextView page, TextView itemId);  // its address, or nothing
bool IsPlaceDocument(const Text& document);          // its sign
Text PlaceIn(TextView document);
// 浙江 and 杭州 of "浙江杭州" and "浙江省 杭州市"; one that has no parts is both.
struct ShippingPlace {
  Text province, city;
};
ShippingPlace PartsOf(TextView place);

// Nothing where no price is told in a known way.
std::optional<double> PriceOn(TextView page);

Text SubtitleOn(TextView page);  // 卖点

}  // namespace vantorel
