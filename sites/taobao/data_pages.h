// Pages that keep their item as data in a script. Each reader takes the page as it was sent or as
// a browser holds it, and gives nothing for a page without its marker. An empty shell of such a
// page gives facts without pictures. Pure functions of text.
#pragma once

#include <optional>

#include "sites/taobao/item_facts.h"

namespace vantorel {

std::optional<ItemFacts> TaobaoItemOn(TextView page);      // and Tmall
std::optional<ItemFacts> OfferOn(TextView page);           // 1688, from about 2022
std::optional<ItemFacts> AliExpressItemOn(TextView page);  // from 2019
ItemFacts AliExpressFacts(TextView page);  // of a page that is known to be such an item's

// Of elements that a browser has filled.
Text ShownDescription(TextView element);  // its pictures in plain tags and in full size
std::vector<SkuValue> ShownAliExpressValues(TextView html);

}  // namespace vantorel
