// 净果商城
#include "item/item_download.h"
#include "item/page_parts.h"

namespace vantorel {
namespace {

// It stands behind the two tabs, however their lines are broken and indented.
Text Description(ItemDownload& item, TextView page) {
  constexpr TextView kTabs =
      "<ul><li class=\"current\">商品详情</li><li class=\"\">商品评价</li></ul><div>";
  constexpr Rewrite kLayout[] = {{"\r"}, {"\n"}, {"\t"}};
  return item.Behind(Rewritten(page, kLayout), kTabs);
}

}  // namespace

void ScrapeNewjgItem(ItemDownload& item) {
  const Text page = item.ReadPage("净果", {.via = Via::kWebRequest});
  item.Name(NumberedById(Piece(page, "<h2>", "</h2>"), item.Field("product_id")));
  if (item.Begin(Kind::kMain)) {
    const Text gallery = item.InsideList(page, "product-img\">", "</div>");
    item.SaveMain(Without(WholeAddresses(PictureAddresses(gallery)), "blank.png"));
  }
  if (item.Begin(Kind::kDetail)) item.SavePicturesOf(Description(item, page), "http:");
}

}  // namespace vantorel
