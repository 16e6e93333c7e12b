// 小红书商城
#include "item/item_download.h"
#include "pictures/picture_files.h"
#include "toolkit/escapes.h"

namespace vantorel {
namespace {

constexpr size_t kShortestVideoAddress = 11;

// The page's script writes "/" as an escape.
Text Unescaped(const Text& address) { return WholeAddress(UnescapeIfUnicode(address)); }

Text FullSize(const Text& address) { return UpTo(Unescaped(address), "@"); }

// They are named by their position, with the ending of the address as listed: "a@80w.png".
void SaveSkuPictures(ItemDownload& item, TextView page) {
  const Text list = Piece(page, "skuOptions\":", "}]}}}");
  const std::vector<Text> listed = Each(Pieces(list, "image\":\"", "\""), Unescaped);
  const auto fileName = [&](const PictureToSave& picture, int) {
    return picture.name + GetImageExtension(listed[size_t(NumberOf(picture.name)) - 1]);
  };
  item.SaveSku(UnnamedPictures(Each(listed, FullSize)),
               {.adjust = [&](KindRules& rules) { rules.fileName = fileName; }});
}

}  // namespace

void ScrapeXiaohongshuGoodsItem(ItemDownload& item) {
  const Text page = item.ReadPage("splId", {.via = Via::kWebRequest, .plainAtLast = true});
  const Text id = Piece(item.link(), "/goods/", "?");
  item.Name(NumberedById(Remove(Piece(page, "title\":\"", "\""), "小红书"), id));
  if (item.Begin(Kind::kMain)) {
    const Text video = GetTextBetween(page, "videoUrl\":\"", "\"");
    if (video.size() >= kShortestVideoAddress) {
      item.SaveVideo(Unescaped(video), "00.mp4", "正在下载主图视频…");
    }
    item.SaveMain(Without(Each(Pieces(page, "thumbnail\":\"", "\""), FullSize), "blank.png"));
  }
  if (item.Begin(Kind::kSku)) SaveSkuPictures(item, page);
  if (item.Begin(Kind::kDetail)) {
    const Text list = Piece(page, "imageDesc\":{", "}],");
    item.SavePicturePages(Each(CutAllBetween(list, "link\":\"", "\""), Unescaped));
  }
}

}  // namespace vantorel
