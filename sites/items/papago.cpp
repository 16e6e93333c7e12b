// 啪啪购
#include "item/item_download.h"

namespace vantorel {

void ScrapePapagoItem(ItemDownload& item) {
  const Text page = item.ReadPage("啪啪购");
  ItemName name = NamedByTitle(Remove(Piece(page, "<h2 class=\"title\">", "</"), "啪啪购"));
  name.pictureSuffix = "_{title}";
  item.Name(name);
  if (item.Begin(Kind::kMain)) {
    const Text slider = Rewritten(Piece(page, "detail-slider-list\">", "</ul>"), kSchemeRewrites);
    item.SaveMain(WithoutParts(Addresses(slider, "src=\"http://"), {"-W400H400", "_thumb"}));
  }
  if (item.Begin(Kind::kDetail))
    item.SaveDescription(Piece(page, "J_description_content\">", "</div>"));
}

}  // namespace vantorel
