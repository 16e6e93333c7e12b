// 啪啪购
#include "item/item_download.h"
#include "item/page_parts.h"

namespace vantorel {

void ScrapePapagoItem(ItemDownload& item) {
  const Text page = item.ReadPage("啪啪购");
  ItemName name = NamedByTitle(Remove(Piece(page, "<h2 class=\"title\">", "</"), "啪啪购"));
  name.pictureSuffix = "_{title}";
  item.Name(name);
  if (item.Begin(Kind::kMain)) {
    const Text slider = item.InsideList(page, "detail-slider-list\">");
    item.SaveMain(WithoutParts(Each(PictureAddresses(slider), WithHttp), {"-W400H400", "_thumb"}));
  }
  if (item.Begin(Kind::kDetail))
    item.SaveDescription(item.Inside(page, "J_description_content\">"));
}

}  // namespace vantorel
