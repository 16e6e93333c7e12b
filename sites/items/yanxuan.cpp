// 网易严选
#include "item/item_download.h"
#include "item/page_parts.h"

namespace vantorel {
namespace {

Text ValueOf(TextView page, const Text& key) { return FirstBehind(page, key + "\"").text(); }

std::vector<Text> MainPictures(TextView page) {
  std::vector<Text> addresses;
  for (const Text key : {"primaryPicUrl", "picUrl1", "picUrl2", "picUrl3", "picUrl4"}) {
    addresses.push_back(WithHttp(UpTo(ValueOf(page, key), "?")));
  }
  return Without(std::move(addresses), "blank.png");
}

// An entry also has the banners of its offers, with pictures and links.
std::vector<PictureToSave> SkuPictures(const Json& skus) {
  std::vector<PictureToSave> pictures;
  for (const Json& sku : skus.items()) {
    std::vector<Json> values = sku.ObjectsWith("skuSpecValue");
    for (Json& value : values) value = value["skuSpecValue"];
    for (const Json& value : values.empty() ? sku.ObjectsWith("picUrl") : values)
      pictures.push_back({WithHttp(value["picUrl"].text()), value["value"].text()});
  }
  return pictures;
}

}  // namespace

void ScrapeYanxuanItem(ItemDownload& item) {
  const Text page = item.ReadPage("严选");
  item.Name({.title = Remove(UpTo(TitleOf(page), " - "), "-网易严选"), .id = item.Field("id")});
  if (item.Begin(Kind::kMain)) item.SaveMain(MainPictures(page));
  if (item.Begin(Kind::kSku)) item.SaveSku(SkuPictures(Json::Behind(page, "skuList\"")));
  if (item.Begin(Kind::kDetail)) {
    constexpr TextView kDescription = "detailHtml";
    if (Contains(page, kDescription)) item.verdict().FindPlace(Kind::kDetail);
    item.SavePicturesOf(WithPlainPictures(ValueOf(page, kDescription), [](const Text& img) {
      return WithHttp(SourceOf(img, {"_src"}));
    }));
  }
}

}  // namespace vantorel
