// A list that its site draws by script, such as a shop's items. Its page is opened unseen and stays
// open while the list is turned through; the user sees it only for a login or check. For workers.
//
// The functions of a request are called on another thread, which may outlive the call for a moment:
// let them hold copies.
#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "fetch/replies.h"
#include "platform/browser_view.h"

namespace vantorel {

// One of the forms in which a site draws its list.
struct ListLayout {
  Text card;  // a CSS selector of the entries
  // The link of an entry, cut from its HTML; empty for what is none, as an advert. A layout without
  // this function is read in another way: where it stands, the page comes back at once.
  std::function<Text(const Text& card)> link = {};
  // The card has no link of its own: `link` gets the address to which a click on it leads. Nothing
  // is opened, so the item's host isn't asked.
  bool isClicked = false;

  // What brings more entries when it is clicked: a CSS selector, and the words on it ("下一页",
  // "加载更多"). "#" stands for the number of the next page, for a bar that is clicked by number.
  // The list ends where it is missing, switched off, or says "没有更多".
  Text next = {};
  std::vector<Text> nextSays = {};
  // More entries come by scrolling. `next` may then be the line below them that says "加载中" or
  // "没有更多".
  bool scrolls = false;
  // Each page has an address, and `next` is only looked at. So it is without `next` too.
  bool hasAddresses = false;
  int usual = 0;    // entries on a page that isn't the last
  Text count = {};  // a CSS selector of what says how many entries there are

  // What is clicked first: a selector and the words on it. It may be a category that has no address
  // of its own.
  std::pair<Text, Text> chosen = {};
};

struct ListRequest {
  // Of a page. Where pages are turned by clicks or by scrolling, only one address is opened.
  std::function<Text(int number)> address;
  std::vector<ListLayout> layouts;  // the first one whose entries stand counts
  // The words of its sort bar that are clicked, one after another, for the order of the list. Lists
  // whose pages have addresses have their order there too.
  std::vector<Text> order = {};
  // What tells that there is no list: words that the user reads, or a part of an address that the
  // page has had.
  std::vector<std::pair<Text, Trouble>> notices = {};
  // Of a page without entries, as words and address: what it says in their place. Nothing while
  // they may still come. WalkDrawnList knows such words for all sites.
  std::function<std::optional<Trouble>(const Page& page)> verdict = {};
  std::chrono::seconds drawnWithin{20};
};

struct DrawnPage {
  std::vector<Text> links;       // those of this page only
  bool hasNext = false;          // another page may follow,
  bool promisesNext = false;     // and this one says so
  bool hasOrder = true;          // false where a word of `order` wasn't there to be clicked
  Trouble cut = Trouble::kNone;  // why there may be more than these links
  // Entries that stand there, and how many the site has promised: on each page that isn't the last,
  // or in all where they are added to one page, once that has come to its end.
  int cards = 0, due = 0;
  bool isEnd = false;
  Page page;  // as the browser holds it
};

class DrawnList {
 public:
  explicit DrawnList(ListRequest request);

  // Pages are counted from 1, and asked for in order; the first may be any. One that doesn't come
  // is read again from the list's beginning before it has the trouble kNoConnection. Beyond the
  // end there is kGone. A page without entries that says nothing known has no trouble: it may be an
  // empty list. Nothing comes back, at once, when the job winds down.
  std::optional<DrawnPage> Read(int number);

 private:
  class Visit;
  struct Shared;  // with the visit, which may outlive a call for a moment
  const ListRequest request_;
  const std::shared_ptr<Shared> shared_;
};

}  // namespace vantorel
