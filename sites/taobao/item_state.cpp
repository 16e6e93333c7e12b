#include "sites/taobao/item_state.h"

#include "sites/taobao/description_sources.h"

namespace vantorel {

Page ReadDocument(TextView address, bool post) {
  Page document = ReadOnce(
      address, {.via = Via::kWebRequestText, .form = post ? std::optional(Text()) : std::nullopt});
  // A notice may be in UTF-8 without saying so, and is known by its words.
  document.text = ConvertPage(BytesOfText(document.text), Encoding::kDetected);
  return document;
}

Text ReadShopParts(ItemDownload& item, TextView page) {
  const Text address = ShopPartsDescription(page);
  return address.empty() ? Text() : item.NeedIfAny(ReadDocument(address, true), IsShopParts);
}

}  // namespace vantorel
