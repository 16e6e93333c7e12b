#include "sites/taobao/item_properties.h"

#include <algorithm>

#include "toolkit/html.h"
#include "toolkit/search.h"

namespace vantorel {

Text Sku::Beside(TextView id) const {
  const auto other = std::ranges::find_if(ids, [&](const Text& own) { return own != id; });
  return other == ids.end() ? Text() : *other;
}

Json ObjectUnder(TextView page, TextView key) {
  const Json value = Json::Behind(page, Text(key) + "\"");
  return value.IsObject() ? value : Json::Behind(page, key);
}

// skuMap : {";20509:28314;1627207:28338;":{"price":"69.00","stock":"2"}, ...}}
std::vector<Sku> SkusOn(TextView page) {
  std::vector<Sku> skus;
  for (const auto& [ids, sku] : ObjectUnder(page, "skuMap").members()) {
    if (!ids.starts_with(';')) continue;
    skus.push_back({.ids = Split(ids.substr(1), ";"),
                    .price = sku["price"].text(),
                    .stock = sku["stock"].text()});
  }
  return skus;
}

std::map<Text, std::vector<const Sku*>> SkusByValue(const std::vector<Sku>& skus) {
  std::map<Text, std::vector<const Sku*>> byValue;
  for (const Sku& sku : skus) {
    for (const Text& id : sku.ids) {
      std::vector<const Sku*>& holders = byValue[id];
      if (holders.empty() || holders.back() != &sku) holders.push_back(&sku);
    }
  }
  return byValue;
}

std::vector<Text> AttributesOn(TextView page) {
  std::optional<Text> list = InsideOf(page, "J_AttrUL");
  if (!list) list = InsideOf(page, "attributes-list");
  std::vector<Text> attributes;
  for (const Text& entry : ElementsWith(list.value_or(""), "<li")) {
    attributes.push_back(TrimLineBreaks(Remove(entry, "&nbsp;")));
  }
  return attributes;
}

}  // namespace vantorel
