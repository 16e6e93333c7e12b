#include "sites/items/sku_data.h"

namespace vantorel {

std::vector<PictureToSave> SkusInPicData(TextView page) {
  return Each(NamedPictures(page, "{\"pic\":\"", {"text\":\""}), [](const Text& listed) {
    const Text address = WithoutParts({listed}, {"_400x400", "_40x40"})[0];
    return address.starts_with("http") ? address : "http://" + address;
  });
}

}  // namespace vantorel
