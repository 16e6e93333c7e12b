#include "sites/taobao/item_state.h"

#include "sites/taobao/description_sources.h"

namespace vantorel {

Page ReadDocument(TextView address, Reading how) {
  how.via = Via::kWebRequestText;
  Page document = ReadOnce(address, how);
  // Reviews and notices may be in UTF-8 without saying so.
  document.text = ConvertPage(BytesOfText(document.text), Encoding::kDetected);
  return document;
}

Text ReadShopParts(ItemDownload& item, TextView page) {
  const Text address = ShopPartsDescription(page);
  return address.empty() ? Text()
                         : item.NeedIfAny(ReadDocument(address, {.form = Text()}), IsShopParts,
                                          KindOf(Kind::kDetail).name);
}

}  // namespace vantorel
