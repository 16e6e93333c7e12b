// 青创网
#include "item/item_download.h"
#include "item/page_parts.h"
#include "toolkit/names.h"

namespace vantorel {
namespace {

constexpr TextView kDescription = "pro_img\">";

Text FullSize(const Text& thumbnail) {
  return WithoutQuery(Replace(thumbnail, "_80x80", "_800x800"));
}

}  // namespace

void Scrape17qccItem(ItemDownload& item) {
  const Text page = item.ReadPage("17qcc", {.via = Via::kWebRequest, .plainAtLast = true});
  const Text number = RemoveLineBreaks(GetTextBetween(page, "产品货号：", "</"));
  item.Name({.title = Remove(UpTo(DecodeHexEntities(TitleOf(page)), " - "), "青创网"),
             .id = Piece(item.bareLink(), "/item/", "."),
             .articleNumber = number,
             .productCode = CleanTitleForFileName(number)});
  if (item.Begin(Kind::kMain)) {
    const Text gallery = item.InsideList(page, "thumb_box\">");
    item.SaveMain(Without(Each(PictureAddresses(gallery), FullSize), "blank.png"));
  }
  if (item.Begin(Kind::kSku)) {
    const Text colours = Remove(item.InsideList(page, "class=\"pro_color"), "\\");
    // Their names stand beside them.
    item.SaveSku(Each(PicturesWith(colours, "<img", {}), FullSize));
  }
  if (item.Begin(Kind::kDetail)) {
    const Text html =
        Remove(item.Inside(FromLast(page, kDescription), kDescription, "</div>"), "\\");
    item.SavePicturesOf(WithoutPlaceholder(html, "/images/loading_s.gif"));
  }
}

}  // namespace vantorel
