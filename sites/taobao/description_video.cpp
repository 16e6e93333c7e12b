#include "sites/taobao/description_video.h"

#include "platform/disk.h"
#include "shell/wishes.h"
#include "sites/taobao/description_sources.h"
#include "sites/taobao/item_page.h"
#include "sites/taobao/item_state.h"
#include "sites/taobao/main_video.h"
#include "toolkit/json.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr TextView kFlashAddress = "valFlashUrl\":\"";

Text OfferVideo(TextView page) {
  const Text id = Json::Behind(page, "detailVideoId\"").text();
  return IsVideoId(id) ? PlayAddress(id) : Text();
}

// The last Flash file that the shop's parts name. It plays under that name. Pages that say
// themselves whether there is a video have none there, but may have the shop's own.
Text VideoInShopParts(ItemDownload& item, TextView page) {
  if (Contains(page, kFlashAddress)) return {};
  return PlayAddress(CutBetweenFromEnd(ReadShopParts(item, page), ".swf", "/"));
}

Text LookForVideo(const ItemDownloadState& state) {
  ItemDownload& item = state.item;
  const Text page = PageForDescription(state.page);
  Text address = DescriptionVideoAddress(page);
  if (address.empty() && !OfferDescription(page).empty()) {
    address = OfferVideo(item.Need(SecondLook(state), SignOfSecondLook(state), "视频"));
  }
  return address.empty() ? VideoInShopParts(item, page) : address;
}

}  // namespace

Text DescriptionVideoAddress(TextView page) {
  const Text offer = OfferVideo(page);
  if (!offer.empty()) return offer;
  const Text flash = Piece(page, kFlashAddress, "\"");
  const Text played = PlayAddress(UpTo(AfterLast(flash, "/"), "."));
  return played.empty() ? flash : played;
}

void SaveDescriptionVideo(ItemDownloadState& state) {
  if (!WantsVideos()) return;
  state.item.SaveVideo(state.facts.isFromData ? OfferVideo(state.page) : LookForVideo(state),
                       SafeName(state.itemId) + "_B.mp4", "正在下载描述视频中……");
}

}  // namespace vantorel
