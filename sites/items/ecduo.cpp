// 多商网
#include "item/item_download.h"

namespace vantorel {
namespace {

Text Description(TextView page) {
  constexpr TextView kStart = "max-width:778px;'>";
  constexpr Rewrite kLazyPictures[] = {
      {" src=\"/static/images/goods/loading.gif\""}, {" class=\"lazy\""}, {" pic=\"", " src=\""}};
  Text html = GetTextBetween(page, kStart, "<div class=");
  if (html.empty()) html = GetTextBetween(page, kStart, "</div>");
  return WithoutScriptWrapper(Rewritten(html, kLazyPictures));
}

}  // namespace

void ScrapeEcduoItem(ItemDownload& item) {
  const Text page = item.ReadPage("-多商网", {.tries = 3});
  constexpr Rewrite kTitle[] = {{"-货源"}, {"-多商网"}, {"  "}};
  item.Name({.title = Rewritten(TitleOf(page), kTitle),
             .id = Piece(item.link(), "/product/", "."),
             .articleNumber = GetTextBetween(page, "货号： <b>  ", "</b>"),
             .layout = Layout::kFlat});
  if (item.Begin(Kind::kMain)) {
    const Text thumbnails = Remove(GetTextBetween(page, "\"thumblist\"", "</ul>"), "\\");
    item.SaveMain(WholeAddresses(Addresses(thumbnails, "big=\"")), {.flatName = StemOfAddress});
  }
  if (item.Begin(Kind::kDetail)) item.SaveDescription(Description(page));
}

}  // namespace vantorel
