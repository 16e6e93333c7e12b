// 生意网
#include "fetch/media.h"
#include "item/item_download.h"
#include "item/page_parts.h"

namespace vantorel {

void Scrape3e3eItem(ItemDownload& item) {
  const Text page = item.ReadPage("生意网", {.tries = 3});
  item.Name({.title = Remove(Piece(page, "ft-yahei\" title=\"", "\""), "  "),
             .id = GetTextBetween(page, "pid='", "'"),
             .layout = Layout::kFlat});
  if (item.Begin(Kind::kMain)) {
    const Text video = AttributeOf(ElementWith(page, "video-flv\" data-url="), "data-url");
    item.SaveVideo(video, "0" + GetVideoExtension(video));
    const Text thumbnails = Remove(item.InsideList(page, "thumblist\">"), "\\");
    item.SaveMain(Each(AttributesIn(thumbnails, "big"), WithoutQuery), {.flatName = StemOfAddress});
  }
  if (item.Begin(Kind::kDetail)) {
    const Text html = Replace(item.Inside(page, "product-details-content\">"), "\\n", "\r\n");
    item.SaveDescription(RemoveElements(WithDoubleQuotes(Remove(html, "\\")), " _src=\"", "\""));
  }
}

}  // namespace vantorel
