// 米兰站
#include "item/item_download.h"

namespace vantorel {

void ScrapeMilanzhanItem(ItemDownload& item) {
  const Text page = item.ReadPage("米兰");
  constexpr TextView kName = "productName='";
  item.Name({.title = Contains(page, kName) ? GetTextBetween(page, kName, "'")
                                            : UpTo(TitleOf(page), " - 米兰站"),
             .id = Remove(GetTextBetween(page, "jsp?id=", "\""), "&")});
  if (item.Begin(Kind::kMain)) {
    const Text gallery = Piece(page, "imgDivs'>", "</ul>");
    item.SaveMain(Each(Addresses(gallery, "href='//", "'"),
                       [](const Text& address) { return UpTo(address, "!"); }));
  }
  if (item.Begin(Kind::kDetail)) item.SaveDescription(Piece(page, "'richContent'>", "</div>"));
}

}  // namespace vantorel
