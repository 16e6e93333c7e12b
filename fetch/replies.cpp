#include "fetch/replies.h"

#include <algorithm>

#include "fetch/json_replies.h"
#include "fetch/notices.h"
#include "toolkit/html.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// A page that only redirects, or only shows a notice, has fewer bytes than this.
constexpr size_t kTinyPage = 20'000;
constexpr size_t kFewWords = 400;

bool NamesLoginOrCheck(TextView address) {
  return ContainsAny(address, {"//login.", "//passport.", "//signin.", "//safe.", "/login",
                               "mini_login", "/xlogin", "/signin", "_____tmd_____", "//sec.taobao.",
                               "verification", "captcha", "risk_handler", "privatedomain"});
}

// What a visitor reads on a tiny page.
Text WordsOn(TextView page) { return StripHtmlTags(MarkupOf(page)); }

// <script>location.href='https://passport.jd.com/…'</script>, the same as a <meta> refresh,
// and {"url":"https://login.taobao.com/…"}.
bool LeadsToLoginOrCheck(TextView page, TextView title) {
  if (page.size() >= kTinyPage) return false;
  // The page behind a shared link is a tiny redirect too, but to an item.
  const Text next = Piece(page, "var url = '", "'");
  if (!next.empty() && !NamesLoginOrCheck(UpTo(next, "?"))) return false;
  if (title.empty() && ContainsAny(page, {"x5secdata", "_____tmd_____", "/query.htm?"})) {
    return true;
  }
  if (Contains(page, "<img", Letters::kAnyCase) || WordsOn(page).size() > kFewWords) return false;
  if (title.empty() && ContainsAny(page, {"login-form", "滑动", "滑块"})) return true;
  if (title.empty() && NamesLoginOrCheck(Piece(RemoveBlanks(Remove(page, "\\")), "url\":\"", "\"")))
    return true;
  return ContainsAny(page, {"location", "refresh"}) && NamesLoginOrCheck(Remove(page, "\\"));
}

// What no other page has, however long it is, and no other dialog.
bool HasSignOfCheck(TextView page) {
  return ContainsAny(
             page, {"id=\"fm-login-id\"", "checkcodeImg", "SecurityMatrix", "_____tmd_____/verify",
                    "滑动验证", "按住滑块", "拖动下方滑块", "咱是正常人", "网络环境有异常",
                    "Please input captcha", "/errors/validateCaptcha", "rgv587_",
                    "FAIL_SYS_USER_VALIDATE", "\"needLogin\":true"}) ||
         AsksToSlide(page);
}

// "系统繁忙，请稍后再试", as a page or in JSON.
bool SaysBusy(TextView page, TextView title) {
  if (HasWordsOfBusySite(title)) return true;
  if (page.size() >= kTinyPage) return false;
  const Text words = WordsOn(page);
  return words.size() <= kFewWords && HasWordsOfBusySite(words);
}

// As a notice is: a page of its own with a logo or two.
bool IsPageWithFewPictures(TextView reply) {
  constexpr size_t kMostLogos = 2;
  return ContainsAny(reply, {"<html", "<title", "<body"}) &&
         CountOccurrences(reply, "<img") <= kMostLogos;
}

}  // namespace

Sign::Sign(std::initializer_list<TextView> anyOf)
    : test_([words = std::vector<Text>(anyOf.begin(), anyOf.end())](const Text& reply) {
        return std::ranges::any_of(
            words, [&](const Text& word) { return Contains(reply, word, Letters::kAnyCase); });
      }) {}

bool IsBareMarkup(const Text& reply) {
  if (!Contains(reply, "<") || IsJson(reply)) return false;
  const bool hasPhotos = ContainsAny(reply, {".jpg", ".jpeg"});
  // A seller may write "请勿频繁清洗".
  if (hasPhotos && !IsPageWithFewPictures(reply) && !IsLoginOrCheck({reply})) return true;
  if (HasTitleOfNotice(reply)) return false;
  // One with photos is a description, also where its title is "验证机" or "A404".
  const Trouble said = WhyNothingOn({reply});
  if (said != Trouble::kNotRecognised) return hasPhotos && said != Trouble::kBusy;
  return ContainsAny(reply, {"<img"}) || !ContainsAny(reply, {"<title", "<html", "<script"});
}

bool IsFragment(const Text& reply) {
  const bool isNotice =
      IsPageWithFewPictures(reply) && !Trim(RemoveLineBreaks(StripHtmlTags(reply))).empty();
  return !isNotice && IsBareMarkup(reply);
}

Page Known(Page page, const Sign& sign) {
  if (!page.failed() && sign.IsOn(page.text)) return page;
  return {.trouble = WhyNothingOn(page), .url = std::move(page.url)};
}

Trouble WhyNothingOn(const Page& page) {
  if (page.failed()) return page.trouble;
  if (IsLoginOrCheck(page)) return Trouble::kLoginNeeded;
  const Text title = TitleOf(page.text);
  if (ContainsAny(title, {"404", "not found", "不存在", "找不到", "已下架"})) return Trouble::kGone;
  return SaysBusy(page.text, title) ? Trouble::kBusy : Trouble::kNotRecognised;
}

bool IsLoginOrCheck(const Page& page) {
  if (page.trouble == Trouble::kLoginNeeded || NamesLoginOrCheck(UpTo(page.url, "?"))) return true;
  const Text& text = page.text;
  const Text title = Trim(TitleOf(text));
  // "The Best Value Online" is AliExpress' home page, which it sends in place of its check.
  if (title == "X5" ||
      ContainsAny(title, {"登录", "登陆", "登入", "验证", "访问受限", "访问被拒绝", "captcha",
                          "security-X5", "sign in", "log in", "login", "robot check",
                          "The Best Value Online", "Pardon Our Interruption"})) {
    return true;
  }
  const bool asksForPassword = ContainsAny(text, {"type=\"password\"", "快速登录"});
  return (asksForPassword && Contains(text, "login-form")) || HasSignOfCheck(text) ||
         Contains(text, "拖动滑块") || LeadsToLoginOrCheck(text, title);
}

bool MayBeLoginOrCheck(const Page& page) {
  return IsLoginOrCheck(page) ||
         ContainsAny(page.text, {"登录</", "login-form", "快速登录", "滑动", "滑块", "机器人",
                                 "The Best Value Online"});
}

bool IsLayerOfLoginOrCheck(TextView layer) {
  return Contains(layer, "type=\"password\"") || HasSignOfCheck(layer);
}

}  // namespace vantorel
