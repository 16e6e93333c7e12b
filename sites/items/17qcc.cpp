// 青创网
#include "item/item_download.h"
#include "toolkit/names.h"

namespace vantorel {
namespace {

Text FullSize(const Text& thumbnail) {
  return WithoutQuery(Replace(thumbnail, "_80x80", "_800x800"));
}

std::vector<PictureToSave> Colours(TextView page) {
  const Text list = Remove(Piece(page, "class=\"pro_color", "</ul>"), "\\");
  std::vector<PictureToSave> colours = NamedPictures(list, "src=\"", {"<span>", "</span>"});
  for (PictureToSave& colour : colours) colour.name = DecodeHexEntities(colour.name);
  return Each(std::move(colours), FullSize);
}

Text Description(TextView page) {
  const Text html = Remove(UpTo(AfterLast(page, "pro_img\">"), "</div>"), "\\");
  return Replace(WithoutPlaceholder(html, "/images/loading_s.gif"),
                 "lazyload=", "src=", Letters::kAnyCase);
}

}  // namespace

void Scrape17qccItem(ItemDownload& item) {
  const Text page = item.ReadPage("17qcc", {.via = Via::kWebRequest, .plainAtLast = true});
  const Text number = RemoveLineBreaks(GetTextBetween(page, "产品货号：", "</"));
  item.Name({.title = Remove(UpTo(DecodeHexEntities(TitleOf(page)), " - "), "青创网"),
             .id = Piece(UpTo(item.link(), "?"), "/item/", "."),
             .articleNumber = number,
             .productCode = CleanTitleForFileName(number)});
  if (item.Begin(Kind::kMain)) {
    const Text gallery = Piece(page, "thumb_box\">", "</ul>");
    item.SaveMain(Without(Each(Pieces(gallery, "src=\"", "\""), FullSize), "blank.png"));
  }
  if (item.Begin(Kind::kSku)) item.SaveSku(Colours(page));
  if (item.Begin(Kind::kDetail)) item.SavePicturesOf(Description(page));
}

}  // namespace vantorel
