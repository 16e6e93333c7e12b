// yahoo奇摩
#include "item/item_download.h"
#include "item/page_parts.h"

namespace vantorel {
namespace {

Text DescriptionOf(TextView page) {
  constexpr std::pair<TextView, TextView> kLayouts[] = {
      {"<center><br>", "</center>"},
      {"<!-- [WD] inc/ps_item_des.html//-->", "<!-- "},
      {"<div class=\"pic\">", "</div>"}};
  for (const auto& [start, end] : kLayouts) {
    if (Contains(page, start)) return Piece(page, start, end);
  }
  return {};
}

}  // namespace

void ScrapeYahooMallItem(ItemDownload& item) {
  const Text page = item.ReadPage("Yahoo", {.tries = 3});
  item.Name({.title = UpTo(Remove(TitleOf(page), "Yahoo奇摩超級商城"), " | "),
             .id = Piece(item.link(), "-p", "&"),
             .articleNumber = StripHtmlTags(GetTextBetween(page, "店家貨號：", "</")),
             .productCode = StripHtmlTags(GetTextBetween(page, "商品編號：", "</")),
             .layout = Layout::kFlat});
  if (item.Begin(Kind::kMain)) {
    const std::vector<Text> listed = Addresses(Piece(page, "itemlist", "</ul>"), "data-lsrc=\"");
    item.SaveMain(Each(listed, [](const Text& address) { return SecureAddress(address); }),
                  {.flatName = StemOfAddress});
  }
  if (item.Begin(Kind::kDetail)) {
    const Text html = WithoutScriptWrapper(Rewritten(DescriptionOf(page), kMarkupRewrites));
    item.SaveDescription(Replace(html, "\"//", "\"https://"), {.rewrites = {}});
  }
}

}  // namespace vantorel
