// 百度商城
#include "item/item_download.h"

namespace vantorel {
namespace {

constexpr Letters kAny = Letters::kAnyCase;

Text FullSize(const Text& address) {
  return Replace(WholeAddress(UpTo(address, "@")), "https://", "http://", kAny);
}

Text DescriptionOf(TextView page) {
  constexpr Rewrite kPlain[] = {
      {"'", "\""}, {"_src=", "src=", kAny}, {" src  ", " ", kAny}, {"  ", " "}};
  const Text html = Piece(page, "<div class=\"detail_content\">", "</div>");
  // A picture stands in "src" and in "data-original" too.
  return RemoveElements(Rewritten(Rewritten(html, kPlain), kSchemeRewrites), " data-original=\"",
                        "\"");
}

// Baidu's picture hosts begin with "gss", and their addresses have no ending.
bool IsPicture(const Text& address) {
  return HasPictureEnding(address) || Contains(address, "gss");
}

}  // namespace

void ScrapeBaiduMallItem(ItemDownload& item) {
  const Text page = item.ReadPage("百度MALL");
  item.Name(NamedByTitle(Remove(TitleOf(page), "-百度MALL", kAny)));
  if (item.Begin(Kind::kMain)) {
    const Text gallery = Piece(page, "gallery-thumbs\">", "<div class=\"gallery-top");
    item.SaveMain(Each(Addresses(gallery, "src=\""), FullSize));
  }
  if (item.Begin(Kind::kSku)) {
    const Text colors = Remove(Piece(page, "<span>颜色</span></dt>", "</dd>"), "\\");
    item.SaveSku(Each(NamedPictures(colors, "src=\"", {"alt=\""}), FullSize), kShrunkJpgSkus);
  }
  if (item.Begin(Kind::kDetail))
    item.SaveDescription(DescriptionOf(page), {.rewrites = {}, .isPicture = IsPicture});
}

}  // namespace vantorel
