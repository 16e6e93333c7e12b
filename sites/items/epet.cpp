// E宠商城
#include "item/item_download.h"
#include "item/page_parts.h"
#include "toolkit/names.h"
#include "toolkit/regex.h"

namespace vantorel {
namespace {

constexpr size_t kArticleDigits = 5;

Text FullSize(const Text& address) { return WholeAddress(UpTo(address, "@")); }

// The position stands in front of each name, whatever the settings say about numbers.
std::vector<PictureToSave> Styles(TextView list) {
  std::vector<PictureToSave> styles;
  for (const PictureToSave& style : PicturesIn(Remove(list, "\\"), "src0", {"title"})) {
    const Text name = CleanTitleForFileName(style.name);
    styles.push_back({FullSize(style.address),
                      name.empty() ? name : NumberText(styles.size() + 1) + "_" + name});
  }
  return styles;
}

}  // namespace

void ScrapeEpetItem(ItemDownload& item) {
  const Text page = item.ReadPage("E宠", {.via = Via::kWebRequest, .plainAtLast = true});
  const Text id = Piece(item.bareLink(), "epet.com/", ".");
  const Text number = ArticleNumberOfId(id, kArticleDigits);
  item.Name({.title = Remove(UpTo(TitleOf(page), "_【"), "E宠商城"),
             .id = id,
             .articleNumber = number,
             .productCode = number});
  if (item.Begin(Kind::kMain)) {
    item.SaveVideo(FirstMatch(page, R"(_ITEMVIDEO\s*=\s*["']([^"']*))"), id + "_A.mp4");
    const Text gallery = DecodeEntities(item.InsideList(page, "oborder\""));
    item.SaveMain(Each(TextsBehind(gallery, "smallImage"), FullSize));
  }
  if (item.Begin(Kind::kSku))
    item.SaveSku(Styles(item.InsideList(page, "fmimg\">", "</div>")), {.asNamed = true});
  if (item.Begin(Kind::kDetail)) {
    item.SavePicturesOf(Remove(item.Inside(page, "imgdetail\">", "<br /></div>"), "\\"));
  }
}

}  // namespace vantorel
