#include "sites/taobao/late_facts.h"

#include "browser/late_parts.h"
#include "item/page_parts.h"
#include "sites/taobao/data_pages.h"

namespace vantorel {
namespace {

const LatePart kTaobaoDescription{"详情", {"#imageTextInfo-content"}};
const LatePart kAliExpressDescription{"详情",
                                      {"#product-description", "[class*='product-description']"}};
const LatePart kAliExpressSkus{
    "属性图",
    {"[class*='sku-item--image']"},
    "[class*='sku-item--'], [class*='price--current'], #product-description :is(p, img)"};

// A GIF may be the spinner that stands in for the description.
bool HasPhotos(const Text& html) { return ContainsAny(html, {".jpg", ".jpeg", ".png", ".webp"}); }

}  // namespace

void AddLateFacts(ItemDownload& item, ItemFacts& facts, bool cameFromBrowser) {
  if (facts.lateLayout == LateLayout::kNone) return;
  const bool isAliExpress = facts.lateLayout == LateLayout::kAliExpress;
  const bool description =
      KindOf(Kind::kDetail).wanted() && (cameFromBrowser || !HasPhotos(facts.descriptionHtml));
  const bool skus =
      isAliExpress && KindOf(Kind::kSku).wanted() && (cameFromBrowser || facts.skuValues.empty());
  std::vector<LatePart> wanted;
  if (description) wanted.push_back(isAliExpress ? kAliExpressDescription : kTaobaoDescription);
  if (skus) wanted.push_back(kAliExpressSkus);
  if (wanted.empty()) return;
  if (description) facts.descriptionHtml.clear();
  item.verdict()
      .Recognise();  // by its data, also where the description has no picture or never comes

  const LateParts late = WaitForLateParts(item, item.link(), wanted);
  const std::optional<Text>&first = late.html.front(), &last = late.html.back();
  if (description && first) facts.descriptionHtml = ShownDescription(*first);
  if (skus && last && !last->empty()) facts.skuValues = ShownAliExpressValues(*last);
  if (isAliExpress) {
    const ItemFacts shown = AliExpressFacts(late.page);
    facts.shop = FirstNotEmpty({facts.shop, shown.shop});
    facts.price = FirstNotEmpty({facts.price, shown.price});
  }
}

}  // namespace vantorel
