#include "sites/items/sku_data.h"

#include "item/page_parts.h"

namespace vantorel {

std::vector<PictureToSave> SkusInPicData(TextView page) {
  std::vector<PictureToSave> pictures;
  for (const Json& sku : ObjectsAround(page, "pic")) {
    // Other objects have a picture too: {"id":1,"pic":"…"}
    if (!sku["text"] && sku.members().front().first != "pic") continue;
    const Text address = WithoutParts({sku["pic"].text()}, {"_400x400", "_40x40"})[0];
    const bool isWhole = address.empty() || address.starts_with("http");
    pictures.push_back({isWhole ? address : "http://" + address, sku["text"].text()});
  }
  return pictures;
}

}  // namespace vantorel
