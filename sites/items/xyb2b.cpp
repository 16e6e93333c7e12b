// 行云全球汇
#include "item/item_download.h"
#include "item/page_parts.h"
#include "sites/items/sku_data.h"

namespace vantorel {
namespace {

std::vector<PictureToSave> SkusOnPage(TextView page) {
  std::vector<PictureToSave> pictures;
  for (const ListedTag& img :
       TagsWith(InsideOfColours(page, "standard-box\">").value_or(""), "<img"))
    pictures.push_back({WrittenSourceOf(img.tag), WordsIn(img.entry, "<i>")});
  return pictures;
}

}  // namespace

void ScrapeXyb2bItem(ItemDownload& item) {
  const Text page = item.ReadPage("行云全球汇", {.via = Via::kWebRequest});
  item.Name(NamedByTitle(Remove(TitleOf(page), "行云全球汇 - ")));
  if (item.Begin(Kind::kMain)) {
    const Text gallery = item.Inside(page, "picBoxUl\">", kEndOfList);
    item.SaveMain(WithoutParts(PictureAddresses(gallery), {"_400_400", "_thumb"}));
  }
  if (item.Begin(Kind::kSku)) {
    item.SaveSku(TitleOf(page).empty() ? SkusInPicData(page) : SkusOnPage(page), kShrunkJpgSkus);
  }
  if (item.Begin(Kind::kDetail)) {
    constexpr Rewrite kEditorPath[] = {
        {"http://www.xyb2b.com/Public/Lib/ueditor/php/../../../",
         "/Public/Lib/ueditor/php/../../../"},
        {"/Public/Lib/ueditor/php/../../../", "http://www.xyb2b.com/Public/"}};
    const Text html = Rewritten(item.Inside(page, "goodsDetailsContent\">"), kPlainRewrites);
    item.SaveDescription(html, {.rewrites = kEditorPath, .isPicture = HasPictureEnding});
  }
}

}  // namespace vantorel
