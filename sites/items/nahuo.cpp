// 酷有拿货网
#include "item/item_download.h"
#include "item/page_parts.h"

namespace vantorel {
namespace {

constexpr Letters kAny = Letters::kAnyCase;

Text DescriptionOf(TextView html) {
  return Remove(WithoutFirstDivTag(Remove(html, "</div>", kAny)), "!thum.600", kAny);
}

}  // namespace

void ScrapeNahuoItem(ItemDownload& item) {
  const Text page = item.ReadPage("酷有");
  item.Name({.title = UpTo(TitleOf(page), " - "),
             .id = Piece(item.link(), "new Detail('", "'"),
             .articleNumber = GetTextBetween(page, "货号：", "，")});
  if (item.Begin(Kind::kMain)) {
    const Text gallery = item.InsideList(page, "sm-img-gallery", "</div>");
    item.SaveMain(WithoutParts(AttributesIn(gallery, "data-zoom-image"),
                               {"!thum.320", "!thum.600", "!thum.60"}));
  }
  if (item.Begin(Kind::kDetail)) {
    const Text html = item.Between(page, "sm-item-content\">", "<!--实时订单 tab-->");
    item.SaveDescription(DescriptionOf(html),
                         {.address = [](const Text& address) { return UpTo(address, "!"); }});
  }
}

}  // namespace vantorel
