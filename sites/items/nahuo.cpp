// 酷有拿货网
#include "item/item_download.h"

namespace vantorel {
namespace {

constexpr Letters kAny = Letters::kAnyCase;

Text FullSize(const Text& address) {
  constexpr Rewrite kThumbnails[] = {
      {"!thum.320", "", kAny}, {"!thum.600", "", kAny}, {"!thum.60", "", kAny}};
  return WholeAddress(Rewritten(address, kThumbnails));
}

Text DescriptionOf(TextView page) {
  Text html = Remove(Piece(page, "sm-item-content\">", "<!--实时订单 tab-->"), "</div>", kAny);
  html = Remove(html, "<div" + GetTextBetween(html, "<div", ">") + ">", kAny);
  return Remove(html, "!thum.600", kAny);
}

}  // namespace

void ScrapeNahuoItem(ItemDownload& item) {
  const Text page = item.ReadPage("酷有");
  item.Name({.title = UpTo(TitleOf(page), " - "),
             .id = Piece(item.link(), "new Detail('", "'"),
             .articleNumber = GetTextBetween(page, "货号：", "，")});
  if (item.Begin(Kind::kMain)) {
    const Text gallery = Piece(page, "sm-img-gallery", "</div>");
    item.SaveMain(Each(Addresses(gallery, "data-zoom-image=\""), FullSize));
  }
  if (item.Begin(Kind::kDetail)) {
    item.SaveDescription(DescriptionOf(page),
                         {.address = [](const Text& address) { return UpTo(address, "!"); }});
  }
}

}  // namespace vantorel
