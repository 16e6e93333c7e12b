// 海尔商城
#include "item/item_download.h"
#include "item/page_parts.h"

namespace vantorel {

void ScrapeHaierMallItem(ItemDownload& item) {
  const Text page = item.ReadPage("</title");
  item.Name(NamedByTitle(TitleOf(page)));
  if (item.Begin(Kind::kMain)) {
    const Text gallery = item.Inside(page, "<ul class=\"ul-gallery-thumb\">");
    item.SaveMain(WholeAddresses(AttributesIn(gallery, "href")));
  }
  if (item.Begin(Kind::kDetail)) {
    constexpr TextView kIntro = "<div class=\"goodsIntroBox\">";
    std::vector<Text> intros = InsidesOf(page, kIntro);
    intros.resize(2);
    const Text html = AsMarkup(item.Inside(page, kIntro)) + AsMarkup(intros[1]);
    item.SaveDescription(
        WithoutLinkedPicturesIfUnwanted(item.Completed(Rewritten(html, kPlainRewrites))),
        {.rewrites = {}, .isPicture = HasPictureEnding});
  }
}

}  // namespace vantorel
