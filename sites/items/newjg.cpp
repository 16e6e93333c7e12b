// 净果商城
#include "item/item_download.h"

namespace vantorel {
namespace {

// It stands behind the two tabs, however their lines are broken and indented.
Text Description(TextView page) {
  constexpr TextView kTabs =
      "<ul><li class=\"current\">商品详情</li><li class=\"\">商品评价</li></ul><div>";
  constexpr Rewrite kLayout[] = {{"\r"}, {"\n"}, {"\t"}};
  return GetTextBetween(Rewritten(page, kLayout), kTabs, "</div>");
}

}  // namespace

void ScrapeNewjgItem(ItemDownload& item) {
  const Text page = item.ReadPage("净果", {.via = Via::kWebRequest});
  item.Name(NumberedById(Piece(page, "<h2>", "</h2>"),
                         GetTextBetween(item.link() + "&", "product_id=", "&")));
  if (item.Begin(Kind::kMain)) {
    item.SaveMain(GalleryAddresses(GetTextBetween(page, "product-img\">", "</div>"), " src=\""));
  }
  if (item.Begin(Kind::kDetail)) {
    item.SavePicturesOf(Description(page), "http:");
  }
}

}  // namespace vantorel
