#include "albums/page_walk.h"

#include <algorithm>

#include "platform/worker.h"
#include "toolkit/json.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr int kMostLostInARow = 2;

bool IsOneOf(TextView text, std::initializer_list<TextView> words) {
  return std::ranges::any_of(words, [&](TextView word) { return SameText(text, word); });
}

// What a member of the reply says of the request: {"success":false}, {"errcode":0}. Nothing for
// one that is about something else.
std::optional<bool> Succeeded(const Text& key, const Json& member) {
  const Text value = member.text();
  if (IsOneOf(key, {"error", "hasError"})) {
    if (member.items().empty() && IsOneOf(value, {"", "0", "false"})) return {};
    return false;
  }
  if (value.empty()) return {};
  if (IsOneOf(key, {"success", "isSuccess"})) return IsOneOf(value, {"true", "1"});
  if (IsOneOf(key, {"result", "status"})) {
    if (IsOneOf(value, {"0", "1"})) return {};  // each is one site's success and another's error
    return IsOneOf(value, {"true", "success", "ok", "200"});
  }
  if (IsOneOf(key, {"code", "errcode", "errno", "error_code", "errorCode", "ret"})) {
    return IsOneOf(value, {"0", "200", "100000", "A00006", "success"});  // the long ones are Sina's
  }
  return {};
}

bool HoldsEmptyList(const Json& value) {
  const std::vector<Json> items = value.items();
  return value.IsList() ? items.empty() : std::ranges::any_of(items, HoldsEmptyList);
}

}  // namespace

bool PageWalk::Takes(int number, const Page& page, const std::vector<Text>& keys, Due due) {
  const size_t known = seen_.size();
  seen_.insert(keys.begin(), keys.end());
  if (seen_.size() > known) {
    if (++pagesTaken_ == 1) ofFirstPage_ = seen_;
    lostInARow_ = 0;
    return true;
  }
  // A read that was given up for the user's stop is no failure.
  const Trouble why = WindingDown() ? Trouble::kNone : WhyLost(page, keys, due);
  ended_ = why == Trouble::kNone;
  if (ended_) return false;
  ++lostInARow_;
  lostAny_ = true;
  lost_(number, why);
  return false;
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

bool IsOrderlyJson(const Text& reply) {
  const size_t open = TextView(reply).find_first_of("{[<");
  if (open == Text::npos || reply[open] == '<') return false;
  const Json json = Json::OfReply(reply);
  bool saysSo = false;
  for (const auto& [key, member] : json.members()) {
    const std::optional<bool> succeeded = Succeeded(key, member);
    if (succeeded == false) return false;
    saysSo |= succeeded.has_value();
  }
  return (saysSo || HoldsEmptyList(json)) && WhyNothingOn({reply}) == Trouble::kNotRecognised;
}

}  // namespace vantorel
