// 必要商城
#include "item/item_download.h"
#include "item/page_parts.h"

namespace vantorel {
namespace {

// Of the first property whose options have pictures.
std::vector<PictureToSave> SkuPictures(TextView page) {
  std::vector<PictureToSave> pictures;
  for (const auto& [property, options] : FirstBehind(page, "sizeList\"").members()) {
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
  item.Name({.title = Remove(TextBehind(page, "\"longProductName\""), "  "),
             .id = TextBehind(page, "\"suId\""),
             .layout = Layout::kFlat});
  if (item.Begin(Kind::kMain)) {
    std::vector<Text> pictures;
    for (const Json& list : Json::AllBehind(page, "imgList\"")) {
      if (pictures.empty()) pictures = list.texts("largeImg");
    }
    item.SaveMain(WholeAddresses(std::move(pictures)));
  }
  if (item.Begin(Kind::kSku)) item.SaveSku(SkuPictures(page), {.extension = ".jpg"});
  if (item.Begin(Kind::kDetail)) {
    constexpr TextView kDescription = "productDetail\"";
    const Text html = FirstBehind(page, kDescription).text();
    // It may be empty or of words alone.
    if (Contains(page, kDescription) && !Contains(html, "<img"))
      item.verdict().FindPlace(Kind::kDetail);
    item.SaveDescription(Replace(Remove(html, "\r"), "\n", "\r\n"));
  }
}

}  // namespace vantorel
