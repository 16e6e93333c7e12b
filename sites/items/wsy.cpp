// 网商园
#include "fetch/media.h"
#include "item/item_download.h"

namespace vantorel {
namespace {

Text VideoAddress(TextView page) {
  const Text named = GetTextBetween(page, "data-url=\"", "\"");
  if (!named.empty()) return named;
  const Text last = CutBetweenFromEnd(page, ".mp4", "\"");
  return last.empty() ? last : last + ".mp4";
}

std::vector<PictureToSave> Colours(TextView page) {
  const Text list = GetTextBetween(page, "mr_color", "</dd>");
  return Each(NamedPictures(list, "data-img=\"", {"title=\""}), [](const Text& thumbnail) {
    return WholeAddress(Remove(thumbnail, "_30x30.jpg", Letters::kAnyCase));
  });
}

}  // namespace

void ScrapeWsyItem(ItemDownload& item) {
  item.UseLink(Replace(item.link(), "https:", "http:"));
  const Text page = item.ReadPage("网商园");
  item.Name(NamedByTitle(Remove(TitleOf(page), "-网商园")));
  if (item.Begin(Kind::kMain)) {
    const Text video = VideoAddress(page);
    item.SaveVideo(video, item.names().folder + GetVideoExtension(video), "正在下载主图视频");
    const Text gallery = GetTextBetween(page, "J_UlThumb", "</ol>");
    item.SaveMain(WholeAddresses(Pieces(gallery, "href=\"", "\"")),
                  {.adjust = [](KindRules& rules) { rules.finishing.widthLimit = 0; }});
  }
  if (item.Begin(Kind::kSku)) item.SaveSku(Colours(page));
  if (item.Begin(Kind::kDetail)) {
    item.SaveDescription(
        AsMarkup(GetTextBetween(page, "J_dataloads\">", "</textarea>")),
        {.rewrites = kMissingSchemeRewrites, .isPicture = HasPictureEnding, .behind = "src=\""});
  }
}

}  // namespace vantorel
