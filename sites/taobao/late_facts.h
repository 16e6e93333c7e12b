// What today's pages lack as they are sent, taken from the browser: the description at Taobao,
// Tmall and AliExpress, and AliExpress' SKU pictures. For the item's worker.
#pragma once

#include "item/item_download.h"
#include "sites/taobao/item_facts.h"

namespace vantorel {

// Starts the browser only for what the user wants and the page lacks. What doesn't come is told as
// the item's trouble. A page that a login left in the browser was not scrolled, so it may hold only
// the first pictures: `cameFromBrowser` says not to trust those.
void AddLateFacts(ItemDownload& item, ItemFacts& facts, bool cameFromBrowser);

}  // namespace vantorel
