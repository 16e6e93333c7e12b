// 海带商城
#include "item/item_download.h"

namespace vantorel {

void ScrapeSeatentItem(ItemDownload& item) {
  const Text page = item.ReadPage("海带");
  item.Name(NamedByTitle(Remove(TitleOf(page), "海带商城")));
  if (item.Begin(Kind::kMain)) {
    const Text carousel = Piece(page, "<div class=\"item active\">", "<div class=\"thumb");
    item.SaveMain(WithoutParts(Addresses(Rewritten(carousel, kSchemeRewrites), "http://"),
                               {"_small", "_thumb"}));
  }
  if (item.Begin(Kind::kDetail)) {
    constexpr Rewrite kOnPictureHost[] = {
        {"\"/statics/", "\"http://img.seatent.com/statics/", Letters::kAnyCase}};
    const Text html = Piece(page, "<h4>商品实拍<span></span></h4>", "<p><br/></p>");
    item.SaveDescription(Rewritten(html, kPlainRewrites),
                         {.rewrites = kOnPictureHost, .isPicture = HasPictureEnding});
  }
}

}  // namespace vantorel
