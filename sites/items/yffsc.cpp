// 意法网
#include "item/item_download.h"
#include "item/page_parts.h"
#include "toolkit/names.h"

namespace vantorel {

void ScrapeYffscItem(ItemDownload& item) {
  const Text page = item.ReadPage("意法网");
  // Cleaning leaves two blanks of " (".
  const Text title = CleanTitleForFileName(Replace(Remove(TitleOf(page), "意法网"), "/", "／"));
  item.Name({.title = Replace(title, "  ", " "), .id = Piece(item.bareLink(), "shop/item-", ".")});
  if (item.Begin(Kind::kMain)) {
    // {levelA : '…', levelB : '…'} for each picture. Other scripts have "items" too.
    constexpr TextView kPicture = "levelB";
    const Text gallery = kPicture + UpTo(After(page, kPicture), "});");
    item.SaveMain(WithoutParts(TextsBehind(gallery, kPicture), {"_60"}));
  }
  if (item.Begin(Kind::kDetail))
    item.SaveDescription(item.Inside(page, "ncs-goods-info-content\">"));
}

}  // namespace vantorel
