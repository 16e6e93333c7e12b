// 京东拍卖
#include "item/item_download.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr TextView kJdAuctionHost = "paimai.jd.com";

std::vector<Text> MainPictures(TextView page) {
  std::vector<Text> addresses = Addresses(Piece(page, "spec-items", "</ul>"), "src=\"//");
  for (Text& address : addresses) address = UpTo(Replace(address, "/n5/", "/n12/"), "?");
  return addresses;
}

std::vector<Text> DescriptionPictures(ItemDownload& item, TextView page) {
  Text sku = GetTextBetween(page, "skuId: ", "\r\n");
  if (NumberOf(sku) < 1) sku = GetTextBetween(page, "skuId\" value=\"", "\"");
  Text html = item.Read("https://" + Text(kJdAuctionHost) +
                        "/json/paimaiProduct/productDesciption?productId=" + sku);
  // The reply's own quotes go, those of the attributes are single ones.
  html = Replace(Remove(Remove(html, "\""), "\\"), "'", "\"");
  return Pieces(Replace(html, "\"//", "\"https://"), " src=\"", "\"");
}

}  // namespace

void ScrapeJdAuctionItem(ItemDownload& item) {
  const Text page = item.ReadPage("拍卖", {.via = Via::kWebRequest});
  item.Name({.title = Remove(UpTo(TitleOf(page), "－"), "京东珍品拍卖"),
             .id = Piece(page, "paimaiId\" value=\"", "\"")});
  if (item.Begin(Kind::kMain)) item.SaveMain(MainPictures(page));
  if (item.Begin(Kind::kDetail)) item.SavePicturePages(DescriptionPictures(item, page));
}

}  // namespace vantorel
