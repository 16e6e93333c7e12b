#include "browser/browser_rules.h"

#include <algorithm>

#include "browser/site_login.h"
#include "fetch/page_reader.h"
#include "toolkit/html.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

using Words = std::vector<TextView>;

bool HasAny(const Page& page, const Words& words) {
  return std::any_of(words.begin(), words.end(),
                     [&](TextView word) { return Contains(page.text, word, Letters::kAnyCase); });
}

// Attributes stand with or without quotes, as newer and older browsers write them.
// The last two stand on the cards that scripts of newer shops draw.
const Words kShopList = {"?mid=w",    "page-info>",      "page-info\">",
                         "J_TWidget", "cardContainer--", "data-item-id="};
const Words kOffers = {"page-count", "\"thumb\"", "=thumb>", "albumlist.htm"};
// In the head of a page of 1688, until the user has logged in.
const Words kLoginLinks = {"登录</div>", "登录</span>"};

Verdict Wait(bool done) { return done ? Verdict::kDone : Verdict::kWait; }
Verdict Show(bool done) { return done ? Verdict::kDone : Verdict::kShow; }
Verdict Unless(bool isBarred, Verdict other) { return isBarred ? other : Verdict::kLooksRight; }

Verdict JudgeOffers(const Page& page, const PageRequest&) {
  if (HasAny(page, {"\"mediaItems\""})) return Verdict::kDone;
  return Unless(!HasAny(page, kOffers), Verdict::kWait);
}

// What the scripts of an item's page draw from.
bool HoldsAlibabaData(TextView page) {
  return ContainsAny(page,
                     {"\"headImageVO\"", "\"skuBase\"", "originalImageURI", "\"offerImgList\"",
                      "\"mainImage\"", "\"imagePathList\""},
                     Letters::kExact);
}
Verdict JudgeAlibabaItem(const Page& page, Verdict otherwise) {
  if (HoldsAlibabaData(page.text)) return Verdict::kDone;
  return Unless(!HoldsAlibabaItem(page.text), otherwise);
}

Verdict JudgeMemberPage(const Page& page, const PageRequest&) {
  if (HasAny(page, kLoginLinks) || IsLoginOrCheck({page.text})) return Verdict::kShow;
  if (Contains(page.text, "top-nav-bar-box")) return Verdict::kDone;
  return MayBeLoginOrCheck({page.text}) ? Verdict::kShow : Verdict::kReload;
}
Verdict JudgeSellerItems(const Page& page, const PageRequest&) {
  constexpr TextView kCheckPage = "SecurityMatrix";  // stays on it when the check has been passed
  return Wait(
      (Contains(page.text, kCheckPage) && !IsLoginOrCheck({Remove(page.text, kCheckPage)})) ||
      HasAny(page, {"1 of ", "smToken"}));
}

Verdict JudgeItem(const Page& page, const PageRequest& request) {
  const Trouble trouble = request.troubleOn ? request.troubleOn(page) : Trouble::kNotRecognised;
  if (trouble == Trouble::kNone || trouble == Trouble::kGone) return Verdict::kLooksRight;
  return trouble == Trouble::kLoginNeeded ? Verdict::kShow : Verdict::kWait;
}

template <class W>
BrowserWindow& In() {
  return TheWindow<W>();
}

const std::vector<BrowserRule>& Rules() {
  using enum WantedPage;
  using How = BrowserManners;
  static const std::vector<BrowserRule> rules = {
      {kTaobaoShop,
       In<TaobaoLoginWindow>,
       [](auto& page, auto&) { return Wait(HasAny(page, kShopList)); },
       {.isDrawn = true, .otherwise = How::kReadAgain}},
      {kTaobaoCategories,
       In<TaobaoLoginWindow>,
       [](auto& page, auto&) {
         return Wait(HasAny(page, {"所有宝贝</a>"}) || HasAny(page, kShopList));
       },
       {.isDrawn = true, .otherwise = How::kReadAgain}},
      {kTaobaoCheck,
       In<TaobaoLoginWindow>,
       [](auto& page, auto&) {
         return Wait(HasAny(page, {",smSign:", "J_TWidget"}));
       },
       {.otherwise = How::kReadAgain}},

      {kCaptcha,
       In<CaptchaLoginWindow>,
       [](auto& page, auto&) { return Unless(IsLoginOrCheck(page), Verdict::kWait); },
       {.clearsFirst = true, .countsDown = true, .otherwise = How::kShown}},
      {kSellerItems,
       In<CaptchaLoginWindow>,
       JudgeSellerItems,
       {.clearsFirst = true, .otherwise = How::kShown}},

      {kAlibabaItem,
       In<MemberLoginBrowserWindow>,
       JudgeOffers,
       {.clearsFirst = true, .isDrawn = true, .otherwise = How::kShown}},
      {kMemberPage, In<MemberLoginBrowserWindow>, JudgeMemberPage, {.otherwise = How::kShown}},
      {kVideoPage,
       In<MemberLoginBrowserWindow>,
       [](auto& page, auto&) {
         return Contains(page.text, "video") ? Verdict::kDone
                                             : Unless(IsLoginOrCheck(page), Verdict::kShow);
       },
       {.way = MemberLoginPage, .otherwise = How::kShown}},
      {kItemToJudge,
       In<MemberLoginBrowserWindow>,
       [](auto& page, auto&) {
         const bool isLogin = IsLoginOrCheck(page) || Contains(page.text, "type=\"password\"");
         return JudgeAlibabaItem(page, isLogin ? Verdict::kShow : Verdict::kLooksRight);
       },
       {.isDrawn = true, .way = MemberLoginPage, .otherwise = How::kShown}},

      {kAliExpressItem,
       In<AliExpressLoginWindow>,
       [](auto& page, auto&) {
         return Wait(HoldsAlibabaItem(page.text) || Contains(page.text, "ogTitle"));
       },
       {.isDrawn = true, .way = AliExpressLoginPage, .otherwise = How::kShown}},
      {kTmallItem,
       In<ItemPageBrowserWindow>,
       [](auto& page, auto&) { return JudgeAlibabaItem(page, Verdict::kWait); },
       {.seen = How::kAtOnce, .isDrawn = true}},
      {kYhdItem, In<ItemPageVerifyWindow>, JudgeItem, {.isDrawn = true, .otherwise = How::kShown}},
      {kItem, In<ItemPageBrowserWindow>, JudgeItem, {.isDrawn = true, .otherwise = How::kShown}},
      {kRendered,
       In<ShopPageCaptureWindow>,
       [](auto& page, auto& request) {
         return Unless(!Contains(page.text, request.until), Verdict::kWait);
       },
       {.seen = How::kNever, .isDrawn = true, .otherwise = How::kShown}},

      {kWeiboHome, In<WeiboLoginWindow>,
       [](auto& page, auto&) {
         return Show(!HasAny(page, {">登录</a></li>"}) && Contains(page.text, "http:\\/\\/ww"));
       }},
      {kQqSpace, In<QqLoginWindow>,
       [](auto& page, auto&) {
         return Unless(HasAny(page, {"<title>QQ空间-分享生活，留住感动</title>"}), Verdict::kShow);
       }},
  };
  return rules;
}

}  // namespace

const BrowserRule& RuleFor(WantedPage page) {
  return *std::find_if(Rules().begin(), Rules().end(),
                       [&](const BrowserRule& rule) { return rule.page == page; });
}

bool HoldsAlibabaItem(TextView page) {
  // "__ICE_APP_CONTEXT__" is no sign: a page of Taobao without any item has it too.
  return HoldsAlibabaData(page) ||
         ContainsAny(page, {"J_UlThumb", "class=\"thumbnailPic--"}, Letters::kExact);
}

bool IsCheckAddress(TextView check, TextView url) {
  if (!StartsWith(check, "http://") && !StartsWith(check, "https://")) return false;
  // With these characters a browser finds another host than GetUrlHost does:
  // "taobao.com:80@other.com" leads to other.com.
  const std::string authority = GetUrlHost(check, false, true);
  if (authority.find_first_of("@\\\t\r\n") != authority.npos) return false;
  const Text host = GetUrlHost(check);
  if (host == GetUrlHost(url)) return true;
  const Words domains = {".taobao.com",     ".tmall.com", ".tmall.hk",
                         ".jiyoujia.com",   ".1688.com",  ".alibaba.com",
                         ".aliexpress.com", ".jd.com",    ".jd.hk"};
  return std::any_of(domains.begin(), domains.end(),
                     [&](TextView domain) { return EndsWith(host, domain); });
}

}  // namespace vantorel
