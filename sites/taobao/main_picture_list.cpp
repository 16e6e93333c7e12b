#include "sites/taobao/main_picture_list.h"

#include <algorithm>
#include <span>

#include "item/addresses.h"
#include "sites/taobao/hosts.h"
#include "sites/taobao/item_page.h"
#include "sites/taobao/picture_address.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

constexpr auto kAnyCase = Letters::kAnyCase;

constexpr Rewrite kNoPreviews[] = {{".64x64.jpg", kNoPicture},   {".310x310.jpg", kNoPicture},
                                   {"lazyload.png", kNoPicture}, {".32x32.jpg", kNoPicture},
                                   {".60x60.jpg", kNoPicture},   {".400x400.jpg", kNoPicture}};
constexpr Rewrite kThumbs[] = {{"_50x50.jpg", "", kAnyCase}, {"_50x50.jpeg", "", kAnyCase}};
constexpr Rewrite kFrame[] = {{"_640x640.jpg", "", kAnyCase}};

constexpr TextView kSwipe = "swipe-content";

// The first one whose marker is on the page.
struct MainLayout {
  TextView marker, end;
  std::span<const Rewrite> rewrites = {};
};
constexpr MainLayout kLayouts[] = {
    {"id=\"J_UlThumb\"", "</ul>"},
    {"class=\"tab-pane", "</ul>", kNoPreviews},
    {"picList:[[\"", "]"},
    {"<ul class=\"image-nav", "</ul>"},
    {"img-350", "</div>"},
    {"J_GlImgs", "</dd>"},
    {"j-image-thumb-list", "</ul>", kThumbs},
    {"thumbFrame", "</div>", kFrame},
    {kSwipe, ""},
    {"pics\":[", "]"},
    {"summImagePathList\":[", "]"},
};

// Style sheets and scripts of any page may name a layout's class or id (".swipe-content {").
Text WithoutSelectors(TextView page) {
  Text lists = PageForPictureLists(page);
  for (const MainLayout& layout : kLayouts) {
    if (Contains(layout.marker, "\"")) continue;  // no bare name
    for (const Text sign : {".", "#"}) lists = Replace(lists, sign + Text(layout.marker), sign);
  }
  return lists;
}

const MainLayout* LayoutOf(TextView page) {
  const auto layout =
      std::ranges::find_if(kLayouts, [&](const MainLayout& l) { return Contains(page, l.marker); });
  return layout == std::end(kLayouts) ? nullptr : layout;
}

// The pictures stand behind the last marker, in front of their own copies and of the counter.
Text SwipeList(TextView page) {
  const Text list = UpTo(UpTo(Split(page, kSwipe).back(), "<ul"), "</span>/<span>");
  const Text emptyPicture =
      "//" + Text(kAlibabaPictureHost) + "/tfs/TB19MtAqb2pK1RjSZFsXXaNlXXa-800-802.png";
  return Remove(Remove(list, ".460x460xz", kAnyCase), emptyPicture);
}

Text WithWholeAddresses(TextView list) {
  constexpr Rewrite kRows[] = {
      {"'", "\""}, {"%2F", "/"}, {"//", "http://"}, {"http:http://", "http://", kAnyCase}};
  return Rewritten(list, kRows);
}

// The block of a 1688 page's script that lists its pictures; other pages have none.
Text ImageListBlock(TextView page, TextView link) {
  if (!Contains(link, k1688ItemHost) || Contains(page, kSwipe)) return {};
  const Text block = Replace(GetTextBetween(page, "imageList", "}],"), "310x310.jpg", kNoPicture);
  return Contains(block, "originalImageURI") ? block : Text();
}

// A browser's page holds each picture twice, in "src" and in "data-src".
std::vector<Text> PicturesIn(TextView list) {
  std::vector<Text> pictures = Each(QuotedAddresses(list), FullSizePicture);
  std::erase_if(pictures, [](const Text& address) { return !IsItemPicture(address); });
  return Distinct(std::move(pictures));
}

}  // namespace

bool ListsMainPictures(TextView page, TextView link) {
  return LayoutOf(WithoutSelectors(page)) || !ImageListBlock(page, link).empty();
}

std::vector<Text> MainPictures(TextView page, TextView link) {
  if (const Text block = ImageListBlock(page, link); !block.empty()) return PicturesIn(block);
  const Text lists = WithoutSelectors(page);
  const MainLayout* layout = LayoutOf(lists);
  if (!layout) return {};
  const Text list = layout->marker == kSwipe
                        ? SwipeList(lists)
                        : Rewritten(Piece(lists, layout->marker, layout->end), layout->rewrites);
  return PicturesIn(WithWholeAddresses(list));
}

std::vector<Text> PosterPictures(TextView page) {
  return PicturesIn(WithWholeAddresses(PageForPictureLists(page)));
}

}  // namespace vantorel
