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

// Only the addresses in "_src" are the description's pictures, so they take the place of "src".
Text Description(TextView page) {
  constexpr Rewrite kSources[] = {{"\\"}, {" src=", " shown="}, {"_src=", " src="}};
  return Rewritten(Rewritten(Piece(page, "detailHtml\":\"", "\","), kSources), kSchemeRewrites);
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
  if (item.Begin(Kind::kDetail)) item.SavePicturesOf(Description(page), "http:");
}

}  // namespace vantorel
