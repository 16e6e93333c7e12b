// 京东拍卖
#include "batch/hosts.h"
#include "batch/item_download.h"
#include "platform/web_requests.h"
#include "sites/items/items.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

std::vector<Text> MainPictures(TextView page) {
  std::vector<Text> addresses = Addresses(Piece(page, "spec-items", "</ul>"), "src=\"//");
  for (Text& address : addresses) address = UpTo(Replace(address, "/n5/", "/n12/"), "?");
  return addresses;
}

std::vector<Text> DescriptionPictures(TextView page) {
  Text sku = GetTextBetween(page, "skuId: ", "\r\n");
  if (NumberOf(sku) < 1) sku = GetTextBetween(page, "skuId\" value=\"", "\"");
  Text html = ReadPlain("https://" + Text(kJdAuctionHost) +
                        "/json/paimaiProduct/productDesciption?productId=" + sku);
  // The reply's own quotes go, those of the attributes are single ones.
  html = Replace(Remove(Remove(html, "\""), "\\"), "'", "\"");
  return Pieces(Replace(html, "\"//", "\"https://"), " src=\"", "\"");
}

}  // namespace

void ScrapeJdAuctionItem(ItemDownload& item) {
  const Text page = item.ReadPage("拍卖", [&] {
    return ConvertPage(WebRequestBytes(item.link()), Encoding::kUtf8);
  });
  item.Name({.title = Remove(UpTo(TitleOf(page), "－"), "京东珍品拍卖"),
             .id = Piece(page, "paimaiId\" value=\"", "\"")});
  if (item.Begin(Kind::kMain)) item.SaveMain(MainPictures(page));
  if (item.Begin(Kind::kDetail)) item.SavePicturePages(DescriptionPictures(page));
}

}  // namespace vantorel
