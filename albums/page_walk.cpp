#include "albums/page_walk.h"

#include <algorithm>

#include "platform/worker.h"

namespace vantorel {
namespace {

constexpr int kMostLostInARow = 2;

}  // namespace

bool PageWalk::Takes(int number, const Page& page, const std::vector<Text>& keys, Due due) {
  const size_t known = seen_.size();
  seen_.insert(keys.begin(), keys.end());
  const bool isNew = seen_.size() > known;
  // A read that was given up for the user's stop is no failure.
  const Trouble why = isNew || WindingDown() ? Trouble::kNone : WhyLost(page, keys, due);
  // Sites that name no count answer the pages behind their last with 404. A single one is a page
  // that was lost: the next has entries, or says that there are none.
  if (why == Trouble::kGone && due == Due::kUnknown && pagesTaken_ > 0) {
    ended_ = gone_ > 0;
    gone_ = number;
    return false;
  }
  if (gone_ > 0 && !WindingDown()) Lose(std::exchange(gone_, 0), Trouble::kGone);
  if (isNew) {
    if (++pagesTaken_ == 1) ofFirstPage_ = seen_;
    if (IsCutJson(page.text)) Lose(number, Trouble::kNoConnection);
    lostInARow_ = 0;
    passedOver_ = false;
    return true;
  }
  if (why != Trouble::kNone) {
    Lose(number, why);
  } else {
    // Some sites leave a page in the middle of a list empty, but hardly two in a row.
    ended_ = !keys.empty() || !SaysMoreFollows(page.text) || std::exchange(passedOver_, true);
  }
  return false;
}

void PageWalk::Lose(int number, Trouble why) {
  lostAny_ = true;
  ++lostInARow_;
  lost_(number, why);
}

bool PageWalk::goesOn() const { return !ended_ && lostInARow_ < kMostLostInARow && !WindingDown(); }

Trouble PageWalk::WhyLost(const Page& page, const std::vector<Text>& keys, Due due) const {
  if (due == Due::kNo) return Trouble::kNone;
  if (keys.empty()) return Known(page, sign_).trouble;
  // Behind their end, sites send their last page or entry again. The first page in place of one
  // that is due is a refusal.
  const bool isFirstAgain =
      keys.size() >= std::min<size_t>(ofFirstPage_.size(), 2) &&
      std::ranges::all_of(keys, [&](const Text& key) { return ofFirstPage_.contains(key); });
  return isFirstAgain && due == Due::kYes ? Trouble::kNotRecognised : Trouble::kNone;
}

}  // namespace vantorel
