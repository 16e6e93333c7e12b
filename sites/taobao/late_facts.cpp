#include "sites/taobao/late_facts.h"

#include "browser/late_parts.h"
#include "browser/patience.h"
#include "item/page_parts.h"
#include "sites/taobao/data_pages.h"

namespace vantorel {
namespace {

const LatePart kTaobaoDescription{{"#imageTextInfo-content"}};
const LatePart kAliExpressDescription{{"#product-description", "[class*='product-description']"}};
const LatePart kAliExpressSkus{
    {"[class*='sku-item--image']"},
    "[class*='sku-item--'], [class*='price--current'], #product-description :is(p, img)"};

// A GIF may be the spinner that stands in for the description.
bool HasPhotos(const Text& html) { return ContainsAny(html, {".jpg", ".jpeg", ".png", ".webp"}); }

void TellMissing(ItemDownload& item, Trouble trouble, const Text& words) {
  item.progress().CountMissing(trouble);
  item.verdict().Explain(trouble, words);
}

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

  Text what = description ? "详情" : "属性图";
  const Patience patience(Patience::kLateParts, item.link());
  if (patience.IsUsedUp()) {
    return TellMissing(item, Trouble::kTimeOver, what + "未读取（前面的宝贝没有等到，不再等待）");
  }
  item.progress().Status("正在等待网页加载" + what + "……");
  const std::optional<LateParts> late = AskBrowserForParts(item.link(), wanted);
  if (!late) return TellMissing(item, Trouble::kTimeOver, what + "未读取（已停止）");

  const std::optional<Text>&first = late->html.front(), &last = late->html.back();
  if (description && first) facts.descriptionHtml = ShownDescription(*first);
  if (skus && last && !last->empty()) facts.skuValues = ShownAliExpressValues(*last);
  if (isAliExpress) {
    const ItemFacts shown = AliExpressFacts(late->page);
    facts.shop = FirstNotEmpty({facts.shop, shown.shop});
    facts.price = FirstNotEmpty({facts.price, shown.price});
  }
  patience.Waited(!late->inVain);
  if (first && last) return;
  if (first) what = "属性图";
  if (late->loginNeeded) {
    return TellMissing(item, Trouble::kLoginNeeded, what + "需要登录或验证");
  }
  TellMissing(item, Trouble::kTimeOver, what + "没有加载出来（等待超时）");
}

}  // namespace vantorel
