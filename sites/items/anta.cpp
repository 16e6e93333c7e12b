// 安踏商城
#include "item/item_download.h"
#include "item/page_parts.h"

namespace vantorel {
namespace {

constexpr TextView kMobileItemPages = "m.anta.cn/anta-";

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
    const Text menu = Remove(item.InsideList(page, "imageMenu\">", "</div>"), "\\");
    item.SaveMain(Each(AttributesIn(menu, "bimg"), WithoutQuery));
  }
  if (item.Begin(Kind::kSku)) {
    const Text colours = Remove(item.InsideList(page, "proColor"), "\\");
    item.SaveSku(Each(PicturesWith(colours, "<img", {"title"}), WithoutQuery),
                 {.extension = ".jpg"});
  }
  if (item.Begin(Kind::kDetail)) {
    item.SaveDescription(Replace(item.Inside(page, "detail-box\">"), "\\n", "\r\n"));
  }
}

}  // namespace vantorel
