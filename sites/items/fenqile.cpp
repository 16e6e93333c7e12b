// 分期乐
#include "item/item_download.h"

namespace vantorel {
namespace {

constexpr TextView kAroundDescription = "<!-- 商品详情 -->";

void SaveDescriptionOf(ItemDownload& item, TextView page) {
  if (!Contains(page, " " + Text(kAroundDescription))) return;
  const Text html = GetTextBetween(page, kAroundDescription, kAroundDescription);
  if (html.empty()) item.WriteDescriptionPages({}, {});
  item.SaveDescription(
      Rewritten(WithoutPlaceholder(html, "/res/img/global/1px.png"), kQuoteRewrites),
      {.rewrites = kMissingSchemeRewrites, .isPicture = HasPictureEnding, .behind = "src=\""});
}

}  // namespace

void ScrapeFenqileItem(ItemDownload& item) {
  item.UseLink(Replace(item.link(), "http:", "https:"));
  const Text page = item.ReadPage("分期乐");
  item.Name(NamedByTitle(Remove(UpTo(TitleOf(page), "_分期购物"), "分期乐")));
  if (item.Begin(Kind::kMain)) {
    const Text thumbnails = GetTextBetween(page, "thumb_list\">", "</ul>");
    item.SaveMain(WholeAddresses(Addresses(thumbnails, "src=\"")),
                  {.adjust = [](KindRules& rules) { rules.finishing.widthLimit = 0; }});
  }
  if (item.Begin(Kind::kSku)) {
    const Text colours = GetTextBetween(page, "detail-sel-color", "</ul>");
    item.SaveSku(Each(NamedPictures(colours, "src=\"", {"data-value=\"", "\"", NameCut::kInFront}),
                      [](const Text& address) { return WholeAddress(address); }),
                 {.extension = ".jpg"});
  }
  if (item.Begin(Kind::kDetail)) SaveDescriptionOf(item, page);
}

}  // namespace vantorel
