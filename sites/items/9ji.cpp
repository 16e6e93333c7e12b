// 九机网
#include "item/item_download.h"
#include "toolkit/escapes.h"

namespace vantorel {
namespace {

constexpr TextView kDescriptions = "https://www.9ji.com/web/api/sc/products/detailIntroduction/v2";

Text Unescaped(const Text& text) { return Contains(text, "\\") ? UnescapeViaScript(text) : text; }

std::vector<Text> MainPictures(TextView page) {
  std::vector<Text> addresses;
  for (const Text& thumbnail : Pieces(page, "<div class=\"thumb-item\"")) {
    const std::vector<Text> found = Addresses(thumbnail, "://");
    if (!found.empty()) addresses.push_back(Replace(WithHttps(found[0]), "160x160", "0x0"));
  }
  return addresses;
}

// A colour's name stands in front of its picture or behind it.
std::vector<PictureToSave> ColorPictures(TextView page) {
  constexpr TextView kPicture = "imagePath\":\"", kName = "value\":\"";
  const Text colors = Piece(page, "颜色\",\"list\":[{", "]");
  const auto place = Contains(UpTo(colors, kPicture), kName) ? NameCut::kInFront : NameCut::kBehind;
  std::vector<PictureToSave> pictures = NamedPictures(colors, kPicture, {kName, "\"", place});
  for (auto& [address, name] : pictures) {
    address = Replace(Unescaped(address), "70x70", "0x0");
    name = Unescaped(name);
  }
  return pictures;
}

Text DescriptionOf(ItemDownload& item) {
  const Text id = Piece(item.link(), "product/", ".");
  if (NumberOf(id) <= 0) return {};
  const Text reply = item.ReadIfAny(
      Text(kDescriptions) + "?ppid=" + UrlEncodeGbk(id) + "&position=", "\"introduction\"",
      {.via = Via::kWebRequest});
  const Text html = Unescaped(GetTextBetween(reply, "\"introduction\":\"", "\","));
  return Replace(Rewritten(html, kQuoteRewrites), "\"//", "\"http://");
}

}  // namespace

void Scrape9jiItem(ItemDownload& item) {
  const Text page = item.ReadPage("九机", {.via = Via::kWebRequest});
  const Text title = GetTextBetween(page, "keywords\" content=\"", "，");
  item.Name(
      NamedByTitle(Remove(title.empty() ? GetTextBetween(page, "true\">【", "】") : title, "\t")));
  if (item.Begin(Kind::kMain)) item.SaveMain(MainPictures(page));
  if (item.Begin(Kind::kSku)) item.SaveSku(ColorPictures(page), kShrunkJpgSkus);
  if (item.Begin(Kind::kDetail)) {
    item.SaveDescription(DescriptionOf(item),
                         {.rewrites = {}, .address = WithHttps, .isPicture = HasPictureEnding});
  }
}

}  // namespace vantorel
