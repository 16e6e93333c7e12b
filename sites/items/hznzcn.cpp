// 杭州女装网
#include "item/item_download.h"
#include "pictures/picture_files.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr TextView kHznzcnDomain = "hznzcn.com";

Text ProductTitle(TextView page) {
  return UpTo(UpTo(UpTo(TitleOf(page), "_杭州女装网"), "-杭州女装网"), "-货捕头");
}

// The first picture stands in the page in its full size elsewhere.
std::vector<Text> MainPictures(TextView page) {
  std::vector<Text> addresses = Addresses(page, "jpg' id='", "'");
  const std::vector<Text> large = Addresses(page, "jqimg=\"");
  if (!addresses.empty() && !large.empty() && !large[0].empty()) addresses[0] = large[0];
  return addresses;
}

std::vector<PictureToSave> ColorPictures(TextView page) {
  const Text colors = Piece(page, "spec_color_list_div", "</div></div>");
  return NamedPictures(colors, "originaladdress='", {"title=\""}, "'");
}

Text DescriptionOf(TextView page) {
  constexpr TextView kEnd = "        </div>";
  Text html = GetTextBetween(page, "detail_img\">", kEnd);
  if (html.empty()) html = Piece(page, "</li></ul></div>", kEnd);
  if (html.empty()) html = Piece(page, "detail rrng1_detail\">", kEnd);
  return WithoutPlaceholder(html, "/images/white.png");
}

}  // namespace

void ScrapeHznzcnItem(ItemDownload& item) {
  const Text page = item.UsePage(ReadUntil(kHznzcnDomain, [&] {
    ReadOnce("http://www." + Text(kHznzcnDomain) + "/");  // the site sets its visit up there
    return ReadOnce(item.link());
  }));
  const Text code = UpTo(AfterLast(page, "productCoodsNo\">"), "</");
  item.Name({.title = ProductTitle(page),
             .articleNumber = code.empty() ? MadeUpArticleNumber(item.line()) : code,
             .productCode = code.empty() ? Text("无编码") : code,
             .slash = "-",
             .plainName = "{title}",
             .fallbackName = "{title}",
             .inMarkerFolder = true});
  if (item.Begin(Kind::kMain)) {
    const Text video = GetTextBetween(page, "videourl=\"", "\"");
    item.SaveVideo(video, item.title() + GetImageExtension(video), "正在下载主图视频");
    item.SaveMain(MainPictures(page));
  }
  if (item.Begin(Kind::kSku)) item.SaveSku(ColorPictures(page));
  if (item.Begin(Kind::kDetail)) {
    item.SaveDescription(DescriptionOf(page),
                         {.rewrites = kPlainRewrites, .isPicture = HasPictureEnding});
  }
}

}  // namespace vantorel
