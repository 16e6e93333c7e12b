// 京东拍卖
#include "item/item_download.h"
#include "item/signs.h"
#include "toolkit/escapes.h"

namespace vantorel {
namespace {

constexpr TextView kJdAuctionHost = "paimai.jd.com";

std::vector<Text> MainPictures(TextView page) {
  std::vector<Text> addresses = Addresses(Piece(page, "spec-items", "</ul>"), "src=\"//");
  for (Text& address : addresses) address = UpTo(Replace(address, "/n5/", "/n12/"), "?");
  return addresses;
}

// The description comes as JSON, mostly as one string; without one that is "" or null.
bool IsDescription(const Text& reply) {
  const Text text = Trim(reply);
  if (text == "null") return true;
  if (text.starts_with('{')) return Contains(text, "<img") && EndsWith(text, "}");
  if (!text.starts_with('"')) return IsFragmentWithPictures(text);
  return EndsWith(text, "\"") &&
         (Contains(text, "<img") || WhyNothingOn({text}) == Trouble::kNotRecognised);
}

Text Description(ItemDownload& item, TextView page) {
  Text sku = Remove(GetTextBetween(page, "skuId: ", "\n"), "\r");
  if (NumberOf(sku) < 1) sku = GetTextBetween(page, "skuId\" value=\"", "\"");
  const Text reply =
      item.ReadIfAny("https://" + Text(kJdAuctionHost) +
                         "/json/paimaiProduct/productDesciption?productId=" + UrlEncodeGbk(sku),
                     IsDescription);
  // The reply's own quotes go, those of the attributes are single ones.
  return Remove(Remove(reply, "\""), "\\");
}

}  // namespace

void ScrapeJdAuctionItem(ItemDownload& item) {
  const Text page = item.ReadPage("拍卖", {.via = Via::kWebRequest});
  item.Name({.title = Remove(UpTo(TitleOf(page), "－"), "京东珍品拍卖"),
             .id = Piece(page, "paimaiId\" value=\"", "\"")});
  if (item.Begin(Kind::kMain)) item.SaveMain(MainPictures(page));
  if (item.Begin(Kind::kDetail)) item.SavePicturesOf(Description(item, page));
}

}  // namespace vantorel
