// 意法网
#include "item/item_download.h"
#include "toolkit/names.h"

namespace vantorel {

void ScrapeYffscItem(ItemDownload& item) {
  const Text page = item.ReadPage("意法网");
  // Cleaning leaves two blanks of " (".
  const Text title = CleanTitleForFileName(Replace(Remove(TitleOf(page), "意法网"), "/", "／"));
  item.Name({.title = Replace(title, "  ", " "), .id = Piece(item.link(), "shop/item-", ".")});
  if (item.Begin(Kind::kMain)) {
    item.SaveMain(
        WithoutParts(Addresses(Piece(page, "items:", "});"), "levelB : '", "'"), {"_60"}));
  }
  constexpr TextView kDescription = "ncs-goods-info-content\">";
  if (item.Begin(Kind::kDetail) && Contains(page, kDescription)) {
    item.SaveDescription(Piece(page, kDescription, "</div></div>") + "</div>");
  }
}

}  // namespace vantorel
