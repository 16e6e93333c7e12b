// 易批发
#include "item/item_download.h"
#include "item/page_parts.h"

namespace vantorel {

void ScrapeYipihuoItem(ItemDownload& item) {
  const Text page = item.ReadPage("易批货");
  item.Name({.title = Remove(Remove(TitleOf(page), "批发网"), "易批发"),
             .id = Piece(item.bareLink(), "product-", "."),
             .articleNumber = StripHtmlTags(GetTextBetween(page, "货号：</span>", "</")),
             .productCode = StripHtmlTags(GetTextBetween(page, "商品编号：</span>", "</"))});
  if (item.Begin(Kind::kMain)) item.SaveMain(Each(AttributesIn(page, "c_src"), FullSizeJpg));
  if (item.Begin(Kind::kDetail)) {
    item.SaveDescription(WithoutScriptWrapper(item.Between(page, "tab=\"商品详情\">", "<script>")));
  }
}

}  // namespace vantorel
