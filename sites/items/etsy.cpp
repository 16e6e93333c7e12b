// 美国etsy购物网
#include "item/item_download.h"
#include "item/page_parts.h"

namespace vantorel {
namespace {

Text ListingTitle(TextView page) {
  return FirstNotEmpty({TextOfElementWith(page, "data-buy-box-listing-title"),
                        AttributeOf(ElementWith(page, "data-subject"), "data-subject"),
                        UpTo(TitleOf(page), " | ")});
}

// ".../il_794xN.123_ab.jpg" is a small copy of ".../il_fullxfull.123_ab.jpg".
Text FullSize(const Text& listed) {
  const Text address = Replace(WholeAddress(UpTo(listed, "?")), "75x75", "fullxfull");
  const Text size = GetTextBetween(address, "/il_", ".");
  return size.empty() ? address : Replace(address, "/il_" + size + ".", "/il_fullxfull.");
}

// The carousel shows the listing's video too. A picture too small to zoom into has an empty
// attribute for it.
std::vector<Text> MainPictures(TextView carousel) {
  constexpr TextView kZoomed = "data-src-zoom-image";
  std::vector<Text> addresses;
  for (const Text& img : ElementsWith(carousel, Contains(carousel, kZoomed) ? kZoomed : "<img")) {
    addresses.push_back(SourceOf(img, {kZoomed, "data-src"}));
  }
  return Without(Without(Each(addresses, FullSize), ".mp4"), "data:");
}

}  // namespace

void ScrapeEtsyItem(ItemDownload& item) {
  const Text page = item.ReadPage("etsy", {.via = Via::kWebRequest, .plainAtLast = true});
  const Text id = Piece(item.bareLink(), "/listing/", "/");
  item.Name({.title = Remove(ListingTitle(page), "Etsy", Letters::kAnyCase),
             .id = id,
             .articleNumber = "NA" + id,
             .productCode = "NA" + id});
  if (item.Begin(Kind::kMain))
    item.SaveMain(MainPictures(item.InsideList(page, "carousel-pane-list")));
}

}  // namespace vantorel
