// The run that gathers links into a window's result box. A site says how its pages are read and
// cut; the run turns the pages, adds what is new, counts, moves the bar, pauses and tells how it
// ended. For the worker of the window's job:
//
//   GatherLinks({编辑框2, 标签4, 进度条1}, {.address = address}, [](LinkRun& run) {
//     run.Walk({.read = [&](int n) { return ReadOnce(run.address() + "?page=" + NumberText(n)); },
//               .links = [](const Text& page) { return Pieces(page, "item href=\"", "\""); },
//               .sign = "class=\"item-list\""});
//   });
#pragma once

#include <chrono>
#include <functional>
#include <optional>
#include <unordered_set>
#include <vector>

#include "collectors/list_signs.h"
#include "fetch/page_reader.h"
#include "platform/units.h"
#include "toolkit/search.h"

namespace vantorel {

using Links = std::vector<Text>;
// A site that doesn't answer is told after that time, or little more.
inline constexpr std::chrono::seconds kForDeadSites{15};
// A site's own words for the items of the window's sort list, in their order.
using SortCodes = std::vector<TextView>;
using Pace = std::function<std::chrono::milliseconds()>;

// The units that a run writes to. Links that the box holds already stay there, are counted, and
// are not added again.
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
  Text shownPage;    // the page in the window's own browser, if it is of the same host
};

// The pages of one list.
struct Listing {
  std::function<Page(int number)> read;
  // In the page's order. "//host/..." gets "http:"; what is no web address is passed over.
  std::function<Links(const Text& page)> links;
  // What the list's page bears even without entries: its frame or its JSON key. A page that has
  // neither entries nor this has come in the list's place, and is told as a miss (list_signs.h).
  Sign sign;
  // How many pages there are, asked of the list's first page that comes. Without it, or with 0,
  // the list ends at a page without new entries, unless the one before says that more follows.
  std::function<int(const Text& page)> total;

  std::optional<Page> first;  // the walk's first page, where it has been read already
  int spare = 0;              // so many pages at the end of the total have no item due
  int items = 0;              // how many the site says that there are; 0 where it doesn't
  int most = 999;             // pages of a list without a total, unless the user named a last one
  bool asksUser = false;      // `read` shows logins and checks to him, so one that stays is final
  std::function<bool(const Text& link)> keep;  // asked once of each link that the box lacks
  Pace pause;                                  // in place of the window's
  std::optional<std::pair<int, int>> range;    // in place of the user's first and last page
  int readsPerPage = 1;                        // 2 where the site numbers half pages
  // Whether the page that came last says that another follows, where there is no total.
  std::function<bool(const Text& page)> more = SaysNextFollows;
  bool mayBeClosed = false;  // its first page is judged by OrNotOffered
  TextView failure = {};     // shown behind the reason when nothing is found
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

  // A page that fails is noted and the walk goes on, unless the user has refused a login or three
  // pages in a row have failed. A run may walk many lists: categories, keywords.
  void Walk(const Listing& listing);
  // A list could not be begun. The words are shown behind the reason when the run finds nothing.
  void Fail(Trouble trouble, TextView words = {});
  void Fail(const Page& page, TextView words = {});
  // A login was refused or nobody answered: every further list would ask the user again.
  bool shutOut() const { return shutOut_; }
  // The site had promised more entries than came.
  void CameShort(size_t got, size_t due) { short_.Add(got, due); }
  // The page that `keep` needed to tell whether a link is a duplicate did not come.
  void KeptUnchecked(const Page& page);
  // Goes to the end of the closing line, once.
  void Remark(TextView words) {
    if (!Contains(remarks_, words)) remarks_ += words;
  }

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

  class ListWalk;

  LinkRun(const LinkUnits& units, LinkWish wish);
  bool Take(const Listing& listing, const Links& links, Keys& walked);
  void Miss(Trouble trouble, TextView words, int page);
  void ShowPage(int number, int first, int last, bool lastIsKnown);
  Text CountLine() const;
  Text Shortfalls() const;
  LinkOutcome Finish();

  const LinkUnits units_;
  const LinkWish wish_;

  Keys known_;  // in the box, or turned away
  size_t inBox_ = 0, added_ = 0;
  bool found_ = false;  // any link at all, new or not
  Text marker_;         // the name in the last marker line of the box
  std::optional<std::pair<Text, Text>> ownCount_;
  bool noted_ = false;

  int listsInVain_ = 0;  // in a row, the one that has begun among them
  bool shutOut_ = false;
  int misses_ = 0;
  Trouble trouble_ = Trouble::kNotRecognised;  // this and the next two tell of the first miss
  Text words_, where_;

  // Summed over the lists that gave less than their site had named.
  struct Shortfall {
    size_t got = 0, due = 0;
    void Add(size_t listGot, size_t listDue);
  } pages_, items_, short_;
  std::vector<Text> emptyLists_;  // by the names in their marker lines
  int unchecked_ = 0;
  Trouble whyUnchecked_ = Trouble::kNone;
  Text remarks_;
};

// Words that say more of a page that did not come: its host can't be found. Else `words`.
Text OrHostIsUnknown(const Page& page, TextView words = {});
// "页面无法识别，请重试！" or, with words that say more, "页面无法识别。整店获取失败！"
Text ReasonToRetry(Trouble trouble, TextView words = {});

// Runs the site's routine and ends the run, however that routine returns.
LinkOutcome GatherLinks(const LinkUnits& units, LinkWish wish,
                        const std::function<void(LinkRun&)>& gather);

}  // namespace vantorel
