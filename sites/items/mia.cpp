// 蜜芽
#include "item/item_download.h"
#include "item/page_parts.h"
#include "toolkit/elements.h"
#include "toolkit/regex.h"

namespace vantorel {
namespace {

// Up to the heading of the next part, which is a picture too. Those of the description load late.
Text Description(ItemDownload& item, TextView page) {
  const Text whole = item.Behind(page, "alt=\"商品详情\"/></div>");
  constexpr TextView kHeading =
      R"((<div[^>]*>\s*<img(?![^>]*data-src)[^>]*alt=["'][一-龥]+["']\s*/>\s*</div>))";
  return UpTo(whole, FirstMatch(whole, kHeading));
}

}  // namespace

void ScrapeMiaItem(ItemDownload& item) {
  const Text page = item.ReadPage("蜜芽");
  item.Name(NamedByTitle(Remove(TitleOf(page), "-蜜芽")));
  if (item.Begin(Kind::kMain)) {
    const Text gallery = AsWrittenOn(page, "class=\"small\">");
    const Text last = FromLast(Replace(page, AsWrittenOn(page, "big rel\">"), gallery), gallery);
    item.SaveMain(Each(PictureAddresses(item.Behind(last, gallery)), WithHttp));
  }
  if (item.Begin(Kind::kSku)) {
    constexpr TextView kColors = "color_list\">";
    const Text colors = Remove(item.Inside(FromLast(page, kColors), kColors), "\\");
    item.SaveSku(Each(PicturesWith(colors, "<img", {"alt"}), WithHttp), kShrunkJpgSkus);
  }
  if (item.Begin(Kind::kDetail)) {
    item.SaveDescription(Description(item, page),
                         {.rewrites = kPlainRewrites, .isPicture = HasPictureEnding});
  }
}

}  // namespace vantorel
