// 91家纺
#include "item/item_download.h"
#include "item/page_parts.h"
#include "toolkit/escapes.h"

namespace vantorel {
namespace {

constexpr TextView kSiteName = "91家纺网";

// The address of a thumbnail, in an <img> or a style, is that of its picture with the size behind
// it.
std::vector<PictureToSave> PicturesOfThumbnails(TextView html, TextView size) {
  std::vector<PictureToSave> pictures;
  for (const ListedTag& thumbnail : TagsWith(html, size)) {
    const Text address = UpTo(Replace(DecodeEntities(thumbnail.tag), "'", "\""), size);
    pictures.push_back({WholeAddress(RemoveBlanks(AfterLast(Replace(address, "url(", "\""), "\""))),
                        UnescapeIfUnicode(thumbnail.NameIn({"title"}))});
  }
  return pictures;
}

Text Description(ItemDownload& item, TextView page) {
  const Text whole = Remove(page, "<div style=\"clear:both;\"></div>");
  return FirstNotEmpty({item.Inside(whole, "\"desc\">", "</div"),
                        item.Inside(whole, "goods_info_content_main\">", "</div")});
}

}  // namespace

void Scrape91jfItem(ItemDownload& item) {
  const Text page = item.ReadPage(kSiteName, {.via = Via::kWebRequest});
  const Text title =
      FirstNotEmpty({GetTextBetween(page, "yahei;color:#000;\" title=\"", "\""), TitleOf(page)});
  item.Name(NamedByTitle(Remove(UpTo(title, "- " + Text(kSiteName)), kSiteName)));
  if (item.Begin(Kind::kMain)) {
    std::vector<Text> pictures;
    for (const PictureToSave& picture : PicturesOfThumbnails(page, "_60_60.jpg"))
      pictures.push_back(picture.address);
    item.SaveMain(WithoutParts(std::move(pictures), {"_60x60.jpg"}));
  }
  if (item.Begin(Kind::kSku)) {
    const Text colours = GetTextBetween(Replace(page, "</table>", "</dd>"), ">颜色分类", "</dd>");
    item.SaveSku(PicturesOfThumbnails(colours, "_30_30.jpg"), kShrunkJpgSkus);
  }
  if (item.Begin(Kind::kDetail)) {
    item.SaveDescription(Description(item, page),
                         {.rewrites = kPlainRewrites, .isPicture = HasPictureEnding});
  }
}

}  // namespace vantorel
