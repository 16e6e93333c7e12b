// 速卖通, the new mode. The old mode reads the same pages with the stages of sites/taobao/.
#include "item/item_download.h"
#include "sites/taobao/data_pages.h"
#include "sites/taobao/description_sources.h"
#include "sites/taobao/item_intake.h"
#include "sites/taobao/picture_address.h"
#include "toolkit/json.h"

namespace vantorel {
namespace {

void AddPictures(const Json& values, std::vector<PictureToSave>& pictures) {
  for (const Json& value : values.items()) {
    const Text address = OriginalPicture(value["skuPropertyImagePath"].text());
    if (!address.empty()) pictures.push_back({address, value["skuPropertyValueTips"].text()});
  }
}

// The colours, where a Portuguese page names them, else the values of all properties.
std::vector<PictureToSave> SkuPictures(TextView page, const ItemFacts& facts) {
  std::vector<PictureToSave> pictures;
  AddPictures(Json::Behind(page, "Cor\",\"skuPropertyValues\""), pictures);
  if (!pictures.empty()) return pictures;
  for (const Json& values : Json::AllBehind(page, "\"skuPropertyValues\"")) {
    AddPictures(values, pictures);
  }
  if (!pictures.empty()) return pictures;
  for (const SkuValue& value : facts.skuValues) pictures.push_back({value.address, value.name});
  return pictures;
}

}  // namespace

void ScrapeAliExpressItem(ItemDownload& item) {
  const Text page = item.UsePage(ReadAlibabaPage(item.link(), WantedPage::kAliExpressItem));
  const std::optional<ItemFacts> facts = AliExpressItemOn(page);
  if (!facts) return item.progress().Note(Trouble::kNotRecognised);
  item.Name({.title = facts->title,
             .articleNumber = MadeUpArticleNumber(item.line()),
             .productCode = "无编码",
             .slash = "-",
             .plainName = "{title}",
             .fallbackName = "{title}",
             .inMarkerFolder = true});
  if (item.Begin(Kind::kMain)) {
    item.SaveVideo(facts->mainVideo, item.title() + ".mp4", "正在下载主图视频");
    item.SaveMain(facts->mainPictures);
  }
  if (item.Begin(Kind::kSku)) item.SaveSku(SkuPictures(page, *facts));
  if (item.Begin(Kind::kDetail)) {
    const Text& address = facts->descriptionAddress;
    const Text html = address.empty() ? facts->descriptionHtml : item.Read(address);
    item.SaveDescription(
        RemoveElements(TextOfScript(html), "<script>window.adminAccountId=", "</script>"),
        {.rewrites = kPlainRewrites, .isPicture = HasPictureEnding, .everyImg = address.empty()});
  }
}

}  // namespace vantorel
