// 蜜芽
#include "item/item_download.h"

namespace vantorel {

void ScrapeMiaItem(ItemDownload& item) {
  const Text page = item.ReadPage("蜜芽");
  item.Name(NamedByTitle(Remove(TitleOf(page), "-蜜芽")));
  if (item.Begin(Kind::kMain)) {
    constexpr TextView kGallery = "class=\"small\">";
    const Text lastGallery = AfterLast(Replace(page, "big rel\">", kGallery), kGallery);
    item.SaveMain(Addresses(UpTo(lastGallery, "</div>"), "//"));
  }
  if (item.Begin(Kind::kSku)) {
    const Text colors = Remove(UpTo(AfterLast(page, "color_list\">"), "</dd>"), "\\");
    item.SaveSku(NamedPictures(colors, "//", {"alt=\"", "\"", NameCut::kInFront}), kShrunkJpgSkus);
  }
  if (item.Begin(Kind::kDetail)) {
    constexpr Rewrite kPlain[] = {{" src=\"\""},
                                  {"'", "\""},
                                  {"data-src=", "src=", Letters::kAnyCase},
                                  {" src  ", " ", Letters::kAnyCase},
                                  {"  ", " "}};
    const Text html = Piece(page, "alt=\"商品详情\"/></div>", "</div>");
    item.SaveDescription(Rewritten(html, kPlain),
                         {.rewrites = kSchemeRewrites, .isPicture = HasPictureEnding});
  }
}

}  // namespace vantorel
