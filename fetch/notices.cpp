#include "fetch/notices.h"

#include <algorithm>

#include "toolkit/html.h"
#include "toolkit/regex.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using Words = std::initializer_list<TextView>;

// One of the first words, and behind it, in the same sentence or the next, one of the others.
bool StandTogether(TextView text, Words first, Words behind) {
  constexpr size_t kSentence = 100;
  return std::ranges::any_of(first, [&](TextView word) {
    for (size_t at = 0; (at = Find(text, word, at, Letters::kAnyCase)) != kNotFound;) {
      at += word.size();
      if (ContainsAny(text.substr(at, kSentence), behind)) return true;
    }
    return false;
  });
}

}  // namespace

bool HasTitleOfNotice(TextView page) {
  return ContainsAny(TitleOf(page),
                     {"提示", "公告", "错误", "出错", "抱歉", "error", "sorry", "notice"});
}

bool HasWordsOfBusySite(TextView words) {
  return ContainsAny(words, {"繁忙",
                             "太忙",
                             "稍后再试",
                             "稍后重试",
                             "稍候再试",
                             "频繁",
                             "太快",
                             "开小差",
                             "限流",
                             "挤爆",
                             "维护中",
                             "系统维护",
                             "系统异常",
                             "系统错误",
                             "服务异常",
                             "is busy",
                             "too busy",
                             "system busy",
                             "server busy",
                             "too many requests",
                             "try again later",
                             "unavailable",
                             "bad gateway",
                             "rate limit",
                             "server error"});
}

bool AsksToSlide(TextView page) {
  return StandTogether(page, {"滑动", "拖动", "滑块", "依次点击"},
                       {"完成拼图", "填充拼图", "补全拼图", "上方拼图", "下方拼图", "完成验证",
                        "进行验证", "到最右", "到右侧"}) ||
         ContainsAny(page, {"slide to verify", "slide to complete"});
}

bool AsksToScan(TextView words) {
  return !FirstMatch(words, "((?:扫码|扫一扫|二维码)[，,]?(?:安全|快速|快捷|即可)?登[录陆])")
              .empty();
}

bool AsksToComeBack(const Page& page) {
  const Words kTrouble = {"繁忙",
                          "太忙",
                          "频繁",
                          "太快",
                          "限流",
                          "挤爆",
                          "开小差",
                          "系统异常",
                          "服务异常",
                          "系统维护",
                          "too busy",
                          "is busy",
                          "too many requests",
                          "unavailable"};
  const Words kRequest = {"稍后", "稍候", "再试", "重试", "无法", "again", "later"};
  // 1688 refuses a visitor there whom no slider lets in.
  if (ContainsAny(page.url, {"bsop-punish", "deny_pc"})) return true;
  const Text words = StripHtmlTags(RemoveElements(MarkupOf(page.text), "<title", "</title>"));
  return StandTogether(words, kTrouble, kRequest) || StandTogether(words, kRequest, kTrouble);
}

bool AsksForLogin(TextView page) { return ContainsAny(MarkupOf(page), {"验证一下", "前往登录"}); }

bool SaysItemIsGone(const Page& page) {
  // JD leads from an item that is gone to its home page.
  return ContainsAny(page.text, {"您要访问的页面不存在", "您查看的宝贝不存在",
                                 "您查看的商品找不到了", "此商品不存在"}) ||
         !FirstMatch(page.url, R"((//www\.jd\.\w+/\?d(?:[&#]|$)))").empty();
}

bool SaysShopIsGone(const Page& page) {
  return Contains(page.url, "/wrongpage.html") ||
         ContainsAny(page.text, {"没有找到相应的店铺信息", "抱歉，未找到页面"});
}

}  // namespace vantorel
