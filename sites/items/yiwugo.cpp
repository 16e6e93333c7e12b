// 义乌购 and 托尼斯, whose pages are asked for and described alike.
#include "item/item_download.h"
#include "toolkit/names.h"

namespace vantorel {
namespace {

Text ReadProductPage(ItemDownload& item) {
  return item.ReadPage("", {.headers = kScriptRequestHeaders, .tries = 1});
}

void NameProduct(ItemDownload& item, Text title, Text id, const Text& number) {
  item.Name({.title = std::move(title),
             .id = std::move(id),
             .articleNumber = number,
             .productCode = CleanTitleForFileName(number)});
}

void SaveProductDescription(ItemDownload& item, Text html) {
  if (!item.Begin(Kind::kDetail)) return;
  item.SaveDescription(std::move(html), {.rewrites = kSchemeRewrites.last(1), .address = WithHttp});
}

std::vector<PictureToSave> TooniesColours(TextView page) {
  const Text list = Remove(GetTextBetween(page, "color-group\">", "</div>"), "\\");
  return Each(NamedPictures(list, ":url(", {"title=\"", "\"", NameCut::kInFront}, ")"),
              [](const Text& thumbnail) {
                return WholeAddress(Remove(thumbnail, "_500x500.jpg", Letters::kAnyCase));
              });
}

}  // namespace

void ScrapeTooniesItem(ItemDownload& item) {
  const Text page = ReadProductPage(item);
  NameProduct(item, Remove(Remove(TitleOf(page), "托尼斯-"), "托尼斯"),
              UpTo(Split(item.link(), "/").back(), "?"), GetTextBetween(page, "<li>编码 ：", "</"));
  if (item.Begin(Kind::kMain)) {
    const Text strip = GetTextBetween(page, "breviary-view\">", "</ul>");
    item.SaveMain(WithoutParts(GalleryAddresses(strip, " src=\""), {"_800x800.jpg"}));
  }
  if (item.Begin(Kind::kSku)) item.SaveSku(TooniesColours(page), {.shrunk = true, .asNamed = true});
  const Text html = GetTextBetween(page, "oDetails = '", "';");
  SaveProductDescription(item, RemoveElements(html, " title=\"", "\"", Letters::kExact));
}

void ScrapeYiwugoItem(ItemDownload& item) {
  const Text page = ReadProductPage(item);
  const Text id = UpTo(Split(item.link(), "/").back(), ".");
  NameProduct(item, Remove(Remove(TitleOf(page), "_义乌购"), "义乌购"), id, "NA" + id);
  if (item.Begin(Kind::kMain)) {
    const Text strip = GetTextBetween(page, "view_img_bord center\">", "</div>");
    item.SaveMain(GalleryAddresses(strip, " ytimg=\""));
  }
  SaveProductDescription(item, GetTextBetween(page, "pro_info_text\">", "</div>"));
}

}  // namespace vantorel
