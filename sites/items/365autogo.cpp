// 随车行
#include "item/item_download.h"
#include "item/page_parts.h"

namespace vantorel {

void Scrape365autogoItem(ItemDownload& item) {
  const Text page = item.ReadPage("随车行", {.tries = 3});
  const Text code = FirstBehind(page, "productCode\"").text();
  const Text title = Trim(Remove(TitleOf(page), "_随车行"));
  item.Name({.title = Contains(page, "<title>") ? title + " " + code : title,
             .id = Piece(item.bareLink(), "product/"),
             .articleNumber = StripHtmlTags(FirstBehind(page, "partsCode\"").text()),
             .productCode = StripHtmlTags(code),
             .layout = Layout::kFlat});
  if (item.Begin(Kind::kMain)) {
    item.SaveMain(Without(Each(TextsBehind(page, "largePic\""), FullSizeJpg), "/111_222_"));
  }
  if (item.Begin(Kind::kDetail)) {
    item.SaveDescription(
        WithoutScriptWrapper(item.Between(page, "<!-- 商品（商家）详情描述 -->", "</script>")));
  }
}

}  // namespace vantorel
