// What an item can be bought in and what it is made of, as its page tells. Taobao's and Tmall's
// pages do. Pure functions of text.
#pragma once

#include <map>
#include <vector>

#include "toolkit/json.h"

namespace vantorel {

// What stands under that key in a script of the page, which may write it with quotes or without.
Json ObjectUnder(TextView page, TextView key);

// One combination of values, as red and XL.
struct Sku {
  std::vector<Text> ids;  // of the values: "1627207:28320", property and value
  Text price, stock;      // empty where the page doesn't tell them

  Text Beside(TextView id) const;  // the first of its other ids, or nothing
};
std::vector<Sku> SkusOn(TextView page);
// The SKUs that hold each value, by its id. They stay the caller's.
std::map<Text, std::vector<const Sku*>> SkusByValue(const std::vector<Sku>& skus);

// "材质:棉", in page order.
std::vector<Text> AttributesOn(TextView page);

}  // namespace vantorel
