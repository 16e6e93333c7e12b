#include "sites/taobao/item_properties.h"

#include <algorithm>

#include "toolkit/html.h"
#include "toolkit/search.h"

namespace vantorel {

Text Sku::Beside(TextView id) const {
  const auto other = std::ranges::find_if(ids, [&](const Text& own) { return own != id; });
  return other == ids.end() ? Text() : *other;
}

// skuMap : {";20509:28314;1627207:28338;":{"price":"69.00","stock":"2"}, ...}}
std::vector<Sku> SkusOn(TextView page) {
  Text map = GetTextBetween(page, "skuMap     : {", "}}");
  if (map.empty()) map = GetTextBetween(page, "\"skuMap\":{", "}}");
  std::vector<Sku> skus;
  for (const Text& sku : Pieces(map, "\";", "}")) {
    skus.push_back({.ids = Split(UpTo(sku, "\""), ";"),
                    .price = GetTextBetween(sku, "price\":\"", "\""),
                    .stock = Remove(UpTo(After(sku, "\"stock\":"), ","), "\"")});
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
  Text list = GetTextBetween(page, "attributes-list\">", "</ul>");
  if (list.empty()) list = GetTextBetween(page, "id=\"J_AttrUL\">", "</ul>");
  std::vector<Text> attributes;
  for (const Text& text : Pieces(list, "\">", "</")) {
    attributes.push_back(StripHtmlTags(Remove(text, "&nbsp;")));
  }
  return attributes;
}

}  // namespace vantorel
