// 佳惠全球购
#include "item/item_download.h"

namespace vantorel {

void ScrapeJhqqbuyItem(ItemDownload& item) {
  const Text page = item.ReadPage("佳惠全球购");
  item.Name({.title = Remove(Piece(page, "<h2>", "</"), "佳惠全球购"),
             .id = UpTo(AfterLast(item.link(), "/"), "."),
             .slash = "-"});
  if (item.Begin(Kind::kMain)) {
    const Text slider = Rewritten(Piece(page, "s_img_bxslider\">", "</ul>"), kSchemeRewrites);
    item.SaveMain(Each(Addresses(slider, "data-bigimg=\"http://"),
                       [](const Text& address) { return UpTo(address, "@"); }));
  }
  if (item.Begin(Kind::kDetail)) {
    const Text html = UpTo(AfterLast(page, "<div class=\"fulltext\">"), "</div>");
    item.SaveDescription(Remove(html, "@!w640", Letters::kAnyCase));
  }
}

}  // namespace vantorel
