// 有货
#include "item/item_download.h"
#include "item/page_parts.h"

namespace vantorel {
namespace {

Text FullSize(const Text& address) { return WithHttp(WithoutQuery(address)); }

}  // namespace

void ScrapeYohobuyItem(ItemDownload& item) {
  const Text page = item.ReadPage("BUY 有货", {.tries = 3});
  const Text number = TextBehind(page, "'product_no'");
  // The page names other things too, but without that blank.
  const Text title = FirstNotEmpty({TextBehind(page, "'name': "), TextBehind(page, "'name'")});
  item.Name({.title = Remove(title, "  "),
             .id = TextBehind(page, "'spu_id'"),
             .articleNumber = number,
             .productCode = number,
             .layout = Layout::kFlat});
  if (item.Begin(Kind::kMain)) {
    const Text thumbnails = item.InsideList(page, "thumb-wrap\">", "</div>");
    item.SaveMain(Each(AttributesIn(thumbnails, "data-origin"), FullSize));
  }
  if (item.Begin(Kind::kSku)) {
    const Text colours = Remove(Piece(MarkupOf(page), "colors", "</ul>"), "\\");
    item.SaveSku(Each(PicturesWith(colours, "<img", {"data-color"}), FullSize),
                 {.extension = ".jpg"});
  }
  if (item.Begin(Kind::kDetail)) {
    const Text html =
        Replace(item.Between(page, "text/x-handlebars-template\">", "</script>"), "\\n", "\r\n");
    item.SaveDescription(RemoveElements(Remove(html, "\\"), " _src=\"", "\""));
  }
}

}  // namespace vantorel
