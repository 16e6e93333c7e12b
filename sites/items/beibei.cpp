// 贝贝网
#include "item/item_download.h"
#include "item/page_parts.h"
#include "toolkit/regex.h"

namespace vantorel {
namespace {

constexpr TextView kGallery = "view-ThumbList";
constexpr Rewrite kDescriptionRewrites[] = {{"!detail.jpg"}};

}  // namespace

void ScrapeBeibeiItem(ItemDownload& item) {
  const Text page = item.ReadPage(kGallery, {.via = Via::kSession});
  item.Name({.id = ReplacePattern(StemOfAddress(item.bareLink()), R"(\.htm.*)", ""),
             .kindFolders = {{Kind::kMain, "主图"}, {Kind::kDetail, "描述页"}},
             .folder = "贝贝_{id}_Vantorel",
             .shortcut = "{id}"});
  if (item.Begin(Kind::kMain)) {
    item.SaveMain(WholeAddresses(AttributesIn(item.InsideList(page, kGallery), "big")));
  }
  if (item.Begin(Kind::kDetail)) {
    constexpr TextView kDescription = "<div class=\"content\">";
    item.SaveDescription(
        Trim(item.Inside(FromLast(page, kDescription), kDescription, "            </div>")),
        {.rewrites = kDescriptionRewrites, .isPicture = HasPictureEnding, .alwaysPages = true});
  }
}

}  // namespace vantorel
