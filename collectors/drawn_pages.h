// Lists that their sites draw by script: shops, categories and searches. The program's own browser
// opens the list unseen and turns its pages as a visitor does, and the user is asked only for a
// login or check. A site says how its list looks (browser/drawn_list.h has all that can be said):
//
//   const ListLayout kCards = {.card = "[class^=cardContainer--]",
//                              .link = [](const Text& address) { return UpTo(address, "&"); },
//                              .isClicked = true,  // `link` gets the address behind a click
//                              .next = "[class^=loadStatus--]",  // "没有更多商品" ends the list
//                              .scrolls = true};
//   WalkDrawnList(run, {.request = {.address = [&](int) { return shop; }, .layouts = {kCards}},
//                       .frame = "ProductShelf--"});
//
// For workers.
#pragma once

#include "browser/drawn_list.h"
#include "collectors/link_run.h"

namespace vantorel {

inline constexpr int kPageOfSearch = 60;  // entries, at JD and 1688

struct DrawnListing {
  ListRequest request;
  // What its sort bar says for each item of the window's sort list.
  SortCodes order = {};
  Sign frame = kNoFrame;                            // of the list: alone, it is an empty one
  std::function<int(const Text& page)> total = {};  // of pages, as in Listing
  std::optional<std::pair<int, int>> range = {};    // as in Listing
  Pace pause = {};                                  // in place of the window's
  // Whether the page has an older list, which is gathered without a browser.
  std::function<bool(const Page& page)> isOlder = {};
};
// Nothing when the list was gathered, else the page with the older one.
std::optional<Page> WalkDrawnList(LinkRun& run, const DrawnListing& listing);

// The pages of a search at JD. `search` is its address without the page.
void WalkDrawnJdSearch(LinkRun& run, const Text& search, std::pair<int, int> pages);

}  // namespace vantorel
