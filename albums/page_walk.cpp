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
  if (seen_.size() > known) {
    if (++pagesTaken_ == 1) ofFirstPage_ = seen_;
    lostInARow_ = 0;
    if (IsCutJson(page.text)) Lose(number, Trouble::kNoConnection);
    return true;
  }
  // A read that was given up for the user's stop is no failure.
  const Trouble why = WindingDown() ? Trouble::kNone : WhyLost(page, keys, due);
  ended_ = why == Trouble::kNone;
  if (ended_) return false;
  ++lostInARow_;
  Lose(number, why);
  return false;
}

void PageWalk::Lose(int number, Trouble why) {
  lostAny_ = true;
  lost_(number, why);
}

bool PageWalk::goesOn() const { return !ended_ && lostInARow_ < kMostLostInARow && !WindingDown(); }

Trouble PageWalk::WhyLost(const Page& page, const std::vector<Text>& keys, Due due) const {
  if (due == Due::kNo) return Trouble::kNone;
  if (keys.empty()) {
    const Trouble why = Known(page, sign_).trouble;
    // Sites that name no count answer the page behind their last with 404.
    const bool isBehindTheLast = why == Trouble::kGone && due == Due::kUnknown && pagesTaken_ > 0;
    return isBehindTheLast ? Trouble::kNone : why;
  }
  // Behind their end, sites send their last page or entry again. The first page in place of one
  // that is due is a refusal.
  const bool isFirstAgain =
      keys.size() >= std::min<size_t>(ofFirstPage_.size(), 2) &&
      std::ranges::all_of(keys, [&](const Text& key) { return ofFirstPage_.contains(key); });
  return isFirstAgain && due == Due::kYes ? Trouble::kNotRecognised : Trouble::kNone;
}

}  // namespace vantorel
