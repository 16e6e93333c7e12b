// Parts of an item's page that its scripts bring late, at times only once the page is scrolled to
// them, as Taobao's description. The page is opened unseen and scrolled through, and each part is
// taken as soon as it stands. The user sees the window only for a login or check. For the item's
// worker.
#pragma once

#include <optional>
#include <vector>

#include "item/item_download.h"

namespace vantorel {

struct LatePart {
  Text name;                    // as the user knows it: "详情"
  std::vector<Text> selectors;  // of CSS; the first that finds anything counts
  // For a part that not every item has: the selector of something that the page draws with it, as
  // the price with the SKU pictures. Where that stands alone, the item has no such part.
  Text drawnWith = {};
};

struct LateParts {
  // In the order of the request. Nothing for one that never stood; empty for one that the item
  // doesn't have.
  std::vector<std::optional<Text>> html;
  Text page;                 // all of it, as the browser wrote it down in the end
  bool loginNeeded = false;  // the user has refused a login or check (patience.h)
  bool inVain = false;       // nothing at all came of a part
};

// Nothing at once when the job winds down.
std::optional<LateParts> AskBrowserForParts(const Text& url, const std::vector<LatePart>& parts);

// What doesn't come is told as the item's trouble. A part is waited for about 20 seconds, or up to
// a minute while the page loads, and no longer where those of some items before it never came.
LateParts WaitForLateParts(ItemDownload& item, const Text& url, const std::vector<LatePart>& parts);

}  // namespace vantorel
