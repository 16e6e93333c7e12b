// 安踏商城
#include "item/item_download.h"

namespace vantorel {
namespace {

constexpr TextView kMobileItemPages = "m.anta.cn/anta-";

// The usual rewrites come first, or "data-original=" would end as "data-src=" and show nothing.
Text Description(TextView page) {
  const Text html = Replace(GetTextBetween(page, "detail-box\">", "</div>"), "\\n", "\r\n");
  return Replace(Rewritten(html, kUsualRewrites), "original=", "src=");
}

}  // namespace

void ScrapeAntaItem(ItemDownload& item) {
  const Text page = item.ReadPage("安踏", {.tries = 3});
  const Text number = GetTextBetween(page, "id='sn'>", "</");
  item.Name({.title = Remove(Piece(page, "class=\"fl\">", "</"), "  "),
             .id = GetTextBetween(page, kMobileItemPages, "-"),
             .articleNumber = number,
             .productCode = number,
             .layout = Layout::kFlat});
  if (item.Begin(Kind::kMain)) {
    const Text menu = Remove(GetTextBetween(page, "imageMenu\">", "</div>"), "\\");
    item.SaveMain(Each(Addresses(menu, "bimg=\""), WithoutQuery));
  }
  if (item.Begin(Kind::kSku)) {
    const Text colours = Remove(Piece(page, "proColor", "</ul>"), "\\");
    item.SaveSku(
        Each(NamedPictures(colours, "src=\"", {"title=\"", "\"", NameCut::kInFront}), WithoutQuery),
        {.extension = ".jpg"});
  }
  if (item.Begin(Kind::kDetail)) item.SaveDescription(Description(page), {.rewrites = {}});
}

}  // namespace vantorel
