// 淘知
#include "item/item_download.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

constexpr TextView kGallery = "gallery_list_bd clearfix";

// The gallery lists each picture in several sizes; the uploaded one lies below "/src/".
std::vector<Text> MainPictures(TextView page) {
  const Text gallery = Piece(page, kGallery, "</ul>");
  std::vector<Text> addresses = Addresses(Rewritten(gallery, kSchemeRewrites), "http://");
  std::erase_if(addresses,
                [](const Text& address) { return !GetUrlPath(address).starts_with("/src/"); });
  return addresses;
}

constexpr Rewrite kDescriptionRewrites[] = {{"srcImageUrl", "src"}, {"\"//", "\"http://"}};

}  // namespace

void ScrapeTaozhiItem(ItemDownload& item) {
  const Text page =
      item.UsePage(ReadUntilAny({"goodsSn", kGallery}, [&] { return ReadOnce(item.link()); }));
  const Text serialNumber = Piece(page, "id=\"goodsSn\" value=\"", "\"");
  item.Name({.id = serialNumber.empty() ? StemOfAddress(item.link()) : serialNumber,
             .folder = "淘知_{id}_Vantorel",
             .shortcut = "淘知ID：{id}",
             .markText = ""});
  if (item.Begin(Kind::kMain)) item.SaveMain(MainPictures(page));
  if (item.Begin(Kind::kDetail)) {
    item.SaveDescription(Piece(page, "<!--商品详情-->", "<!--商品详情 end-->"),
                         {.rewrites = kDescriptionRewrites, .isPicture = HasPictureEnding});
  }
}

}  // namespace vantorel
