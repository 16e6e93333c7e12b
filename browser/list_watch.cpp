#include "browser/list_watch.h"

#include <algorithm>

#include "browser/looks.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

constexpr auto kReplyLimit = 30s;

// In looks. How long nothing new must come depends on what is under way: kQuiet where that is
// nothing, kLongQuiet where the page promises more.
constexpr int kGrowing = 5;   // for a list that is only scrolled on
constexpr int kInVain = 30;   // scripts of other sites, and what never brings any
constexpr int kData = 300;    // of the site itself
constexpr int kDrawing = 10;  // from a reply to its entries
constexpr int kMoving = 100;  // a page that is scrolled on, or changes all the time
constexpr int kMost = 1200;   // whatever it does

constexpr int kByChance = 3;  // replies in a row without entries

}  // namespace

void ListWatch::Ask(Wish wish, Time now) {
  if (wish != kMore || wish_ != kMore) passed_.clear();
  wish_ = wish;
  replied_ = now;
  before_ = page_.entries;
  passed_.insert(before_.begin(), before_.end());
  // A shop may ask for its list and for much else under one address.
  for (auto& [kind, inVain] : bringers_) {
    if (std::exchange(inVain, 0) >= kByChance) inVain_.erase(kind);
  }
  lastBefore_ = 0;
  if (wish != kPage) {
    for (const AskedByPage& request : page_.requests)
      lastBefore_ = std::max(lastBefore_, request.number);
  }
  looks_ = idle_ = quiet_ = 0;
  hasCome_ = isCut_ = false;
}

ListWatch::Verdict ListWatch::See(const ListOnPage& page, Time now) {
  if (!page.isThere) return now - replied_ < kReplyLimit ? kGoesOn : kLost;
  replied_ = now;
  const bool isSame = page.entries == page_.entries;
  page_ = page;
  ++looks_;
  const bool isNew = !isSame && TakeNews();
  idle_ = isNew ? 0 : idle_ + 1;
  if (!isSame || looks_ == 1) hasCome_ = HasCome();
  LearnFrom(page.requests, isNew);

  const int patience = Patience();
  const bool isMoving = (!isSame || page.goesOn) && idle_ < kMoving;
  quiet_ = patience == kData ? 0 : isMoving ? 1 : quiet_ + 1;
  if (looks_ < kMost) {
    if (page.entries.empty() && quiet_ < layout.drawnWithin) return kGoesOn;
    if (idle_ < patience || quiet_ < std::min(patience, kQuiet)) return kGoesOn;
  }
  if (patience == kLongQuiet && hasCome_) pagesAreFull_ = false;
  return page.entries.empty() ? kNone : hasCome_ ? kStands : kNoOthers;
}

// True when there are entries that the visit had never seen.
bool ListWatch::TakeNews() {
  const size_t before = known_.size();
  known_.insert(page_.entries.begin(), page_.entries.end());
  return known_.size() > before;
}

bool ListWatch::HasCome() const {
  const std::vector<Text>& now = page_.entries;
  if (wish_ == kPage) return !now.empty();
  if (wish_ != kMore) return !now.empty() && now != before_;
  return std::ranges::any_of(now, [&](const Text& entry) { return !passed_.contains(entry); });
}

bool ListWatch::Brings(const Text& kind) const {
  return bringers_.contains(kind) && !inVain_.contains(kind);
}

bool ListWatch::IsAwaited(const AskedByPage& request) const {
  if (request.state != AskedByPage::kUnderWay || inVain_.contains(request.kind)) return false;
  if (bringers_.contains(request.kind)) return true;
  // Before any entry stands, whatever loads may be what draws them.
  const bool mayDraw = page_.entries.empty() && idle_ < kMoving;
  return request.number > lastBefore_ && (request.isOwn || mayDraw);
}

bool ListWatch::awaitsData() const {
  return std::ranges::any_of(page_.requests,
                             [this](const AskedByPage& request) { return IsAwaited(request); });
}

void ListWatch::LearnFrom(const std::vector<AskedByPage>& requests, bool isNew) {
  for (const AskedByPage& request : requests) {
    const bool mayBring = Brings(request.kind) || (request.isOwn && page_.entries.empty());
    if (request.state == AskedByPage::kFailed) isCut_ |= mayBring;
    const bool isPage = request.kind.empty();
    if (request.state == AskedByPage::kCame && !isPage) replies_.push_back({request.kind});
    if (idle_ >= kData && IsAwaited(request)) {
      isCut_ |= mayBring;
      inVain_.insert(request.kind);
    }
  }
  if (isNew && !replies_.empty()) {
    // The last one, unless that is known to come all the time.
    const auto isUseful = [&](const Reply& reply) { return !inVain_.contains(reply.kind); };
    const auto found = std::find_if(replies_.rbegin(), replies_.rend(), isUseful);
    const Text& kind = found == replies_.rend() ? replies_.back().kind : found->kind;
    inVain_.erase(kind);
    bringers_[kind] = 0;
    replies_.clear();
    isCut_ = false;
  }
  for (Reply& reply : replies_) {
    if (++reply.age <= kDrawing) continue;
    // What a page asks for all the time may have come together with some entries by chance.
    const auto bringer = bringers_.find(reply.kind);
    if (bringer == bringers_.end() || ++bringer->second >= kByChance) inVain_.insert(reply.kind);
  }
  std::erase_if(replies_, [](const Reply& reply) { return reply.age > kDrawing; });
}

// How many looks may pass without a new entry.
int ListWatch::Patience() const {
  const int cards = static_cast<int>(page_.entries.size());
  const bool isWaiting = awaitsData();
  if (hasCome_ && wish_ == kMore) {
    const bool bringsMore = std::ranges::any_of(page_.requests, [&](const AskedByPage& request) {
      return IsAwaited(request) && Brings(request.kind);
    });
    return bringsMore ? kData : isWaiting ? kInVain : kGrowing;
  }

  const bool isFull = layout.usual > 0 && cards >= layout.usual &&
                      (!layout.hasBar || page_.next != ListOnPage::kNone);
  const bool isAll = page_.count > 0 && cards >= page_.count;
  if (hasCome_ && (isFull || isAll)) return kQuiet;
  if (isWaiting) return kData;
  const bool mayBeFilled = pagesAreFull_ && cards < layout.usual && page_.next != ListOnPage::kOff;
  const bool saysMore = (wish_ == kNextPage || wish_ == kMore) &&
                        (page_.next == ListOnPage::kOn || cards < page_.count);
  // A list that grows may have been refused its next entries, and ask again when it is scrolled.
  const bool wasRefused = wish_ == kMore && std::ranges::any_of(bringers_, [](const auto& bringer) {
                            return bringer.second > 0 && bringer.second < kByChance;
                          });
  if (hasCome_ ? mayBeFilled : saysMore || wasRefused) return kLongQuiet;
  const bool isAnyUnderWay =
      std::ranges::count(page_.requests, AskedByPage::kUnderWay, &AskedByPage::state) > 0;
  return isAnyUnderWay ? kInVain : kQuiet;
}

}  // namespace vantorel
