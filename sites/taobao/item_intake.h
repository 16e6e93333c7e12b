// Getting an item's page from sites that turn strangers away. For the item's worker.
#pragma once

#include "browser/ask_browser.h"
#include "fetch/page_reader.h"

namespace vantorel {

// Read plainly, through the relay, or at last in the browser, where the user logs in or passes the
// check. A page that says that the item is gone, or is still such a login, has failed.
Page ReadAlibabaPage(const Text& link, WantedPage behindLogin);

}  // namespace vantorel
