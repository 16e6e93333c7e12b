// 外贸chinabrands
#include "item/item_download.h"

namespace vantorel {

void ScrapeChinabrandsComItem(ItemDownload& item) {
  const Text page = item.ReadPage("chinabrands");
  item.Name({.title = TitleOf(page), .id = Piece(item.link(), "/product", ".")});
  if (item.Begin(Kind::kMain)) {
    const Text strip =
        Replace(Piece(page, "js_thumbNav\">", "\"goods-"), "https", "http", Letters::kAnyCase);
    item.SaveMain(Without(WholeAddresses(Addresses(strip, "data-big-url=\"")), "blank.png"));
  }
  if (item.Begin(Kind::kSku)) {
    const Text colors = Remove(Piece(page, "js_colorList", "</ul>"), "\\");
    item.SaveSku(NamedPictures(colors, "//", {"title=\"", "\"", NameCut::kInFront}));
  }
  if (item.Begin(Kind::kDetail)) {
    const Text html = Piece(page, "descripe-item on\">", "</section>");
    const Text styleSheet = "<link " + GetTextBetween(html, "<link ", ">") + ">";
    item.SaveDescription(Remove(html, styleSheet, Letters::kAnyCase));
  }
}

}  // namespace vantorel
