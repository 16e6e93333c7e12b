// Today's desktop page leaves the pictures of an item's choices to a script. For workers.
#pragma once

#include "item/item_download.h"
#include "sites/jd/item_page.h"

namespace vantorel {

// Takes them from the page for phones, else from the browser, if the user wants them.
void AddDrawnColours(ItemDownload& item, JdItem& facts);

}  // namespace vantorel
