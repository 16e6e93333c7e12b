// 行云全球汇
#include "item/item_download.h"
#include "sites/items/sku_data.h"

namespace vantorel {
namespace {

std::vector<PictureToSave> SkusOnPage(TextView page) {
  const Text list = Remove(GetTextBetween(page, "standard-box\">", "</ul>"), "\\");
  return NamedPictures(list, "<img src=\"", {"<i>", "</i>"});
}

}  // namespace

void ScrapeXyb2bItem(ItemDownload& item) {
  const Text page = item.ReadPage("行云全球汇", {.via = Via::kWebRequest});
  item.Name(NamedByTitle(Remove(TitleOf(page), "行云全球汇 - ")));
  if (item.Begin(Kind::kMain)) {
    const Text gallery = Piece(page, "picBoxUl\">", "</ul>");
    item.SaveMain(WithoutParts(Addresses(gallery, "src=\""), {"_400_400", "_thumb"}));
  }
  if (item.Begin(Kind::kSku)) {
    item.SaveSku(TitleOf(page).empty() ? SkusInPicData(page) : SkusOnPage(page), kShrunkJpgSkus);
  }
  if (item.Begin(Kind::kDetail)) {
    constexpr Rewrite kEditorPath[] = {
        {"http://www.xyb2b.com/Public/Lib/ueditor/php/../../../",
         "/Public/Lib/ueditor/php/../../../"},
        {"/Public/Lib/ueditor/php/../../../", "http://www.xyb2b.com/Public/"}};
    const Text html = Rewritten(Piece(page, "goodsDetailsContent\">", "</div>"), kPlainRewrites);
    item.SaveDescription(html, {.rewrites = kEditorPath, .isPicture = HasPictureEnding});
  }
}

}  // namespace vantorel
