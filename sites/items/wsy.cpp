// 网商园
#include "fetch/media.h"
#include "item/item_download.h"
#include "item/page_parts.h"
#include "toolkit/regex.h"

namespace vantorel {
namespace {

// Else the last one that the page names. In the description its quotes are written as "&quot;".
Text VideoAddress(TextView page) {
  const Text named = AttributeIn(page, "data-url", "data-url");
  if (!named.empty()) return named;
  RegexMatcher videos;
  videos.Create(R"((?:https?:)?\\?/\\?/[^"'<>&\s]+?\.mp4)", page);
  return videos.MatchText(videos.MatchCount());
}

std::vector<PictureToSave> Colours(TextView page) {
  std::vector<PictureToSave> colours;
  for (const ListedTag& colour :
       TagsWith(GetTextBetween(MarkupOf(page), "mr_color", "</dd>"), "data-img")) {
    const Text thumbnail = AttributeOf(colour.tag, "data-img");
    colours.push_back({WholeAddress(Remove(thumbnail, "_30x30.jpg", Letters::kAnyCase)),
                       colour.NameIn({"title"})});
  }
  return colours;
}

}  // namespace

void ScrapeWsyItem(ItemDownload& item) {
  item.UseLink(Replace(item.link(), "https:", "http:"));
  const Text page = item.ReadPage("网商园");
  item.Name(NamedByTitle(Remove(TitleOf(page), "-网商园")));
  if (item.Begin(Kind::kMain)) {
    const Text video = VideoAddress(page);
    item.SaveVideo(video, item.names().folder + GetVideoExtension(video), "正在下载主图视频");
    item.SaveMain(WholeAddresses(AttributesIn(item.Inside(page, "J_UlThumb"), "href")),
                  {.adjust = [](KindRules& rules) { rules.finishing.widthLimit = 0; }});
  }
  if (item.Begin(Kind::kSku)) item.SaveSku(Colours(page));
  if (item.Begin(Kind::kDetail)) {
    item.SaveDescription(AsMarkup(item.Inside(page, "J_dataloads\">")),
                         {.rewrites = {}, .isPicture = HasPictureEnding, .behind = "src=\""});
  }
}

}  // namespace vantorel
