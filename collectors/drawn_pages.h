// Lists that their sites draw by script, for users who have logged in. The program's own browser
// opens such a page unseen, and asks the user for a login or check only. For workers.
#pragma once

#include "collectors/link_run.h"

namespace vantorel {

struct DrawnList {
  std::function<Text(int number)> address;  // of a page
  Text entry;                               // a CSS selector
  std::function<Links(const Text& page)> links;
  std::optional<std::pair<int, int>> range = {};  // as in Listing
};

// The page once entries stand on it, else as it is when it rests.
Page DrawnPage(const Text& url, const Text& entry);
void WalkDrawnList(LinkRun& run, const DrawnList& list);

// The pages of a search at JD. `search` is its address without the page.
void WalkDrawnJdSearch(LinkRun& run, const Text& search, std::pair<int, int> pages);

}  // namespace vantorel
