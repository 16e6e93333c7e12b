// The page of an item on a site that may put a login or a check in its way: read plainly, and in
// the browser when that doesn't give it. The user sees the window only when he is needed, and the
// download goes on with the page that he reaches. For workers.
//
//   item.UsePage(ReadOrAskUser(item.link(), {.holdsItem = HasGallery}));
#pragma once

#include <vector>

#include "browser/ask_browser.h"
#include "fetch/page_reader.h"

namespace vantorel {

// How a site's pages are told apart, and the ways to an item's page.
struct ItemGate {
  // Tested before `barrier`, since an item's own page may hold a login's words and links too.
  std::function<bool(const Text& page)> holdsItem;
  // The site's logins, checks and pages for items that are gone, beyond those that WhyNothingOn
  // knows. kNone for any other page.
  std::function<Trouble(const Page& page)> barrier;

  // Plain reads, tried in turn until one gives the item. Without any, the link is read as UTF-8.
  std::vector<std::function<Page()>> reads;
  WantedPage inBrowser = WantedPage::kItem;
  bool scriptsFillPage = false;  // the browser is also asked when the page is not recognised
};

// A page without the item comes back empty, with the reason.
Page ReadOrAskUser(const Text& url, const ItemGate& gate);

// One of the words stands in the page's address or title, or the page is a tiny one that only
// leads on to it.
bool IsOrLeadsTo(const Page& page, std::initializer_list<TextView> words);

}  // namespace vantorel
