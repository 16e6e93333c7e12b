// 有赞
#include "item/item_download.h"

namespace vantorel {

void ScrapeYouzanItem(ItemDownload& item) {
  const Text page = item.ReadPage("有赞", {.tries = 3});
  item.Name({.title = Remove(Piece(page, "goods-title\">", "</"), "  "),
             .id = After(item.link(), "?alias="),
             .layout = Layout::kFlat});
  if (item.Begin(Kind::kMain)) {
    const Text carousel = GetTextBetween(page, "swiper-pagination-list", "</div>");
    item.SaveMain(WholeAddresses(Addresses(Remove(carousel, "!100x100.jpg"), "src=\"")));
  }
  if (item.Begin(Kind::kDetail)) {
    const Text html = Piece(page, "rich-text\">", "        </div>");
    item.SaveDescription(WithoutScriptWrapper(Remove(Remove(html, "data-origin-"), "!730x0.jpg")));
  }
}

}  // namespace vantorel
