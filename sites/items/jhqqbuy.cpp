// 佳惠全球购
#include "item/item_download.h"
#include "item/page_parts.h"

namespace vantorel {

void ScrapeJhqqbuyItem(ItemDownload& item) {
  const Text page = item.ReadPage("佳惠全球购");
  item.Name({.title = Remove(Piece(page, "<h2>", "</"), "佳惠全球购"),
             .id = UpTo(AfterLast(item.bareLink(), "/"), "."),
             .slash = "-"});
  if (item.Begin(Kind::kMain)) {
    const Text slider = item.InsideList(page, "s_img_bxslider\">");
    item.SaveMain(Each(AttributesIn(slider, "data-bigimg"),
                       [](const Text& address) { return WithHttp(UpTo(address, "@")); }));
  }
  if (item.Begin(Kind::kDetail)) {
    constexpr TextView kText = "<div class=\"fulltext\">";
    const Text html = item.Inside(FromLast(page, kText), kText);
    item.SaveDescription(Remove(html, "@!w640", Letters::kAnyCase));
  }
}

}  // namespace vantorel
