// 必要商城
#include "item/item_download.h"
#include "toolkit/json.h"

namespace vantorel {
namespace {

// Of the first property whose options have pictures.
std::vector<PictureToSave> SkuPictures(TextView page) {
  std::vector<PictureToSave> pictures;
  for (const auto& [property, options] : Json::Behind(page, "sizeList\"").members()) {
    for (const Json& option : options.items()) {
      Text name = option["des"].text();
      for (const Text& address : option.texts()) {
        if (!Contains(address, "//")) continue;
        pictures.push_back({WithHttp(address), std::exchange(name, {})});
      }
    }
    if (!pictures.empty()) break;
  }
  return pictures;
}

}  // namespace

void ScrapeBiyaoItem(ItemDownload& item) {
  const Text page = item.ReadPage("必要商城", {.tries = 3});
  item.Name({.title = Remove(Json::Behind(page, "\"longProductName\"").text(), "  "),
             .id = Json::Behind(page, "\"suId\"").text(),
             .layout = Layout::kFlat});
  if (item.Begin(Kind::kMain)) {
    item.SaveMain(WholeAddresses(Json::Behind(page, "imgList\"").texts("largeImg")));
  }
  if (item.Begin(Kind::kSku)) item.SaveSku(SkuPictures(page), {.extension = ".jpg"});
  if (item.Begin(Kind::kDetail)) {
    const Text html = Json::Behind(page, "productDetail\"").text();
    if (html.empty() && Contains(page, "productDetail\"")) item.verdict().FindPlace(Kind::kDetail);
    item.SaveDescription(Replace(Remove(html, "\r"), "\n", "\r\n"));
  }
}

}  // namespace vantorel
