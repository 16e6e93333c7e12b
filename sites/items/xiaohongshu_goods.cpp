// 小红书商城
#include "item/item_download.h"
#include "toolkit/escapes.h"

namespace vantorel {
namespace {

constexpr size_t kArticleDigits = 6;
constexpr size_t kShortestVideoAddress = 11;

// The page's script writes "/" as an escape.
Text Unescaped(const Text& address) {
  return WholeAddress(Contains(address, "\\u") ? UnescapeViaScript(address) : address);
}

Text FullSize(const Text& address) { return UpTo(Unescaped(address), "@"); }

std::vector<PictureToSave> SkuPictures(TextView page) {
  std::vector<PictureToSave> pictures;
  for (Text& address : Addresses(Piece(page, "skuOptions\":", "}]}}}"), "image\":\"")) {
    pictures.push_back({std::move(address)});
  }
  return Each(std::move(pictures), FullSize);
}

}  // namespace

void ScrapeXiaohongshuGoodsItem(ItemDownload& item) {
  const Text page = item.ReadPage("splId", {.via = Via::kWebRequest, .plainAtLast = true});
  const Text id = Piece(item.link(), "/goods/", "?");
  const Text number = ArticleNumberOfId(id, kArticleDigits);
  item.Name({.title = Remove(Piece(page, "title\":\"", "\""), "小红书"),
             .id = id,
             .articleNumber = number,
             .productCode = number});
  if (item.Begin(Kind::kMain)) {
    const Text video = GetTextBetween(page, "videoUrl\":\"", "\"");
    if (video.size() >= kShortestVideoAddress) {
      item.SaveVideo(Unescaped(video), "00.mp4", "正在下载主图视频…");
    }
    item.SaveMain(Without(Each(Addresses(page, "thumbnail\":\""), FullSize), "blank.png"));
  }
  if (item.Begin(Kind::kSku)) item.SaveSku(SkuPictures(page));
  if (item.Begin(Kind::kDetail)) {
    const Text list = Piece(page, "imageDesc\":{", "}],");
    item.SavePicturePages(Each(CutAllBetween(list, "link\":\"", "\""), Unescaped));
  }
}

}  // namespace vantorel
