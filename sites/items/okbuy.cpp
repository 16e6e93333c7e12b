// 好乐买
#include "item/item_download.h"

namespace vantorel {
namespace {

// An item with one picture has a link to it in place of the table.
Text Gallery(TextView page) {
  constexpr TextView kTable = "class=\"multi_view\">";
  if (Contains(page, kTable)) return Piece(page, kTable, "</table>");
  constexpr Rewrite kAsTable[] = {{"zoomPicFlag", kTable, Letters::kAnyCase},
                                  {"</a>", "</table>", Letters::kAnyCase}};
  return Piece(Rewritten(page, kAsTable), kTable, "</table>");
}

Text FullSize(const Text& address) {
  return WithoutParts({address}, {"nbn/s59_59_crop/", "/nbn/s59_59"})[0];
}

}  // namespace

void ScrapeOkbuyItem(ItemDownload& item) {
  const Text page = item.ReadPage("好乐买");
  const Text heading = AfterLast("\">" + Piece(page, "prodConTopInTit\">", "</div>"), "\">");
  item.Name({.title = Remove(UpTo(heading, "<"), " - 好乐买"),
             .id = Piece(item.link(), "detail/", "."),
             .slash = "-"});
  if (item.Begin(Kind::kMain)) item.SaveMain(Each(Addresses(Gallery(page), "href=\""), FullSize));
  if (item.Begin(Kind::kSku)) {
    const Text colors = Piece(page, "prodColorImg", "</p>");
    item.SaveSku(Each(NamedPictures(colors, "src=\"", {"alt=\""}), FullSize),
                 {.extension = ".jpg"});
  }
  // On an item's page without the marker, all of the page is the description.
  if (item.Begin(Kind::kDetail) && Contains(page, "prodConTopInTit\">")) {
    constexpr TextView kStart = "<!--商品展示start-->";
    const Text html = Contains(page, kStart) ? Piece(page, kStart, "<!--") : page;
    item.SaveDescription(RemoveElements(html, "original=\"", "\""));
  }
}

}  // namespace vantorel
