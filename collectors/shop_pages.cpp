#include "collectors/shop_pages.h"

#include <algorithm>

#include "collectors/link_cuts.h"
#include "collectors/shop_address.h"
#include "platform/cookies.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

const Page kLoginRefused{.trouble = Trouble::kLoginNeeded};

bool HoldsTaobaoItems(TextView page) {
  return ContainsAny(page, {"item.htm?id=", "item_id\":", "data-id=\\\""}, Letters::kExact);
}

// Such a page is no login or check, whatever words its title and its scripts hold.
bool IsOfTaobaoShop(TextView page) { return HoldsTaobaoItems(page) || Contains(page, kShopWidget); }

// The address that such a reply sends the visitor to, which may be empty.
std::optional<Text> CheckDemandedBy(const Page& page, TextView sign) {
  if (IsOfTaobaoShop(page.text)) return std::nullopt;
  const Text reply = RemoveBlanks(page.text);
  if (!Contains(reply, sign)) return std::nullopt;
  const Text address = Replace(Piece(reply, "url\":\"", "\""), "\\/", "/");
  return StartsWith(address, "//") ? "https:" + address : address;
}

bool IsAtTaobaoLogin(const Page& page, TextView sign) {
  return !IsOfTaobaoShop(page.text) && IsLoginOrCheck(page) && !CheckDemandedBy(page, sign) &&
         !Contains(page.text, kCheckPath);
}

// "/i/asynSearch.htm" answers with a script's string, class=\"a\", which a browser takes for a
// page and writes down as class='\"a\"'.
Text AsTheSiteSentIt(TextView shown) {
  return Replace(Replace(shown, "='\\\"", "=\\\""), "\\\"'", "\\\"");
}

bool IsAliExpressCheck(const Page& page) {
  // The first is the site's home page, which it sends in place of a list.
  return ContainsAny(page.text, {"The Best Value Online", "Please input captcha"}) &&
         !Contains(page.text, "pic-rind");
}

}  // namespace

Page BrowserPage(WantedPage wanted, const PageRequest& request) {
  const std::optional<Text> page = AskBrowser(wanted, request);
  return page ? Page{.text = *page} : Page{.trouble = Trouble::kTimeOver};
}

Page ReadTaobaoPage(const Text& url, const TaobaoReading& how) {
  const Reading reading{
      .encoding = Encoding::kDetected, .headers = how.headers, .tries = how.tries};
  Page page = ReadUntil("", url, reading);
  if (how.logsIn && IsAtTaobaoLogin(page, how.sign)) {
    AskBrowser(WantedPage::kTaobaoShop, {.url = ShopHome(url) + "/search.htm?search=y"});
    page = ReadUntil("", url, reading);
    if (IsAtTaobaoLogin(page, how.sign)) return kLoginRefused;
  }
  Page shown;
  for (int asked = 0; const auto check = CheckDemandedBy(page, how.sign); ++asked) {
    if (HoldsTaobaoItems(shown.text)) return shown;  // only the browser is let in
    if (asked == how.checks) return kLoginRefused;
    if (how.clearsCookies) ClearVisitCookies();
    // The captcha window closes by itself on a check that it doesn't know; the other one waits.
    shown = BrowserPage(asked == 0 ? how.check : WantedPage::kTaobaoCheck,
                        {.url = url, .check = *check});
    shown.text = AsTheSiteSentIt(shown.text);
    page = ReadUntil("", url, reading);
  }
  return page;
}

Page ReadAlimamaPage(const Text& url) {
  const Page page = ReadOnce(url, {.encoding = Encoding::kDetected});
  const bool isCheck = CheckDemandedBy(page, kCheckPath) || CheckDemandedBy(page, "_____tmd_____");
  return isCheck ? kLoginRefused : page;
}

void PageField::Learn(const Page& page) {
  if (!page.failed() && !Contains(page.text, name_)) name_ = other_;
}

Links TaobaoLinks(TextView text) {
  return LinksOfIds("http://" + Text(kTaobaoItemStem), NumbersAfter(text, "item.htm?id="));
}

int ShopPageTotal(TextView page) {
  return std::max(PageTotal(page, "page-info"), PageTotal(page, kTmallPageBar));
}

Text TmallList(TextView page) {
  constexpr TextView kLowerBar = "上一页</a>";
  if (!Contains(page, kTmallPageBar) || !Contains(page, kLowerBar)) return Text(page);
  // A whole page names the class in its style sheets too.
  const Text element = Text(kTmallPageBar) + "\">";
  return Piece(page, Contains(page, element) ? element : Text(kTmallPageBar), kLowerBar);
}

Links TmallLinks(TextView page, TextView itemStem) {
  // The links of the list itself have further fields behind the id.
  return LinksOfIds("http://" + Text(itemStem), Pieces(TmallList(page), itemStem, "&"));
}

bool Is1688LoginPage(TextView page) {
  // Lists have a login link in their head too.
  return (ContainsAny(page, {"登录</div>", "登录</span>"}) ||
          ContainsAny(page, {"login-form", "checkcodeImg"}, Letters::kExact)) &&
         !Contains(page, kOfferStem);
}

bool Wants1688Login(const Page& page) {
  return Is1688LoginPage(page.text) || page.trouble == Trouble::kLoginNeeded;
}

Page Read1688PageInBrowser(const Text& url) {
  const Page page = BrowserPage(WantedPage::kMemberPage, {.url = url});
  return Is1688LoginPage(page.text) ? kLoginRefused : page;
}

Page Read1688Page(const Text& url, Via via) {
  const Page page = ReadUntil("", url, {.encoding = Encoding::kDetected, .via = via, .tries = 2});
  return Wants1688Login(page) ? Read1688PageInBrowser(url) : page;
}

int OfferPageTotal(TextView page) { return CountOf(ElementText(page, "page-count")); }

Links OfferLinks(TextView text) {
  return LinksOfIds("http://" + Text(kOfferStem), Pieces(text, kOfferStem, ".html"), ".html");
}

Page ReadAliExpressPage(const Text& url) {
  Page page = ReadUntil("<", url, {.tries = 3});
  if (!IsAliExpressCheck(page)) return page;
  AskBrowser(WantedPage::kCaptcha, {.url = url});
  page = ReadUntil("<", url, {.tries = 3});
  return IsAliExpressCheck(page) ? kLoginRefused : page;
}

int AliExpressPageTotal(TextView page) {
  Text total = Piece(page, "1 of ", "Page</label>");
  if (!Contains(page, "1 of ")) {
    // The number on the last link in front of "next".
    Text bar = Piece(page, "ui-pagination-active", "ui-pagination-next");
    bar = Remove(bar, "<span>...</span>", Letters::kAnyCase);
    total = UpTo(AfterLast(Remove(RemoveBlanks(bar), "\t"), "\">"), "<");
  }
  return std::max(CountOf(Remove(RemoveBlanks(total), "\t")), 1);
}

Links AliExpressLinks(TextView page) {
  Links links = Pieces(Remove(page, "\""), "pic-rind href=", ".html");
  for (Text& link : links) link += ".html";
  return links;
}

}  // namespace vantorel
