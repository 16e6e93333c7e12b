// 一起做网店
#include "item/item_download.h"
#include "item/page_parts.h"
#include "toolkit/names.h"

namespace vantorel {
namespace {

// Each is named by its first property: "黑色" of "1:2:颜色分类:黑色;3:4:尺码:S".
std::vector<PictureToSave> SkuPictures(TextView page) {
  std::vector<PictureToSave> pictures;
  for (const Json& list : Json::AllBehind(page, "\"sku\"")) {
    for (const Json& sku : list.ObjectsWith("img_url")) {
      const Text properties = sku["properties_name"].text();
      pictures.push_back(
          {WholeAddress(sku["img_url"].text()), AfterLast(":" + UpTo(properties, ";"), ":")});
    }
    if (!pictures.empty()) break;
  }
  return pictures;
}

}  // namespace

void Scrape17zwdItem(ItemDownload& item) {
  item.verdict().MayBeClosedToPrograms();
  const Text page = item.ReadPage("一起做", {.via = Via::kWebRequest});
  const Text number = GetTextBetween(page, "货号", "，");
  item.Name({.title = Remove(Piece(page, "\"p-title\">", "</"), "一起做网店"),
             .id = FirstNotEmpty({Piece(item.bareLink(), "/gid/", "/"), item.Field("GID")}),
             .articleNumber = number,
             .productCode = CleanTitleForFileName(number),
             .slash = "-",
             .pictureSuffix = ""});
  if (item.Begin(Kind::kMain)) {
    const Text strip = item.Inside(page, "item-small-img-containre");
    item.SaveMain(WithoutParts(PictureAddresses(strip), {"_50x50.jpg"}));
  }
  if (item.Begin(Kind::kSku)) {
    item.SaveSku(SkuPictures(page), kShrunkJpgSkus);
  }
  if (item.Begin(Kind::kDetail)) {
    item.SaveDescription(item.Inside(page, "\"details-right-allTB-image-container\">"),
                         {.rewrites = kPlainRewrites, .isPicture = HasPictureEnding});
  }
}

}  // namespace vantorel
