// 百度商城
#include <set>

#include "item/item_download.h"
#include "item/page_parts.h"

namespace vantorel {
namespace {

constexpr Letters kAny = Letters::kAnyCase;
constexpr TextView kSource = "src=\"";

Text FullSize(const Text& address) {
  return Replace(WholeAddress(UpTo(address, "@")), "https://", "http://", kAny);
}

Text Description(Text html) {
  html = Rewritten(WithDoubleQuotes(html), kPlainRewrites);
  // Most pictures stand in "data-original" once more.
  constexpr TextView kAgain = " data-original=\"";
  std::set<Text> sources;
  for (const Text& source : Distinct(Pieces(html, kSource, "\"")))
    sources.insert(LowerCase(source));
  html = Replace(html, kAgain, kAgain, kAny);
  Text once = UpTo(html, kAgain);
  for (const Text& piece : Pieces(html, kAgain)) {
    once += sources.contains(LowerCase(UpTo(piece, "\""))) ? After(piece, "\"") : kAgain + piece;
  }
  return once;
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
    const Text gallery = item.Inside(page, "gallery-thumbs\">", "<div class=\"gallery-top");
    item.SaveMain(Each(PictureAddresses(gallery), FullSize));
  }
  if (item.Begin(Kind::kSku)) {
    const Text colors = Remove(item.Between(page, "<span>颜色</span></dt>", "</dd>"), "\\");
    item.SaveSku(Each(PicturesWith(colors, "<img", {"alt"}), FullSize), kShrunkJpgSkus);
  }
  if (item.Begin(Kind::kDetail)) {
    item.SaveDescription(Description(item.Inside(page, "<div class=\"detail_content\">")),
                         {.rewrites = {}, .isPicture = IsPicture, .behind = kSource});
  }
}

}  // namespace vantorel
