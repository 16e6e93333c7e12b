// What pages look like from second to second, and when their lists are whole.
#include "browser/list_watch.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>

#include "toolkit/search.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;
using W = ListWatch;
constexpr auto kNone = ListOnPage::kNone, kOff = ListOnPage::kOff, kOn = ListOnPage::kOn;

// What a page looks like from that second on.
struct Since {
  double second;
  int entries = 0;
  // Kinds of requests, with blanks between them: "list" is data of the site itself and has brought
  // all entries so far, "data" are others of its own, "advert" is another site's script.
  Text underWay = {};
  ListOnPage::Next next = kNone;
  int count = 0;
  bool isTurnedRound = false, hasFailed = false, isThere = true;
};

// One visit, whose clock is the number of looks.
class Page {
 public:
  explicit Page(W::Layout layout) { watch.layout = layout; }

  W::Verdict Look(const Since& now) {
    ListOnPage page{.isThere = now.isThere, .count = now.count, .next = now.next};
    for (int n = 1; n <= now.entries; ++n) page.entries.push_back(NumberText(n));
    if (now.isTurnedRound) std::ranges::reverse(page.entries);
    const std::vector<Text> kinds = Split(now.underWay, " ");
    for (const Text& kind : kinds) {
      if (!kind.empty() && !numbers_.contains(kind)) numbers_[kind] = ++last_;
    }
    for (const auto& [kind, number] : std::map(numbers_)) {
      AskedByPage request{.number = number, .kind = kind, .isOwn = kind != "advert"};
      if (std::ranges::count(kinds, kind) == 0) {
        request.state = now.hasFailed ? AskedByPage::kFailed : AskedByPage::kCame;
        numbers_.erase(kind);
      }
      page.requests.push_back(request);
    }
    time_ += 100ms;
    return watch.See(page, time_);
  }

  // The verdict on what was asked for, and the tenth of a second in which it came.
  std::pair<W::Verdict, int> Wait(W::Wish wish, const std::vector<Since>& course) {
    watch.Ask(wish, time_);
    for (int look = 1; look < 2000; ++look) {
      const auto later = std::ranges::find_if(
          course, [=](const Since& since) { return since.second * 10 > look + 0.01; });
      const W::Verdict verdict = Look(later == course.begin() ? Since{0} : *std::prev(later));
      if (verdict != W::kGoesOn) return {verdict, look};
    }
    return {W::kGoesOn, 0};
  }

  W watch;

 private:
  W::Time time_;
  std::map<Text, int> numbers_;  // of the requests that are under way
  int last_ = 0;
};

struct Case {
  Text what;
  W::Wish wish;
  Since before;  // what stood there when it was asked
  std::vector<Since> course;
  W::Verdict verdict;
  double seconds;
  bool isCut = false;
  W::Layout layout = {};
  bool isSameVisit = false;  // as the one above
};

TEST(ListWatch, KnowsWhenAListIsWhole) {
  const W::Layout sixty{.usual = 60, .hasBar = true};
  const Case cases[] = {
      {"late", W::kPage, {}, {{0}, {1, 30, "", kOn}}, W::kStands, 2.5},
      {"in parts",
       W::kPage,
       {},
       {{0, 0, "data"}, {6}, {7, 0, "data"}, {9, 20, "more"}, {15, 40}},
       W::kStands,
       16.5},
      {"an advert hangs", W::kPage, {}, {{0, 30, "advert"}}, W::kStands, 3.1},
      {"own data hang", W::kPage, {}, {{0, 30, "data"}}, W::kStands, 31.5},
      {"again", W::kPage, {}, {{0, 30, "data"}}, W::kStands, 3.0, false, {}, true},
      {"half", W::kPage, {}, {{0, 30, "data"}, {9, 60}}, W::kStands, 10.5, false, sixty},
      {"full", W::kPage, {}, {{0, 60, "data", kOn}}, W::kStands, 1.6, false, sixty},
      {"nearly full", W::kPage, {}, {{0, 58, "", kOn}}, W::kStands, 5.1, false, sixty},
      {"again", W::kPage, {}, {{0, 58, "", kOn}}, W::kStands, 1.5, false, sixty, true},
      {"the last one", W::kPage, {}, {{0, 45, "", kOff}}, W::kStands, 1.6, false, sixty},
      {"more", W::kMore, {0, 20}, {{0, 20, "data"}, {4, 40}}, W::kStands, 4.5},
      {"no more", W::kMore, {0, 40}, {{0, 40}}, W::kNoOthers, 1.5},
      {"count", W::kMore, {0, 50}, {{0, 50, "", kNone, 52}}, W::kNoOthers, 5.0},
      {"the list's own request fails",
       W::kMore,
       {0, 40},
       {{0, 40, "list"}, {.second = 1, .entries = 40, .hasFailed = true}},
       W::kNoOthers,
       2.4,
       true},
      {"the list's own request hangs",
       W::kMore,
       {0, 40},
       {{0, 40, "list"}},
       W::kNoOthers,
       31.4,
       true},
      {"refused once, and asked for again when it is scrolled",
       W::kMore,
       {0, 30},
       {{0, 30, "list"}, {.3, 30}, {4, 30, "list"}, {5, 60}},
       W::kStands,
       5.5},
      {"a poll", W::kMore, {0, 60, "poll"}, {{0, 60, "poll"}}, W::kNoOthers, 3.0},
      {"the list's address serves for much else",
       W::kPage,
       {0, 20},
       {{0, 20, "list"}, {.2, 20}, {.4, 20, "list"}, {.6, 20}, {.8, 20, "list"}, {1, 20}},
       W::kStands,
       2.4},
      {"and brings the next page late",
       W::kNextPage,
       {},
       {{0, 20, "list"}, {9, 40}},
       W::kStands,
       10.5,
       false,
       {},
       true},
      {"another order",
       W::kOrder,
       {0, 30},
       {{0, 30, "data"}, {.second = 3, .entries = 30, .isTurnedRound = true}},
       W::kStands,
       4.4},
      {"the same order", W::kOrder, {0, 30}, {{0, 30, "data"}, {1, 30}}, W::kNoOthers, 2.4},
      {"no next page", W::kNextPage, {0, 30}, {{0, 30, "", kOn}}, W::kNoOthers, 5.0},
      {"empty", W::kPage, {}, {{0}}, W::kNone, 20},
      {"very late", W::kPage, {}, {{0, 0, "data"}, {35, 20}}, W::kStands, 36.5},
      {"no reply", W::kPage, {}, {{.second = 0, .isThere = false}}, W::kLost, 30},
  };
  std::optional<Page> visit;
  for (const Case& c : cases) {
    SCOPED_TRACE(c.what);
    if (!c.isSameVisit) visit.emplace(c.layout);
    if (c.before.entries > 0) {
      visit->Look({0, 0, "list"});
      visit->Look(c.before);
    }
    const auto [verdict, look] = visit->Wait(c.wish, c.course);
    EXPECT_EQ(verdict, c.verdict);
    EXPECT_EQ(look, std::lround(c.seconds * 10));
    EXPECT_EQ(visit->watch.isCut(), c.isCut);
  }
}

}  // namespace
}  // namespace vantorel
