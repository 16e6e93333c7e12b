// Where the pages of an album or a list end, and which of them were lost. Only a page that bears
// the site's sign ends them by having no entries: a notice or a login in its place is told.
//
//   PageWalk walk("\"pins\":", FailuresOf(title, folder));
//   for (int number = 1; walk.goesOn(); ++number) {
//     const Page page = Read(number);
//     const std::vector<Text> pins = PinsOn(page.text);
//     if (walk.Takes(number, page, pins, Due::kUnknown)) Save(pins);
//   }
//
// For one worker.
#pragma once

#include <set>

#include "fetch/json_replies.h"
#include "fetch/replies.h"

namespace vantorel {

// Whether a page should have entries, going by the count or the pager that the site has sent.
enum class Due { kUnknown, kYes, kNo };

class PageWalk {
 public:
  using Lost = std::function<void(int number, Trouble why)>;
  PageWalk(Sign sign, Lost lost) : sign_(std::move(sign)), lost_(std::move(lost)) {}

  // Whether the page has an entry that no page before it had; `keys` are the addresses or ids of
  // its entries. If not, the page has ended the walk, or `lost` was called. It is also called for
  // a page that is taken but breaks off.
  bool Takes(int number, const Page& page, const std::vector<Text>& keys, Due due);

  // False behind the end, after two lost pages in a row, and once the job winds down.
  bool goesOn() const;
  int pagesTaken() const { return pagesTaken_; }
  bool lostAny() const { return lostAny_; }

 private:
  void Lose(int number, Trouble why);
  Trouble WhyLost(const Page& page, const std::vector<Text>& keys, Due due) const;

  const Sign sign_;
  const Lost lost_;
  std::set<Text> seen_, ofFirstPage_;
  int pagesTaken_ = 0, lostInARow_ = 0;
  int gone_ = 0;             // the page before this one, when it was answered with 404
  bool passedOver_ = false;  // the page before this one: it was empty
  bool ended_ = false, lostAny_ = false;
};

template <class Entry>
std::vector<Text> KeysOf(const std::vector<Entry>& entries, Text Entry::*key) {
  std::vector<Text> keys;
  for (const Entry& entry : entries) keys.push_back(entry.*key);
  return keys;
}

}  // namespace vantorel
