// The run that gathers links into a window's result box. A site says how its pages are read and
// cut; the run turns the pages, adds what is new, counts, moves the bar, pauses and tells how it
// ended. For the worker of the window's job:
//
//   GatherLinks({编辑框2, 标签4, 进度条1}, {.address = address}, [](LinkRun& run) {
//     run.Walk({.read = [&](int n) { return ReadOnce(run.address() + "?page=" + NumberText(n)); },
//               .links = [](const Text& page) { return Pieces(page, "item href=\"", "\""); }});
//   });
#pragma once

#include <chrono>
#include <functional>
#include <optional>
#include <unordered_set>
#include <vector>

#include "fetch/page_reader.h"
#include "platform/units.h"

namespace vantorel {

using Links = std::vector<Text>;
// A site's own words for the items of the window's sort list, in their order.
using SortCodes = std::vector<TextView>;
using Pace = std::function<std::chrono::milliseconds()>;

inline constexpr TextView kPleaseRetry = "网络超时，请重试！";

// Where a run shows itself. The links that the box holds already stay, count and are not repeated.
struct LinkUnits {
  EditBox& box;
  Label& status;  // the count, and what went wrong
  ProgressBar& bar;
  Label* pageLine = nullptr;
};

// What the user asked for.
struct LinkWish {
  Text address;
  int sort = 0;  // the chosen item of the sort list
  int firstPage = 1;
  int lastPage = 0;  // 0: all that there are
  Pace pause;        // between two pages; asked each time, as the slider may move
  Text shownPage;    // of that address's host, where the window's own browser holds one
};

// The pages of one list.
struct Listing {
  std::function<Page(int number)> read;
  // In the page's order. "//host/..." gets "http:"; what is no web address is passed over.
  std::function<Links(const Text& page)> links;
  // How many pages there are, asked of the first one that comes. Without it, or with 0, the walk
  // ends at the first page that brings nothing new.
  std::function<int(const Text& page)> total;

  std::optional<Page> first;  // the walk's first page, where it has been read already
  int spare = 0;              // so many pages at the end of the total may well be empty
  int most = 999;             // pages of a list without a total, unless the user named a last one
  int patience = 3;           // so many pages in a row without links end the walk
  std::function<bool(const Text& link)> keep;  // asked once of each link that the box lacks
  Pace pause;                                  // in place of the window's
  std::optional<std::pair<int, int>> range;    // in place of the user's first and last page
  TextView failure = kPleaseRetry;             // shown, with the reason, when nothing is found
};

struct LinkOutcome {
  bool whole = false;  // links were found and nothing was missed
  Text words;          // as the status line has them
};

class LinkRun {
 public:
  const LinkWish& wish() const { return wish_; }
  const Text& address() const { return wish_.address; }
  Text Sort(const SortCodes& codes) const;  // the first code where the choice has none

  // A page that fails is noted and the walk goes on, but not past a login that was refused. A run
  // may walk many lists: categories, keywords.
  void Walk(const Listing& listing);
  // A list could not be begun. The words are shown, with the reason, when the run finds nothing.
  void Fail(Trouble trouble, TextView words = kPleaseRetry);
  void Fail(const Page& page, TextView words = kPleaseRetry) { Fail(WhyNothingOn(page), words); }
  // A login was refused or nobody answered: every further list would ask the user again.
  bool shutOut() const { return shutOut_; }

  // The links that follow belong in a subfolder of that name. Not written twice in a row.
  void Mark(TextView name);
  // The status line counts only the links of this run, between these words.
  void CountAnew(TextView front = kCountFront, TextView back = kCountBack);
  // Takes the place of the page line, and stays after the run.
  void Note(TextView words);

 private:
  static constexpr TextView kCountFront = "共获得 ", kCountBack = " 个宝贝链接！";
  friend LinkOutcome GatherLinks(const LinkUnits&, LinkWish, const std::function<void(LinkRun&)>&);
  using Keys = std::unordered_set<Text>;

  LinkRun(const LinkUnits& units, LinkWish wish);
  bool Take(const Listing& listing, const Text& page, Keys& walked);
  void Miss(Trouble trouble, TextView words, int page);
  void ShowPage(int number, int first, int last, bool lastIsKnown);
  Text CountLine() const;
  LinkOutcome Finish();

  const LinkUnits units_;
  const LinkWish wish_;

  Keys known_;  // in the box, or turned away
  size_t inBox_ = 0, added_ = 0;
  bool found_ = false;  // any link at all, new or not
  Text marker_;         // the name in the last marker line of the box
  std::optional<std::pair<Text, Text>> ownCount_;
  bool noted_ = false;

  bool shutOut_ = false;
  int misses_ = 0;
  Trouble trouble_ = Trouble::kNotRecognised;  // this and the next two tell of the first miss
  Text words_ = kPleaseRetry, where_;
};

// Runs the site's routine and ends the run, however that routine returns.
LinkOutcome GatherLinks(const LinkUnits& units, LinkWish wish,
                        const std::function<void(LinkRun&)>& gather);

}  // namespace vantorel
