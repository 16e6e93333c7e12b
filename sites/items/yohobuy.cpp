// 有货
#include "item/item_download.h"

namespace vantorel {

void ScrapeYohobuyItem(ItemDownload& item) {
  const Text page = item.ReadPage("BUY 有货", {.tries = 3});
  const Text number = GetTextBetween(page, "'product_no':'", "'");
  item.Name({.title = Remove(Piece(page, "'name': '", "',"), "  "),
             .id = GetTextBetween(page, "'spu_id': '", "',"),
             .articleNumber = number,
             .productCode = number,
             .layout = Layout::kFlat});
  if (item.Begin(Kind::kMain)) {
    const Text thumbnails = Remove(GetTextBetween(page, "thumb-wrap\">", "</div>"), "\\");
    item.SaveMain(Each(Addresses(thumbnails, "data-origin=\"//"), WithoutQuery));
  }
  if (item.Begin(Kind::kSku)) {
    const Text colours = Remove(Piece(page, "colors", "</ul>"), "\\");
    item.SaveSku(Each(NamedPictures(colours, "//", {"data-color=\"", "\"", NameCut::kInFront}),
                      WithoutQuery),
                 {.extension = ".jpg"});
  }
  if (item.Begin(Kind::kDetail)) {
    const Text html =
        Replace(GetTextBetween(page, "text/x-handlebars-template\">", "</script>"), "\\n", "\r\n");
    item.SaveDescription(RemoveElements(Remove(html, "\\"), " _src=\"", "\""));
  }
}

}  // namespace vantorel
