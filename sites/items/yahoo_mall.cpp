// yahoo奇摩
#include "item/item_download.h"
#include "item/page_parts.h"

namespace vantorel {
namespace {

Text DescriptionOf(ItemDownload& item, TextView page) {
  constexpr TextView kCentred = "<center><br>", kTemplate = "<!-- [WD] inc/ps_item_des.html//-->";
  // Notices have these tags too, but on several lines.
  if (!Contains(page, kCentred, Letters::kAnyCase)) {
    if (Contains(page, kTemplate)) return item.Between(page, kTemplate, "<!-- ");
    if (Text html = item.Inside(page, "<div class=\"pic\">"); !html.empty()) return html;
  }
  return item.Behind(page, kCentred, "<center>");
}

}  // namespace

void ScrapeYahooMallItem(ItemDownload& item) {
  const Text page = item.ReadPage("Yahoo", {.tries = 3});
  item.Name({.title = UpTo(Remove(TitleOf(page), "Yahoo奇摩超級商城"), " | "),
             .id = Piece(item.bareLink(), "-p", "&"),
             .articleNumber = StripHtmlTags(GetTextBetween(page, "店家貨號：", "</")),
             .productCode = StripHtmlTags(GetTextBetween(page, "商品編號：", "</")),
             .layout = Layout::kFlat});
  if (item.Begin(Kind::kMain)) {
    const Text list = item.InsideList(page, "itemlist");
    item.SaveMain(Each(AttributesIn(list, "data-lsrc"),
                       [](const Text& address) { return SecureAddress(address); }),
                  {.flatName = StemOfAddress});
  }
  if (item.Begin(Kind::kDetail)) {
    const Text html = WithoutScriptWrapper(Rewritten(DescriptionOf(item, page), kMarkupRewrites));
    item.SaveDescription(html, {.rewrites = kMissingHttpsRewrites});
  }
}

}  // namespace vantorel
