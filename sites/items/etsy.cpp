// 美国etsy购物网
#include "item/item_download.h"

namespace vantorel {
namespace {

Text ListingTitle(TextView page) {
  if (Text subject = GetTextBetween(page, "data-subject=\"", "\""); !subject.empty())
    return subject;
  const std::vector<Text> headings = ElementsWith(page, "data-buy-box-listing-title");
  return headings.empty() ? UpTo(TitleOf(page), " | ") : StripHtmlTags(headings[0]);
}

// ".../il_794xN.123_ab.jpg" is a small copy of ".../il_fullxfull.123_ab.jpg".
Text FullSize(const Text& listed) {
  const Text address = Replace(WholeAddress(UpTo(listed, "?")), "75x75", "fullxfull");
  const Text size = GetTextBetween(address, "/il_", ".");
  return size.empty() ? address : Replace(address, "/il_" + size + ".", "/il_fullxfull.");
}

// The carousel shows the listing's video too.
std::vector<Text> MainPictures(TextView page) {
  constexpr TextView kZoomed = "data-src-zoom-image=\"";
  const std::vector<Text> lists = ElementsWith(page, "carousel-pane-list");
  const Text carousel = lists.empty() ? GetTextBetween(page, "carousel-pane-list\"", "</ul>")
                                      : UpTo(lists[0], "</ul>");
  const TextView marker = Contains(carousel, kZoomed) ? kZoomed : "src=\"";
  return Without(Without(Each(Addresses(carousel, marker), FullSize), ".mp4"), "data:");
}

}  // namespace

void ScrapeEtsyItem(ItemDownload& item) {
  const Text page = item.ReadPage("etsy", {.via = Via::kWebRequest, .plainAtLast = true});
  const Text id = UpTo(Piece(item.link(), "/listing/", "/"), "?");
  item.Name({.title = Remove(ListingTitle(page), "Etsy", Letters::kAnyCase),
             .id = id,
             .articleNumber = "NA" + id,
             .productCode = "NA" + id});
  if (item.Begin(Kind::kMain)) item.SaveMain(MainPictures(page));
}

}  // namespace vantorel
