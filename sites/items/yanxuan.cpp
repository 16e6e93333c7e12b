// 网易严选
#include "item/item_download.h"

namespace vantorel {
namespace {

std::vector<Text> MainPictures(TextView page) {
  if (!Contains(page, "primaryPicUrl")) return {};
  std::vector<Text> addresses;
  for (TextView key : {"primaryPicUrl", "picUrl1", "picUrl2", "picUrl3", "picUrl4"}) {
    const Text value = Remove(GetTextBetween(page, key + Text("\":\""), "\""), "\\");
    for (const Text& address : Addresses(value, "//", "?")) addresses.push_back(address);
  }
  return Without(std::move(addresses), "blank.png");
}

std::vector<Text> DescriptionPictures(TextView page) {
  const Text html = Replace(Remove(Piece(page, "detailHtml\":\"", "\","), "\\"), "'", "\"");
  return Pieces(Rewritten(html, kSchemeRewrites), "_src=\"", "\"");
}

}  // namespace

void ScrapeYanxuanItem(ItemDownload& item) {
  const Text page = item.ReadPage("严选");
  item.Name(
      {.title = Remove(UpTo(TitleOf(page), " - "), "-网易严选"), .id = Piece(item.link(), "id=")});
  if (item.Begin(Kind::kMain)) item.SaveMain(MainPictures(page));
  if (item.Begin(Kind::kSku)) {
    const Text skus = UpTo(Remove(Piece(page, "skuList", "};"), "\\"), "\": [{");
    item.SaveSku(NamedPictures(skus, "//", {"value\":\""}));
  }
  if (item.Begin(Kind::kDetail)) item.SavePicturePages(DescriptionPictures(page));
}

}  // namespace vantorel
