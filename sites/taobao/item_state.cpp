#include "sites/taobao/item_state.h"

#include "sites/taobao/description_sources.h"

namespace vantorel {

Page ReadDocument(TextView address, bool post) {
  return ReadOnce(
      address, {.via = Via::kWebRequestText, .form = post ? std::optional(Text()) : std::nullopt});
}

Text ReadShopParts(ItemDownload& item, TextView page) {
  const Text address = ShopPartsDescription(page);
  return address.empty() ? Text() : item.NeedIfAny(ReadDocument(address, true), IsShopParts);
}

}  // namespace vantorel
