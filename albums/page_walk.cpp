#include "albums/page_walk.h"

#include <algorithm>

#include "fetch/second_try.h"
#include "platform/worker.h"
#include "toolkit/elements.h"
#include "toolkit/escapes.h"
#include "toolkit/html.h"
#include "toolkit/regex.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr int kMostLostInARow = 2;
constexpr int kTriesWithinChain = 16;       // with a pause of a second before each further one
constexpr std::chrono::seconds kAtOnce{5};  // what takes longer is a silent server

bool IsLocked(const Page& page) {
  // The data of an empty list may hold any word.
  if (IsJson(page.text) && !IsErrorInJson(page.text)) return false;
  if (ContainsAny(TitleOf(page.text), {"登录", "登陆", "login", "log in", "sign in"})) return false;
  const auto isPassword = [](const Text& input) {
    return SameText(AttributeOf(input, "type"), "password");
  };
  constexpr TextView kWords =
      "((输入|访问|相册|需要|设置了|设有|凭)密码|密码(访问|保护)|已加密|加密相册|私密|"
      "未公开|不公开|(自己|好友)可见|(没有|无)权限|无权(查看|访问)|"
      "enter (the )?password|password protected|is private)";
  return std::ranges::any_of(ElementsWith(page.text, "<input"), isPassword) ||
         !FirstMatch(StripHtmlTags(UnescapeIfUnicode(page.text)), kWords).empty();
}

}  // namespace

Trouble WhyNoAlbumsOn(const Page& page) {
  return !page.failed() && IsLocked(page) ? Trouble::kNotOpen : WhyNothingOn(page);
}

bool PageWalk::Takes(int number, const std::function<ListPage()>& read) {
  ListPage list;
  for (int tries = 1;; ++tries) {
    const auto begin = std::chrono::steady_clock::now();
    list = read();
    const bool failedAtOnce = std::chrono::steady_clock::now() - begin < kAtOnce;
    if (HasNew(list) || !AwaitNextTry(list, tries, failedAtOnce)) break;
  }
  NoteSecondTries(list.page.url, list.page.trouble == Trouble::kNoConnection);
  const bool isNew = HasNew(list);
  // A read that was given up for the user's stop is no failure.
  const Trouble why = isNew || WindingDown() ? Trouble::kNone : WhyNothingNewOn(list);
  // Sites that promise nothing answer the pages behind their last with 404. A single one is a page
  // that was lost: the next has entries, or says that there are none.
  if (why == Trouble::kGone && !IsPromised(list) && pagesTaken_ > 0) {
    ended_ = gone_ > 0;
    gone_ = number;
    return false;
  }
  if (gone_ > 0 && !WindingDown()) Lose(std::exchange(gone_, 0), Trouble::kGone);
  if (why == Trouble::kBusy && list.due == Due::kCounted && IsKnown(list)) {
    ended_ = empty_ > 0;
    empty_ = number;
    return false;
  }
  if (isNew) {
    if (empty_ > 0) Lose(std::exchange(empty_, 0), Trouble::kBusy);
    ++pagesTaken_;
    seen_.insert(list.keys.begin(), list.keys.end());
    saysMore_ = SaysMoreFollows(list.page.text);
    if (IsCutJson(list.page.text)) Lose(number, Trouble::kNoConnection);
    lostInARow_ = 0;
  } else if (why != Trouble::kNone) {
    Lose(number, why);
    // An album whose first page is gone has no others.
    ended_ = why == Trouble::kNotOpen || (why == Trouble::kGone && pagesTaken_ == 0);
  } else {
    ended_ = true;
  }
  return isNew;
}

void PageWalk::BeginAnother() {
  if (ended_) lostInARow_ = 0;
  seen_.clear();
  pagesTaken_ = gone_ = empty_ = 0;
  saysMore_ = ended_ = false;
}

void PageWalk::Lose(int number, Trouble why) {
  lostAny_ = true;
  ++lostInARow_;
  lost_(number, why);
}

bool PageWalk::goesOn() const { return !ended_ && lostInARow_ < kMostLostInARow && !WindingDown(); }

bool PageWalk::HasNew(const ListPage& list) const {
  return !std::ranges::all_of(list.keys, [&](const Text& key) { return seen_.contains(key); });
}

bool PageWalk::IsKnown(const ListPage& list) const {
  return !list.keys.empty() || (!list.page.failed() && sign_.IsOn(list.page.text));
}

bool PageWalk::IsPromised(const ListPage& list) const {
  if (list.due != Due::kUnknown) return list.due != Due::kNo;
  // Behind {"has_more":1} a page may say itself that it is the last.
  const auto saysAnything = [&] {
    return ContainsAny(list.page.text, {"\"more\"", "has_more", "hasMore", "isLoadMore"});
  };
  return SaysMoreFollows(list.page.text) || (saysMore_ && !saysAnything());
}

Trouble PageWalk::WhyNoList(const ListPage& list) const {
  if (!list.keys.empty()) return Trouble::kNone;
  const Trouble why = WhyNoAlbumsOn(list.page);
  return !IsKnown(list) || why == Trouble::kNotOpen ? why : Trouble::kNone;
}

Trouble PageWalk::WhyNothingNewOn(const ListPage& list) const {
  if (list.due == Due::kNo) return Trouble::kNone;
  const Trouble why = WhyNoList(list);
  return why == Trouble::kNone && IsPromised(list) ? Trouble::kBusy : why;
}

bool PageWalk::AwaitNextTry(const ListPage& list, int tries, bool failedAtOnce) const {
  const Trouble why = WhyNoList(list);
  const bool isLost = why == Trouble::kNoConnection;
  const bool losesAll = isLost && failedAtOnce && order_ == kChain && pagesTaken_ > 0;
  if (tries >= (losesAll ? kTriesWithinChain : 2)) return false;
  if (isLost && !failedAtOnce) return AwaitSecondTry(list.page.url);
  const bool isNotice = why == Trouble::kBusy || why == Trouble::kNotRecognised;
  const bool mayPass =
      why == Trouble::kNone ? list.due != Due::kNo : isLost || (isNotice && !list.page.isRefused);
  return mayPass && PauseUnlessWindingDown(kBeforeSecondTry);
}

}  // namespace vantorel
