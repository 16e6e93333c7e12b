// 贝贝网
#include "item/item_download.h"

namespace vantorel {
namespace {

constexpr TextView kGallery = "view-ThumbList";
constexpr Rewrite kDescriptionRewrites[] = {
    {"!detail.jpg"}, {"data-src=", "src="}, {"\"//", "\"http://"}};

}  // namespace

void ScrapeBeibeiItem(ItemDownload& item) {
  const Text page = item.ReadPage(kGallery, {.via = Via::kSession});
  item.Name({.id = UpTo(StemOfAddress(item.link()), ".htm"),
             .kindFolders = {{Kind::kMain, "主图"}, {Kind::kDetail, "描述页"}},
             .folder = "贝贝_{id}_Vantorel",
             .shortcut = "{id}",
             .markText = ""});
  if (item.Begin(Kind::kMain)) {
    item.SaveMain(WholeAddresses(Addresses(Piece(page, kGallery, "</ul>"), " big=\"")));
  }
  if (item.Begin(Kind::kDetail)) {
    // Only its indentation tells the end of the description from that of a block within it.
    const Text html = UpTo(AfterLast(page, "<div class=\"content\">"), "            </div>");
    item.SaveDescription(
        html,
        {.rewrites = kDescriptionRewrites, .isPicture = HasPictureEnding, .alwaysPages = true});
  }
}

}  // namespace vantorel
