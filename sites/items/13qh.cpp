// 俏货网
#include "item/item_download.h"
#include "item/page_parts.h"
#include "sites/items/sku_data.h"
#include "toolkit/web_text.h"

namespace vantorel {

void Scrape13qhItem(ItemDownload& item) {
  const Text page = item.ReadPage("俏货网");
  const Text site = "http://" + GetUrlHost(item.link(), false, true);
  const auto whole = [&](const Text& path) { return WholeAddress(path, site); };
  item.Name({.title = UpTo(TitleOf(page), "-俏货网"),
             .id = Piece(item.link(), "goods/", "/"),
             .slash = "-"});
  if (item.Begin(Kind::kMain))
    item.SaveMain(Each(AttributesIn(item.Inside(page, "thumb-cont clearfix"), "big"), whole));
  if (item.Begin(Kind::kSku)) {
    const Text table = Remove(Piece(page, "<tbody>", "</tbody>"), "\\");
    const std::vector<PictureToSave> inTable =
        NamedPictures(table, "data-pic=\"", {"<td>", "</td>", NameCut::kInFront});
    item.SaveSku(Contains(page, "<tbody>") ? Each(inTable, whole) : SkusInPicData(page),
                 {.extension = ".jpg"});
  }
  if (item.Begin(Kind::kDetail)) {
    const Text html = Rewritten(item.Inside(page, "detail-content clearfix\">"), kUsualRewrites);
    item.SaveDescription(WithWholeSources(html, site + "/"), {.rewrites = {}});
  }
}

}  // namespace vantorel
