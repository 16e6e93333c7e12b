#include "collectors/list_signs.h"

#include <algorithm>

#include "fetch/notices.h"
#include "toolkit/html.h"
#include "toolkit/json.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

bool SaysNothingFound(TextView page) {
  constexpr size_t kSentence = 120;
  const Text words = Remove(StripHtmlTags(RemoveElements(page, "<script", "</script>")), "暂无法");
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
  if (SaysShopIsGone(page)) return Trouble::kGone;
  // A notice may stand within a list's frame, and an empty list may keep one ready for its scripts.
  const bool saysNothingFound = SaysNothingFound(page.text);
  if (!saysNothingFound && AsksToComeBack(page)) return Trouble::kBusy;
  if (sign.IsOn(page.text)) return Trouble::kNone;
  if (why == Trouble::kLoginNeeded || (!saysNothingFound && AsksForLogin(page.text)))
    return Trouble::kLoginNeeded;
  return hasTitle || saysNothingFound ? Trouble::kNone : why;
}

Trouble WhyNoListOn(const Page& page) {
  const Trouble why = WhyNoEntriesOn(page, kNoFrame);
  return why == Trouble::kNone ? Trouble::kNotRecognised : why;
}

bool MayHelpToLogIn(Trouble why) {
  return why == Trouble::kLoginNeeded || why == Trouble::kNotRecognised;
}

bool SaysNextFollows(const Text& page) {
  if (IsJson(page)) return SaysMoreFollows(page);
  const Text markup = MarkupOf(page);
  // The last link in front of the word may also be that of the page before.
  const Text link = AfterLast(UpTo(markup, "下一页"), "<a ");
  const Text address = Trim(AttributeOf("<a " + link, "href"));
  return Contains(markup, "下一页") && !address.empty() && !Contains(link, "</a") &&
         !ContainsAny(link, {"disable", "javascript:"}) && !StartsWith(address, "#");
}

bool SaysLoginShowsMore(const Text& page) {
  // "登录后即可查看" alone may be about a price.
  return ContainsAny(StripHtmlTags(MarkupOf(page)),
                     {"更多商品登录后", "登录后查看更多", "登录后可查看更多", "登录查看更多"});
}

Trouble OrNotOffered(Trouble why) {
  return why == Trouble::kNotRecognised ? Trouble::kNotOffered : why;
}

Sign OrEmptyJson(Sign sign) {
  return [sign = std::move(sign)](const Text& reply) {
    return sign.IsOn(reply) || (IsOrderlyJson(reply) && !HoldsEntries(Json::OfReply(reply)));
  };
}

}  // namespace vantorel
