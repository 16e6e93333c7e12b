// 彼此间
#include "item/item_download.h"
#include "item/page_parts.h"

namespace vantorel {
namespace {

Text FullSize(const Text& address) {
  return WithHttp(Remove(Replace(address, "_60.", "."), "?product-60", Letters::kAnyCase));
}

}  // namespace

void ScrapeBicijianItem(ItemDownload& item) {
  const Text page = item.ReadPage("彼此间", {.via = Via::kWebRequest});
  constexpr Rewrite kSiteName[] = {{"彼此间-"}, {"-彼此间"}, {" - 彼此间"}};
  item.Name({.title = Rewritten(TitleOf(page), kSiteName),
             .id = Piece(item.bareLink(), "id/", "/"),
             .slash = "-"});
  if (item.Begin(Kind::kMain)) {
    const Text strip = item.InsideList(page, "imageMenu\">");
    item.SaveMain(Each(PictureAddresses(strip), FullSize));
  }
  if (item.Begin(Kind::kSku)) {
    const Text colors = Remove(item.Between(page, "颜色：</dt>", "</ul>"), "\\");
    item.SaveSku(Each(PicturesWith(colors, "<img", {"title"}), FullSize), {.extension = ".jpg"});
  }
  if (item.Begin(Kind::kDetail)) {
    item.SaveDescription(item.Between(page, "<!--<div class=\"default\">", "</div>-->"));
  }
}

}  // namespace vantorel
