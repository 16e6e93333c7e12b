#include "collectors/shop_pages.h"

#include <algorithm>

#include "collectors/link_cuts.h"
#include "collectors/lists/list_address.h"
#include "collectors/shop_address.h"
#include "item/page_parts.h"
#include "platform/cookies.h"
#include "platform/server_patience.h"
#include "toolkit/desktop_link.h"
#include "toolkit/elements.h"
#include "toolkit/html.h"
#include "toolkit/json.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

const Page kLoginRefused{.trouble = Trouble::kLoginNeeded};

bool HoldsTaobaoItems(TextView page) {
  return ContainsAny(page, {"item.htm?id=", "item_id\"", "data-id=\\\""}, Letters::kExact);
}

// A page of the shop is no login or check, whatever words its title and its scripts hold.
bool IsBarredAtTaobao(const Page& page) {
  return !HoldsTaobaoItems(page.text) && !Contains(page.text, kShopWidget) &&
         !IsShopList(page.text) && IsLoginOrCheck(page);
}

struct Check {
  Text address;
  bool isCaptcha = false;
};

// Where the reply sends the visitor. Nothing for a login or slider that is a page of its own.
std::optional<Check> CheckNamedBy(const Page& page) {
  constexpr TextView kInScript = "sec.taobao.com/query.htm?";
  const Text inJson = Json::Behind(page.text, "\"url\"").text();
  if (!inJson.empty() && TitleOf(page.text).empty()) {
    return Check{StartsWith(inJson, "//") ? "https:" + inJson : inJson};
  }
  const Text reply = Replace(RemoveBlanks(page.text), "\\/", "/");
  if (!Contains(reply, kInScript)) return std::nullopt;
  return Check{"http://" + (kInScript + UpTo(Piece(reply, kInScript, "\""), "'")), true};
}

// "/i/asynSearch.htm" answers with a script's string, class=\"a\", which a browser takes for a
// page and writes down as class='\"a\"'.
Text AsTheSiteSentIt(TextView shown) {
  return Replace(Replace(shown, "='\\\"", "=\\\""), "\\\"'", "\\\"");
}

// Lists link to the login too, so only a page that is no list can be one.
bool MayHideList(const Page& page, const Sign& list) {
  return !list.IsOn(page.text) && MayBeLoginOrCheck(page) &&
         WhyNoEntriesOn(page, list) != Trouble::kNone;
}

}  // namespace

Page BrowserPage(WantedPage wanted, const PageRequest& request) {
  const std::optional<Text> page = AskBrowser(wanted, request);
  return page ? Page{.text = *page} : Page{.trouble = Trouble::kTimeOver};
}

bool IsShopList(const Text& page) {
  // Style sheets name the classes of the page bars too.
  return !ElementText(page, "page-info").empty() || !ElementText(page, kTmallPageBar).empty() ||
         ContainsAny(Remove(page, "\\"), {"\"J_TItems\"", "\"shop-hesper-bd", "\"no-result"});
}

bool IsShopOutOfReach(const Page& page) {
  return !Contains(page.text, kShopWidget) && !IsShopList(page.text) &&
         !MayHelpToLogIn(WhyNoListOn(page));
}

Page FollowToShop(Text& address) {
  const AnswersWithin patience(kForDeadSites);
  const auto read = [&] {
    Page page = ReadOnce(address, {.encoding = Encoding::kDetected});
    // A login names the page that it will go back to.
    const Text behindLogin = TextOfBytes(PercentDecode(FieldOf(page.url, "redirectURL")));
    for (const Text& link : {behindLogin, page.url}) {
      const Text at = DesktopLink(link);
      // A check may stand at another site.
      const bool isAtHome =
          IsOnDomain(at, {"taobao.com", "tmall.com", "tmall.hk", "jiyoujia.com", "1688.com"});
      if (!isAtHome || !NamesShop(at) || LeadsToShop(at)) continue;
      address = ShopHome(at);
      return Page{};
    }
    page.trouble = WhyNoListOn(page);
    return page;
  };
  const Page page = read();
  if (!page.failed() || !LeadsToShop(address) || !IsLoginOrCheck(page)) return page;
  AskBrowser(WantedPage::kTaobaoShop, {.url = address});
  return read();
}

Page ShopPageInBrowser(WantedPage wanted, const Text& url) {
  const Page sent = ReadUntil("", url, {.encoding = Encoding::kDetected, .tries = 2});
  return IsShopOutOfReach(sent) ? sent : BrowserPage(wanted, {.url = url});
}

Page ReadTaobaoPage(const Text& url, const TaobaoReading& how) {
  const Reading reading{
      .encoding = Encoding::kDetected, .headers = how.headers, .tries = how.tries};
  Page page = ReadUntil("", url, reading);
  if (how.logsIn && IsBarredAtTaobao(page) && !CheckNamedBy(page)) {
    AskBrowser(WantedPage::kTaobaoShop, {.url = ShopHome(url) + "/search.htm?search=y"});
    page = ReadUntil("", url, reading);
  }
  Page shown;
  for (int asked = 0; IsBarredAtTaobao(page); ++asked) {
    if (HoldsTaobaoItems(shown.text)) return shown;  // only the browser is let in
    const std::optional<Check> check = CheckNamedBy(page);
    if (!check || asked == how.checks) return kLoginRefused;
    if (how.clearsCookies) ClearVisitCookies();
    // The captcha window closes by itself on a check that it doesn't know, so any further try
    // takes the window that waits for the user.
    const WantedPage first = check->isCaptcha ? WantedPage::kCaptcha : how.check;
    shown = BrowserPage(asked == 0 ? first : WantedPage::kTaobaoCheck,
                        {.url = url, .check = check->address});
    shown.text = AsTheSiteSentIt(shown.text);
    page = ReadUntil("", url, reading);
  }
  return page;
}

void PageField::Learn(const Page& page) {
  if (HoldsTaobaoItems(page.text) && !Contains(page.text, name_)) name_ = other_;
}

TextView ItemStemAt(TextView site) {
  return IsOnDomain(site, {"tmall.hk"})    ? kTmallHkItemStem
         : IsOnDomain(site, {"tmall.com"}) ? kTmallItemStem
                                           : kTaobaoItemStem;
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

bool IsAliExpressList(const Text& page) {
  return ContainsAny(page, {"pic-rind", "\"items-list", "Page</label>", "ui-pagination-active"});
}

Page ReadAliExpressPage(const Text& url) {
  Page page = ReadUntil("<", url, {.tries = 3});
  if (!MayHideList(page, IsAliExpressList)) return page;
  AskBrowser(WantedPage::kCaptcha, {.url = url});
  page = ReadUntil("<", url, {.tries = 3});
  return MayHideList(page, IsAliExpressList) ? kLoginRefused : page;
}

int AliExpressPageTotal(TextView page) {
  // Style sheets and scripts name the classes of the page bar too.
  const Text body =
      RemoveElements(RemoveElements(page, "<style", "</style>"), "<script", "</script>");
  Text total = CutBetweenFromEnd(body, "Page</label>", "1 of ");
  if (total.empty()) {
    // The number on the last link in front of "next".
    Text bar = Piece(body, "ui-pagination-active", "ui-pagination-next");
    bar = Remove(bar, "<span>...</span>", Letters::kAnyCase);
    total = UpTo(AfterLast(Remove(RemoveBlanks(bar), "\t"), "\">"), "<");
  }
  return std::max(CountOf(Remove(RemoveBlanks(total), "\t")), 1);
}

Links AliExpressLinks(TextView page) {
  Links links;
  for (const ListedTag& item : TagsWith(page, "pic-rind")) {
    const Text address = AttributeOf(item.tag, "href");
    if (Contains(address, ".html")) links.push_back(UpTo(address, ".html") + ".html");
  }
  return links;
}

}  // namespace vantorel
