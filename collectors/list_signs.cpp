#include "collectors/list_signs.h"

#include <algorithm>

#include "toolkit/html.h"
#include "toolkit/json.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

bool SaysNothingFound(TextView page) {
  constexpr size_t kSentence = 120;
  const Text words = StripHtmlTags(RemoveElements(page, "<script", "</script>"));
  // "没有找到该页面" is about something else.
  const auto namesEntries = [](const Text& rest) {
    return ContainsAny(rest.substr(0, kSentence),
                       {"宝贝", "商品", "产品", "结果", "图片", "素材", "相关", "符合", "相關"});
  };
  for (const TextView none : {"没有找到", "没找到", "未找到", "找不到", "没有搜", "暂无", "查無"}) {
    if (std::ranges::any_of(Pieces(words, none), namesEntries)) return true;
  }
  return ContainsAny(words, {"no results", "no matching", "not match any", "no products"});
}

bool HoldsEntries(const Json& value) {
  const std::vector<Json> items = value.items();
  return value.IsList() ? !items.empty() : std::ranges::any_of(items, HoldsEntries);
}

}  // namespace

Trouble WhyNoEntriesOn(const Page& page, const Sign& sign, TextView listTitle) {
  const bool hasTitle = !listTitle.empty() && TitleOf(page.text) == listTitle;
  // The list's title may hold any word: "限流器 - 商品搜索".
  const Trouble why = WhyNothingOn(
      hasTitle ? Page{Replace(page.text, listTitle, "列表"), page.trouble, page.url} : page);
  // A refusal may come within the frame: {"success":false,"products":[]}.
  if (page.failed() || why == Trouble::kBusy || IsErrorInJson(page.text)) return why;
  if (IsCutJson(page.text)) return Trouble::kNoConnection;
  if (sign.IsOn(page.text)) return Trouble::kNone;
  if (why == Trouble::kLoginNeeded) return why;
  return hasTitle || SaysNothingFound(page.text) ? Trouble::kNone : why;
}

Trouble OrNotOffered(Trouble why) {
  return why == Trouble::kNotRecognised || why == Trouble::kGone ? Trouble::kNotOffered : why;
}

Sign OrEmptyJson(Sign sign) {
  return [sign = std::move(sign)](const Text& reply) {
    return sign.IsOn(reply) || (IsOrderlyJson(reply) && !HoldsEntries(Json::OfReply(reply)));
  };
}

}  // namespace vantorel
