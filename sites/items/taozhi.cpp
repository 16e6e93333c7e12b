// 淘知
#include "item/item_download.h"
#include "item/page_parts.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

constexpr TextView kGallery = "gallery_list_bd clearfix";

// The gallery lists each picture in several sizes; the uploaded one lies below "/src/".
std::vector<Text> MainPictures(TextView gallery) {
  std::vector<Text> addresses =
      Addresses(Rewritten(Replace(DecodeEntities(gallery), "'", "\""), kSchemeRewrites), "http://");
  std::erase_if(addresses,
                [](const Text& address) { return !GetUrlPath(address).starts_with("/src/"); });
  return addresses;
}

}  // namespace

void ScrapeTaozhiItem(ItemDownload& item) {
  const Text page =
      item.UsePage(ReadUntilAny({"goodsSn", kGallery}, [&] { return ReadOnce(item.link()); }));
  const Text serialNumber = AttributeIn(page, "goodsSn", "value");
  item.Name({.id = serialNumber.empty() ? StemOfAddress(item.bareLink()) : serialNumber,
             .folder = "淘知_{id}_Vantorel",
             .shortcut = "淘知ID：{id}"});
  if (item.Begin(Kind::kMain)) item.SaveMain(MainPictures(item.InsideList(page, kGallery)));
  if (item.Begin(Kind::kDetail)) {
    const Text html = item.Between(page, "<!--商品详情-->", "<!--商品详情 end-->");
    item.SaveDescription(Replace(html, "srcImageUrl", "src"),
                         {.rewrites = {}, .isPicture = HasPictureEnding});
  }
}

}  // namespace vantorel
