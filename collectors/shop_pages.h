// The list pages of Taobao, Tmall and AliExpress shops, as the whole-shop, category and
// list-page windows all read them: past logins and checks, for which the user is asked. A page
// whose login or check he did not pass comes back with Trouble::kLoginNeeded. For workers.
#pragma once

#include "browser/ask_browser.h"
#include "collectors/link_run.h"

namespace vantorel {

// AskBrowser's answer as a page; Trouble::kTimeOver when there is none.
Page BrowserPage(WantedPage wanted, const PageRequest& request);

// The items of the sort list of the whole-shop and category windows, and the sites' codes for them.
inline const std::vector<Text> kShopSortLabels = {"综合排序",     "销量从高到低", "人气、口碑排序",
                                                  "新品从高到低", "收藏从高到低", "价格从高到低",
                                                  "价格从低到高"};
inline const SortCodes kTaobaoSorts = {"default",      "hotsell_desc", "coefp_desc", "newOn_desc",
                                       "hotkeep_desc", "price_desc",   "price_asc"};
inline const SortCodes kTmallSorts = {"default",      "hotsell_desc", "koubei",   "newOn_desc",
                                      "hotkeep_desc", "price_desc",   "price_asc"};
inline const SortCodes kAliExpressSorts = {"orders_desc", "orders_desc", "orders_desc", "new_desc",
                                           "orders_desc", "price_desc",  "price_asc"};

// Taobao, Jiyoujia and Tmall

// What stands in front of an item's id in its link, behind "http://".
inline constexpr TextView kTaobaoItemStem = "item.taobao.com/item.htm?id=";
inline constexpr TextView kTmallItemStem = "detail.tmall.com/item.htm?id=";
inline constexpr TextView kTmallHkItemStem = "detail.tmall.hk/hk/item.htm?id=";
TextView ItemStemAt(TextView site);  // of the site that the shop is on
// In every page of the shop itself, also where the items are loaded later.
inline constexpr TextView kShopWidget = "data-widgetid=";
// The class of the "1/12" above a Tmall list.
inline constexpr TextView kTmallPageBar = "ui-page-s-len";
// Where its list comes from. Pages name it with the fields that it wants.
inline constexpr TextView kShopListPath = "/i/asynSearch.htm?";
// In the reply from there when the shop's list can be had from its plain pages only.
inline constexpr TextView kRenderError = "default render error";

// The frame of a shop's list, in Taobao's layout or in Tmall's.
bool IsShopList(const Text& page);

struct TaobaoReading {
  WantedPage check = WantedPage::kTaobaoCheck;  // the window of the first check
  int checks = 3;                               // the user is shown so many in a row, at most
  int tries = 3;                                // while nothing comes
  bool clearsCookies = false;                   // of visits, before each check; logins stay
  bool logsIn = true;  // a login page opens the shop in the browser, for the user to log in
  Text headers;
};
// Puts the shop's own home in place of an address that only leads there. Where it stays, the page
// tells why.
Page FollowToShop(Text& address);
// A page of a shop for which the user may have to log in. He is not asked where that can't help, as
// at a site that is dead; the page then tells why.
Page ShopPageInBrowser(WantedPage wanted, const Text& url);
bool IsShopOutOfReach(const Page& page);
Page ReadTaobaoPage(const Text& url, const TaobaoReading& how = {});
// Opens a page of the shop in the browser and gathers the list that its scripts draw. Where it has
// an older one in place of that, the page comes back.
std::optional<Page> WalkTaobaoCards(LinkRun& run, const Text& list);
// 淘宝联盟's search interface, which has "pageList":null where nothing is found.
inline const Sign kAlimamaResults = OrEmptyJson(EmptyListAt("pageList"));

// A shop calls its page number "pageNo" or "pageNum", and its pages tell which.
class PageField {
 public:
  PageField(TextView likely, TextView other) : name_(likely), other_(other) {}
  Text For(int number) const { return name_ + "=" + NumberText(number); }
  // Changes to the other name, for good, when a page of the list does not mention this one.
  void Learn(const Page& page);

 private:
  Text name_, other_;
};

// Every item that the text links to, as a link on Taobao's item host.
Links TaobaoLinks(TextView text);
// Of a list in Taobao's layout or in Tmall's; at least 1.
int ShopPageTotal(TextView page);
// What stands between the two page bars of a Tmall list; what follows them is recommended only.
Text TmallList(TextView page);
Links TmallLinks(TextView page, TextView itemStem);

// AliExpress

// By its entries, its frame or its page bar.
bool IsAliExpressList(const Text& page);
Page ReadAliExpressPage(const Text& url);
// The list that the scripts of a store's page draw, by the numbers of the store and, unless it is
// empty, of one of its groups.
void WalkAliExpressCards(LinkRun& run, const Text& store, const Text& group = {});
int AliExpressPageTotal(TextView page);  // at least 1
Links AliExpressLinks(TextView page);

}  // namespace vantorel
