// Where the pages of an album or a list end, and which of them were lost. Only a page that bears
// the site's sign ends them by having no entries: a notice or a login in its place is told. So is
// one without any new entry where the page before it promised more, as by {"more":true}.
//
// Busy servers lose a page now and then, and send a notice or an empty list in its place. So a page
// without any new entry is read a second time, unless the site has counted no more of them.
//
// While the line is away reads fail at once, and hundreds of albums would be lost within seconds.
// So each page that fails so is read again after a pause, unlike one of a silent server, where
// only the first is.
//
// Sites count more than they show: hidden and deleted pictures too. So where only a count promises
// more, a page without any is lost if a later one has entries, else it is the end. Whoever walks
// then tells the two numbers (DownloadFolder::CompareCount).
//
//   PageWalk walk(HasListAt("pins"), FailuresOf(title, folder));
//   for (int number = 1; walk.goesOn(); ++number) {
//     std::vector<Text> pins;
//     const auto read = [&] {
//       Page page = Read(number);
//       pins = PinsOn(page.text);
//       return ListPage{std::move(page), pins};
//     };
//     if (walk.Takes(number, read)) Save(pins);
//   }
//
// For one worker.
#pragma once

#include <set>

#include "fetch/json_replies.h"
#include "fetch/replies.h"

namespace vantorel {

// Whether a page should have entries, going by what the site has sent. kCounted: so says a count of
// entries or pages.
enum class Due { kUnknown, kYes, kCounted, kNo };

// Of a page without albums or pictures: kNotOpen where it asks for a password or says that it is
// private, else what WhyNothingOn tells.
Trouble WhyNoAlbumsOn(const Page& page);

struct ListPage {
  Page page;
  std::vector<Text> keys;  // the addresses or ids of its entries
  Due due = Due::kUnknown;
};

class PageWalk {
 public:
  using Lost = std::function<void(int number, Trouble why)>;
  // In a chain each page is asked for by what the one before it says, so all that follow are lost
  // with one page. While the line is away it is asked for again for some time.
  enum Order { kNumbered, kChain };
  PageWalk(Sign sign, Lost lost, Order order = kNumbered)
      : sign_(std::move(sign)), lost_(std::move(lost)), order_(order) {}

  // Whether the page has an entry that no page before it had. If not, it has ended the walk, or
  // `lost` was called. It is also called for a page that is taken but breaks off.
  bool Takes(int number, const std::function<ListPage()>& read);

  // False behind the end, after two lost pages in a row, and once the job winds down.
  bool goesOn() const;
  // The next page is the first of another list. Two lost pages in a row end that one too.
  void BeginAnother();
  int pagesTaken() const { return pagesTaken_; }
  bool lostAny() const { return lostAny_; }

 private:
  bool HasNew(const ListPage& list) const;
  bool IsKnown(const ListPage& list) const;
  bool IsPromised(const ListPage& list) const;
  Trouble WhyNoList(const ListPage& list) const;  // kNone for a list, also for an empty one
  Trouble WhyNothingNewOn(const ListPage& list) const;
  // False when there is to be none.
  bool AwaitNextTry(const ListPage& list, int tries, bool failedAtOnce) const;
  void Lose(int number, Trouble why);

  const Sign sign_;
  const Lost lost_;
  const Order order_;
  std::set<Text> seen_;
  int pagesTaken_ = 0, lostInARow_ = 0;
  int gone_ = 0;           // the page before this one, when it was answered with 404
  int empty_ = 0;          // the page before this one, when only a count had promised more
  bool saysMore_ = false;  // the last page that was taken
  bool ended_ = false, lostAny_ = false;
};

template <class Entry>
std::vector<Text> KeysOf(const std::vector<Entry>& entries, Text Entry::*key) {
  std::vector<Text> keys;
  for (const Entry& entry : entries) keys.push_back(entry.*key);
  return keys;
}

}  // namespace vantorel
