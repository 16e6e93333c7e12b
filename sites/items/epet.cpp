// E宠商城
#include "item/item_download.h"
#include "toolkit/names.h"

namespace vantorel {
namespace {

constexpr size_t kArticleDigits = 5;

Text FullSize(const Text& address) { return WholeAddress(UpTo(address, "@")); }

// The position stands in front of each name, whatever the settings say about numbers.
std::vector<PictureToSave> Styles(TextView page) {
  const Text list = Remove(Piece(page, "fmimg\">", "</div>"), "\\");
  std::vector<PictureToSave> styles =
      NamedPictures(list, "src0=\"", {"title=\"", "\"", NameCut::kInFront});
  for (size_t i = 0; i < styles.size(); ++i) {
    const Text name = CleanTitleForFileName(styles[i].name);
    styles[i].name = name.empty() ? name : NumberText(i + 1) + "_" + name;
  }
  return Each(std::move(styles), FullSize);
}

}  // namespace

void ScrapeEpetItem(ItemDownload& item) {
  const Text page = item.ReadPage("E宠", {.via = Via::kWebRequest, .plainAtLast = true});
  const Text id = Piece(UpTo(item.link(), "?"), "epet.com/", ".");
  const Text number = ArticleNumberOfId(id, kArticleDigits);
  item.Name({.title = Remove(UpTo(TitleOf(page), "_【"), "E宠商城"),
             .id = id,
             .articleNumber = number,
             .productCode = number});
  if (item.Begin(Kind::kMain)) {
    item.SaveVideo(GetTextBetween(page, "_ITEMVIDEO = '", "'"), id + "_A.mp4");
    const Text gallery = Piece(page, "oborder\"", "</ul>");
    item.SaveMain(Each(Pieces(gallery, "smallImage: '", "'"), FullSize));
  }
  if (item.Begin(Kind::kSku)) item.SaveSku(Styles(page), {.asNamed = true});
  if (item.Begin(Kind::kDetail)) {
    const Text html = Remove(Piece(page, "imgdetail\">", "<br /></div>"), "\\");
    item.SavePicturesOf(Replace(html, "src0=", "src=", Letters::kAnyCase));
  }
}

}  // namespace vantorel
