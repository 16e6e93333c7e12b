// "Give me this page": pages that only a browser gets, or only a user who has logged in or
// passed the site's check. For workers, who wait for the answer:
//
//   const auto page = AskBrowser(WantedPage::kOfferList, {.url = shop + "/page/offerlist.htm"});
//   if (!page) return;  // the user closed the window, pressed stop, or the time was over
//
// A window that must have a page before it can start its collector does both in one job:
//
//   StartJob([this, url] {
//     if (const auto page = AskBrowser(WantedPage::kTaobaoShop, {.url = url})) Collect(*page);
//   });
//
// Each kind of page has its window (browser_windows.h) and its rule (browser_rules.h). Every
// request gets its own page; those that need the same window follow one another. Where the user
// had to log in, the login is kept: plain reads have it too, also after a restart.
#pragma once

#include <chrono>
#include <functional>
#include <optional>

#include "fetch/trouble.h"
#include "toolkit/text.h"

namespace vantorel {

enum class WantedPage {
  kTaobaoShop,        // a Taobao or Tmall shop's list of items
  kTaobaoCategories,  // the categories of a Taobao shop
  kTaobaoCheck,       // any page of a shop, behind a check
  kCaptcha,           // any page at all, behind a captcha that the user has half a minute for
  kSellerItems,       // a list of a seller's items, behind a check
  kOfferList,         // a 1688 shop's list of offers
  kMemberPage,        // any page of 1688 that may want a login
  kAlibabaItem,       // an item of Alibaba's international site
  kVideoPage,         // a 1688 item with its video
  kItemToJudge,       // an item of Taobao, Tmall or AliExpress, or what stands in its place
  kAliExpressItem,
  kTmallItem,
  kYhdItem,
  kItem,       // of any other site; item_reader.h asks for these two
  kRendered,   // whatever the page's own scripts make of it; nobody is asked
  kWeiboHome,  // Weibo's home page of a user who has logged in
  kQqSpace,    // the same for QQ
};

struct PageRequest {
  Text url;
  // Where the site wants a check to be passed first, as its reply named it. Anything but an
  // address of the sites themselves is ignored, and the page asks for the check by itself.
  Text check = {};
  // kRendered: comes as soon as the page holds this, at the latest when the time is over.
  Text until = {};
  // kItem, kYhdItem: why a page is not the item's, and whether a plain read has met a login or
  // check. Then the user sees whatever else comes in the item's place.
  std::function<Trouble(const Text& page)> troubleOn = {};
  bool isBarred = false;
  // Passes before the first look, for a page that shows no sign of being complete.
  std::chrono::milliseconds headStart{};
};

// The page as the browser writes it down. It may be another one than was wanted: when the user
// closes the window or the time is over (a person has 5 minutes, a page 30 seconds), some kinds
// give what is shown then, so look for what you need. Nothing from the others, and nothing at
// once when the job winds down (worker.h).
std::optional<Text> AskBrowser(WantedPage wanted, const PageRequest& request);

}  // namespace vantorel
