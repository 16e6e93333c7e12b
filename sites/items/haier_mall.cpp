// 海尔商城
#include "item/item_download.h"

namespace vantorel {

void ScrapeHaierMallItem(ItemDownload& item) {
  const Text page = item.ReadPage("</title");
  item.Name(NamedByTitle(TitleOf(page)));
  if (item.Begin(Kind::kMain)) {
    const Text gallery = Piece(page, "<ul class=\"ul-gallery-thumb\">", "</ul>");
    item.SaveMain(WholeAddresses(Addresses(gallery, " href=\"")));
  }
  if (item.Begin(Kind::kDetail)) {
    constexpr TextView kIntro = "<div class=\"goodsIntroBox\">";
    const Text html = AsMarkup(Piece(page, kIntro, "</div>") + Piece(page, kIntro, "</div>", 2));
    item.SaveDescription(WithoutLinkedPicturesIfUnwanted(Rewritten(html, kPlainRewrites)),
                         {.rewrites = {}, .isPicture = HasPictureEnding});
  }
}

}  // namespace vantorel
