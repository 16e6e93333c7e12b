// 搜款网
#include "item/item_download.h"
#include "toolkit/names.h"

namespace vantorel {
namespace {

std::vector<Text> MainPictures(TextView page) {
  constexpr TextView kSource = "src=\"//";
  constexpr Rewrite kSchemes[] = {{"src=\"https://", kSource}, {"src=\"http://", kSource}};
  const Text thumbnails = Rewritten(UpTo(After(page, "thumblist"), "tb-pic-main"), kSchemes);
  const std::vector<Text> pictures = WithoutParts(Addresses(thumbnails, kSource), {"_60x60.jpg"});
  return Without(Each(pictures, WithoutQuery), "blank.png");
}

// The names are a list of their own. With too few of them nobody knows which is whose.
std::vector<PictureToSave> Colours(TextView page) {
  const Text list = Remove(UpTo(After(page, "color-choice"), "</ul>"), "\\");
  std::vector<PictureToSave> colours = UnnamedPictures(WithoutParts(
      Addresses(list, "src=\""), {"_40x40.jpg", "?x-oss-process=image/resize,mfit,h_40,w_40"}));
  const Text listed = GetTextBetween(page, "_COLOR = '", "'");
  const std::vector<Text> names =
      Contains(listed, ",") ? Split(listed, ",") : std::vector(colours.size(), listed);
  if (names.size() < colours.size()) return colours;
  for (size_t i = 0; i < colours.size(); ++i) colours[i].name = names[i];
  return colours;
}

}  // namespace

void ScrapeVvicItem(ItemDownload& item) {
  const Text page = item.ReadPage("搜款", {.via = Via::kWebRequest, .plainAtLast = true});
  const Text number = RemoveLineBreaks(GetTextBetween(page, "value ff-arial\">", "</"));
  item.Name({.title = Remove(UpTo(TitleOf(page), " - "), "真实档口一手货源"),
             .id = After(item.link(), "/item/"),
             .articleNumber = number,
             .productCode = CleanTitleForFileName(number)});
  if (item.Begin(Kind::kMain)) {
    item.SaveVideo(GetTextBetween(page, "_ITEMVIDEO = '", "'"), "00.mp4");
    item.SaveMain(MainPictures(page));
  }
  if (item.Begin(Kind::kSku)) item.SaveSku(Colours(page));
  if (item.Begin(Kind::kDetail)) {
    item.SavePicturesOf(Remove(Piece(page, "descTemplate\">", "</script>"), "\\"));
  }
}

}  // namespace vantorel
