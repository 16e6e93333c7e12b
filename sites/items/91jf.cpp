// 91家纺
#include "item/item_download.h"
#include "item/page_parts.h"
#include "toolkit/escapes.h"

namespace vantorel {
namespace {

constexpr TextView kSiteName = "91家纺网";

// A thumbnail's address is that of its picture with the size behind it.
std::vector<Text> PicturesOfThumbnails(const Text& block, TextView size) {
  std::vector<Text> pieces = Split(block + " ", size);
  pieces.pop_back();
  return Each(std::move(pieces), [](const Text& piece) {
    const Text address = Remove(AfterLast("\"" + piece, "\""), "background-image: url(");
    return WholeAddress(Remove(RemoveBlanks(address), "\t"));
  });
}

std::vector<PictureToSave> Colours(TextView page) {
  constexpr TextView kSize = "_30_30.jpg";
  const Text list = GetTextBetween(Replace(page, "</table>", "</dd>"), ">颜色分类", "</dd>") + " ";
  const std::vector<Text> addresses = PicturesOfThumbnails(list, kSize);
  // Only the names are right in this list: the addresses stand in front of the size.
  std::vector<PictureToSave> colours =
      NamedPictures(list, kSize, {"title=\"", "\"", NameCut::kEither});
  for (size_t i = 0; i < colours.size(); ++i) {
    colours[i] = {addresses[i], UnescapeIfUnicode(colours[i].name)};
  }
  return colours;
}

Text Description(TextView page) {
  const TextView start = Contains(page, "\"desc\">") ? "\"desc\">" : "goods_info_content_main\">";
  return GetTextBetween(Remove(page, "<div style=\"clear:both;\"></div>"), start, "</div");
}

}  // namespace

void Scrape91jfItem(ItemDownload& item) {
  const Text page = item.ReadPage(kSiteName, {.via = Via::kWebRequest});
  const Text title =
      FirstNotEmpty({GetTextBetween(page, "yahei;color:#000;\" title=\"", "\""), TitleOf(page)});
  item.Name(NamedByTitle(Remove(UpTo(title, "- " + Text(kSiteName)), kSiteName)));
  if (item.Begin(Kind::kMain)) {
    item.SaveMain(WithoutParts(PicturesOfThumbnails(page, "_60_60.jpg"), {"_60x60.jpg"}));
  }
  if (item.Begin(Kind::kSku)) item.SaveSku(Colours(page), kShrunkJpgSkus);
  if (item.Begin(Kind::kDetail)) {
    item.SaveDescription(Description(page),
                         {.rewrites = kPlainRewrites, .isPicture = HasPictureEnding});
  }
}

}  // namespace vantorel
