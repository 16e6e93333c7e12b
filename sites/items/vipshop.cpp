// 唯品会
#include "item/item_download.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

Text ProductTitle(TextView page) {
  const Text title = GetTextBetween(page, "pib-title-detail\" title=\"", "\"");
  return title.empty() ? Replace(Remove(TitleOf(page), "_唯品会"), "/", "／") : title;
}

Text MainVideo(TextView page) {
  const Text address = GetTextBetween(page, "\"videoUrl\":\"", "\"");
  if (!address.empty()) return address;
  const Text source = GetTextBetween(page, "source src=\"//", "\"");
  return source.empty() ? source : "http://" + source;
}

Text DescriptionVideo(TextView page) {
  const Text address = CutBetweenFromEnd(GetTextBetween(page, "'urls': {", "}"), ".mp4'", "'");
  return address.empty() ? address : address + ".mp4";
}

std::vector<Text> MainPictures(TextView page) {
  const Text pictures = Replace(page, "产品图片模块 -->", "pic-slider-items-curr -->");
  std::vector<Text> addresses =
      Addresses(Piece(pictures, "pic-slider-items-curr -->", "<!--"), "href=\"//");
  for (Text& address : addresses) address = Remove(address, "_95x120_90");
  return Without(std::move(addresses), "blank.png");
}

std::vector<PictureToSave> ColorPictures(TextView page) {
  std::vector<PictureToSave> pictures;
  const Text colors = Remove(Piece(page, "color-list\">", "</ul>"), "\\");
  for (const Text& piece : Pieces(colors, "data-original=\"//")) {
    Text address = "http://" + UpTo(piece, "\"");
    const Text size = GetTextBetween(address, "_", ".");  // of the thumbnail
    if (!size.empty()) address = Remove(address, "_" + size);
    pictures.push_back({address, Piece(piece, "alt=\"", "\"")});
  }
  return pictures;
}

}  // namespace

void ScrapeVipItem(ItemDownload& item) {
  const Text page = item.ReadPage("唯品会");
  const Text code = Piece(page, "商品编码：", "</");
  item.Name({.title = ProductTitle(page),
             .id = Piece(item.link(), "product/", "/"),
             .articleNumber = code,
             .productCode = code,
             .slash = "-"});
  if (item.Begin(Kind::kMain)) {
    item.SaveVideo(MainVideo(page), item.title() + "A.mp4", "正在下载主图视频…");
    item.SaveMain(MainPictures(page));
  }
  if (item.Begin(Kind::kSku)) item.SaveSku(ColorPictures(page), {.repeatsToo = true});
  if (item.Begin(Kind::kDetail)) {
    item.SaveVideo(DescriptionVideo(page), item.title() + "B.mp4", "正在下载描述视频…");
    const Text html = Piece(page, "<!-- 商品参数 -->", "<!-- 商品展示 end -->");
    item.SaveDescription(WithoutPlaceholder(html, "/img/share/blank.png"));
  }
}

}  // namespace vantorel
