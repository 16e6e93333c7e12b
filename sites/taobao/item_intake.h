// Getting an item's page from sites that turn strangers away. For the item's worker.
#pragma once

#include "browser/ask_browser.h"
#include "fetch/page_reader.h"
#include "item/item_download.h"

namespace vantorel {

struct AlibabaPage : Page {
  bool isFromBrowser = false;
};

// The item's page as the browser shows it, or the trouble `without`. A batch whose logins stay
// unanswered stops asking.
AlibabaPage AlibabaPageFromBrowser(ItemDownload& item, WantedPage wanted, Trouble without);

// Read plainly, through the relay, or at last in the browser, where the user logs in or passes the
// check. A page that says that the item is gone, or is still such a login, has failed.
AlibabaPage ReadAlibabaPage(ItemDownload& item, WantedPage behindLogin);

}  // namespace vantorel
