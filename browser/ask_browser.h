// "Give me this page": pages that only a browser gets, or only a user who has logged in or
// passed the site's check. For workers, who wait for the answer:
//
//   const auto page = AskBrowser(WantedPage::kMemberPage, {.url = shop + "/page/offerlist.htm"});
//   if (!page) return;  // the user closed the window, pressed stop, or the time was over
//
// A tool that needs such a page before it can collect links does both in one job:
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

#include "fetch/replies.h"

namespace vantorel {

enum class WantedPage {
  kTaobaoShop,        // a Taobao or Tmall shop's list of items
  kTaobaoCategories,  // the categories of a Taobao shop
  kTaobaoCheck,       // any page of a shop, behind a check
  kCaptcha,           // any page at all, behind a captcha that the user has half a minute for
  kSellerItems,       // a list of a seller's items, behind a check
  kMemberPage,        // any page of 1688 that may want a login
  kAlibabaItem,       // an item of Alibaba's international site
  kVideoPage,         // a 1688 item with its video
  kItemToJudge,       // an item of Taobao, Tmall or AliExpress, or a notice that it is gone
  kAliExpressItem,
  kTmallItem,
  kYhdItem,
  kItem,       // of any other site; this and kYhdItem are asked for through item_reader.h
  kRendered,   // any page after its scripts have run; the window is never shown
  kWeiboHome,  // Weibo's home page of a user who has logged in
  kQqSpace,    // the same for QQ
};

struct PageRequest {
  Text url;
  // The address of a check that the site's reply has named; it is opened first. One on a foreign
  // host is ignored (IsCheckAddress): `url` is opened then, and leads to the check by itself.
  Text check = {};
  // kRendered: the page is handed over once it holds this text, or when the time is over.
  Text until = {};
  // kItem, kYhdItem: why a page is not the item's; kNone for the item's own.
  std::function<Trouble(const Page& page)> troubleOn = {};
  // A plain read has met a login or check. The user is then also shown a page that is known neither
  // as the wanted one nor as a login, unless it says why it is another: "404".
  bool isBarred = false;
  // A wait before the page is first looked at, where nothing on it tells that it is complete.
  std::chrono::milliseconds headStart{};
};

// The page's HTML as the browser holds it. When the user closes the window or the time is over (a
// person has 5 minutes, a page 30 seconds), the rule's `otherwise` says what comes back: nothing,
// or whatever is shown then, which may be a login. So check the page for what you need. Nothing
// comes back, at once, when the job winds down (worker.h), or when the user has refused a login of
// the site in this job before (patience.h).
std::optional<Text> AskBrowser(WantedPage wanted, const PageRequest& request);

}  // namespace vantorel
