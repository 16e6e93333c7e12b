#include "browser/ask_browser.h"

#include <algorithm>

#include "browser/browser_rules.h"
#include "browser/patience.h"
#include "browser/second_opening.h"
#include "browser/user_turn.h"
#include "browser/window_in_use.h"
#include "platform/cookies.h"
#include "platform/web_requests.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

constexpr auto kLook = 500ms;
constexpr int kSettled = 3;  // looks that a page gets for its scripts each time it is judged
constexpr int kLate = 15;    // looks at its text until it is judged as if it had loaded
constexpr int kReloads = 3;
constexpr auto kHangs = 5s;  // a page that answers does so at once

// One request in its window, which closes with it.
class Visit {
 public:
  Visit(const BrowserRule& rule, const PageRequest& request, const Patience& patience,
        const Patience& second)
      : how_(rule.how),
        judge_(rule.judge),
        request_(request),
        patience_(patience),
        window_(rule.window()),
        use_(window_),
        turn_(window_, request.url),
        second_(browser_, second),
        isBarred_(request.isBarred) {
    if (how_.isDrawn) browser_.WatchActivity();
  }

  std::optional<Text> Run() {
    Open();
    use_.IsClosedWithin(request_.headStart);
    bool closed = false;
    while (Clock::now() < End() && !(closed = !turn_.GoesOnAfter(kLook, use_))) {
      const bool isTime = IsTimeToJudge();
      if (how_.countsDown) ShowTimeLeft();
      if (!isTime) continue;
      const bool hadItsTime = HadItsTime();
      const Verdict verdict = Look(hadItsTime);
      if (verdict == Verdict::kDone) {
        if (checking_) {
          PassCheck();
        } else if (!turn_.GoesBack() && !OpensAnew()) {
          return Reply(true);
        }
      } else if (verdict == Verdict::kReload) {
        const bool isUserThere = browser_.lastInput() > opened_;
        if (!isUserThere && reloads_-- == 0) {
          page_.clear();
          return Reply(false);
        }
        browser_.Navigate(start_);
      } else if (!hadItsTime || page_.empty() || verdict == Verdict::kLooksRight ||
                 (!turn_.hasBegun() && OpensAnew())) {
        continue;
      } else if (turn_.isUnseen() &&
                 (verdict == Verdict::kShow || settled_ > kLate || turn_.AsksForSecret())) {
        break;  // the login has not helped, or the page is another one
      } else if (!GoesOnWithUser(verdict)) {
        return Reply(false);
      }
    }
    const Verdict last = Look(true);
    const bool done = (last == Verdict::kDone || last == Verdict::kLooksRight) && !checking_;
    // Some windows are closed to say that all is there, and a countdown is too short for most.
    const bool isRefused =
        closed || turn_.isUnseen()
            ? turn_.isAtLogin() || last == Verdict::kShow || IsLoginOrCheck({page_})
            : turn_.isAtLogin() && !how_.countsDown;
    if (turn_.hasBegun()) patience_.Waited(done || !isRefused);
    return Reply(done);
  }

 private:
  void Open() {
    if (how_.clearsFirst) ClearVisitCookies();
    checking_ = IsCheckAddress(request_.check, request_.url);
    start_ = checking_ ? request_.check : how_.way ? how_.way(request_.url) : request_.url;
    const bool isSeen = checking_ || how_.seen == BrowserManners::kAtOnce;
    use_.Open(start_, !isSeen);
    if (isSeen) turn_.Begin();
  }

  Clock::time_point End() const {
    if (!turn_.hasBegun()) return opened_ + kPageLimit;
    if ((turn_.isAtLogin() && !how_.countsDown) || turn_.isUnseen()) return turn_.end();
    return std::min(turn_.end(), std::max(arrived_, browser_.lastInput()) + kPageLimit);
  }

  // Shows him the window for a login or check. False when he has refused one before, and when the
  // page is no more than another one.
  bool GoesOnWithUser(Verdict verdict) {
    const bool isNeeded = verdict == Verdict::kShow || MayBeUnknownCheck();
    const bool mayBeSeen = how_.seen != BrowserManners::kNever;
    if (!turn_.hasBegun() && mayBeSeen && (isNeeded || turn_.AsksForSecret())) {
      if (patience_.IsUsedUp()) return false;
      use_.Show();
      turn_.Begin();
      arrived_ = Clock::now();
    }
    const bool isAtLogin = turn_.hasBegun() && turn_.Look(isNeeded);
    // What bars the way is known by now, or over.
    if (verdict == Verdict::kShow || (turn_.hasBegun() && !isAtLogin)) isBarred_ = false;
    return isAtLogin || !IsDrawn();
  }

  // The user has passed the check: opens the wanted page, which is then taken whatever it holds.
  void PassCheck() {
    checking_ = false;
    judge_ = [](const Page&, const PageRequest&) { return Verdict::kLooksRight; };
    start_ = request_.url;
    browser_.Navigate(start_);
  }

  void BeginAnew() {
    settled_ = late_ = drawing_ = 0;
    isRead_ = false;
    arrived_ = Clock::now();
  }

  // A new address starts the count again.
  bool IsTimeToJudge() {
    const Text url = browser_.url();
    const bool loaded = browser_.loaded();
    turn_.Sees(url);
    if (std::exchange(url_, url) != url || (settled_ > 0 && !loaded)) BeginAnew();
    if (!loaded && !isRead_ && !ReadPage().empty()) {
      isRead_ = true;
      late_ = 0;
    }
    if (loaded && settled_ == 0) ++pages_;
    return (loaded ? ++settled_ : ++late_) % kSettled == 0 || drawing_ > 0;
  }
  // Before that nothing counts that a page lacks, or that its scripts may draw more of.
  bool HadItsTime() const { return settled_ > 0 || late_ >= kLate || hangs_; }

  // A login that hangs may be telling the same again and again, which only a user can end.
  Text ReadPage() {
    const auto asked = Clock::now();
    const Text page = browser_.PageSource();
    const bool tookLong = Clock::now() - asked > kHangs;
    hangs_ = page.empty() && tookLong && IsLoginOrCheck({.url = browser_.url()});
    return hangs_ ? Text("<title>登录</title>") : page;
  }

  bool OpensAnew() {
    if (!second_.Begins(activity_)) return false;
    opened_ = Clock::now();
    --pages_;
    BeginAnew();
    return true;
  }

  // Of a page without anything that was looked for.
  Verdict JudgeOther(const Page& page) const {
    if (IsLoginOrCheck(page)) return Verdict::kShow;
    if (!checking_) return Verdict::kWait;
    // The site has named that address for its check, whatever it looks like.
    const auto place = [](const Text& url) { return UpTo(After(url, "://"), "?"); };
    return place(page.url) == place(start_) ? Verdict::kShow : Verdict::kLooksRight;
  }

  // A plain read has met a login or check, and the browser one that nothing tells from other pages.
  bool MayBeUnknownCheck() {
    return isBarred_ && WhyNothingOn({page_}) == Trouble::kNotRecognised &&
           (turn_.hasBegun() || (!IsBlank() && (!activity_.mayDraw || settled_ > kLate)));
  }
  bool IsBlank() { return activity_.frameOnTop.empty() && browser_.VisibleWords().empty(); }
  // As far as it ever will be. Whoever is at work on it isn't disturbed.
  bool IsDrawn() {
    return settled_ > kLate && !activity_.isBusy && !activity_.mayDraw && !IsBlank() &&
           browser_.lastInput() < arrived_;
  }

  Verdict Look(bool hadItsTime) {
    page_ = ReadPage();
    // A server that is out of order may be that of a login or check too.
    const bool isLost = browser_.isLost();
    const Page page{.text = page_, .url = isLost ? Text() : browser_.url()};
    Verdict verdict = page_.empty() ? Verdict::kReload : judge_(page, request_);
    if (verdict == Verdict::kWait) verdict = JudgeOther(page);
    if (isLost && verdict != Verdict::kDone && !IsLoginOrCheck(page)) verdict = Verdict::kReload;
    if (verdict == Verdict::kShow && how_.seen == BrowserManners::kNever) verdict = Verdict::kWait;
    activity_ = {};
    if (verdict == Verdict::kDone) return verdict;
    if (hadItsTime && how_.isDrawn && !hangs_)
      activity_ = browser_.LookAt({"title"}, Scroll::kNone);
    if (verdict == Verdict::kLooksRight && hadItsTime)
      return activity_.mayDraw && ++drawing_ <= kLate ? verdict : Verdict::kDone;
    // A page that is still loading is not reloaded: on a slow site it would never finish.
    const bool mayStillCome = verdict == Verdict::kReload && !browser_.loaded();
    if (!hadItsTime || mayStillCome) return Verdict::kWait;
    userNeeded_ = true;
    return verdict;
  }

  std::optional<Text> Reply(bool isDone) {
    const bool isPast = isDone || !turn_.isAtLogin();
    const int pages = pages_ + (settled_ == 0);  // the one that is taken while it loads counts too
    if (turn_.hasBegun() && isPast && (userNeeded_ || pages > 1)) turn_.KeepLogins();
    const BrowserManners::Reply reply = isDone ? how_.done : how_.otherwise;
    if (reply == BrowserManners::kNothing) return std::nullopt;
    if (reply == BrowserManners::kReadAgain) page_ = WebRequestText(request_.url);
    return page_.empty() ? std::nullopt : std::optional(page_);
  }

  void ShowTimeLeft() {
    const auto left = std::chrono::duration_cast<std::chrono::seconds>(End() - Clock::now());
    window_.标签1.SetText("请按提示登录后再操作 " + NumberText(left.count()) +
                          " 秒后自动关闭本窗口");
  }

  const BrowserManners& how_;
  decltype(BrowserRule::judge) judge_;
  const PageRequest request_;
  const Patience patience_;
  BrowserWindow& window_;
  BrowserView& browser_ = window_.超文本浏览框1;
  WindowInUse use_;
  UserTurn turn_;
  SecondOpening second_;

  bool checking_ = false;  // the window is at `request_.check`, not yet at the wanted page
  Text start_;
  Clock::time_point opened_ = Clock::now();
  Text url_;                             // of the page that is there now
  Clock::time_point arrived_ = opened_;  // when it came
  int settled_ = 0;                      // looks since it has loaded
  int late_ = 0;                         // looks while it was loading, since its text was there
  bool isRead_ = false;                  // all of that is
  bool hangs_ = false;                   // it is a login, and doesn't answer
  int drawing_ = 0;                      // looks at the right one that may still get more
  int pages_ = 0;                        // that have loaded
  int reloads_ = kReloads;
  Text page_;
  PageActivity activity_;    // on it, where its scripts draw
  bool isBarred_;            // by a login or check that hasn't been seen yet
  bool userNeeded_ = false;  // the page did not come by itself
};

}  // namespace

std::optional<Text> AskBrowser(WantedPage wanted, const PageRequest& request) {
  const BrowserRule& rule = RuleFor(wanted);
  const Patience patience(Patience::kLogin, request.url);
  const Patience second(Patience::kSecondOpening, request.url);
  // A page that is opened unseen may still come by itself.
  const bool isSeen = rule.how.seen == BrowserManners::kAtOnce || !request.check.empty();
  if ((request.isBarred || isSeen) && patience.IsUsedUp()) return std::nullopt;
  return UntilStopped<Text>([=, &rule] { return Visit(rule, request, patience, second).Run(); });
}

}  // namespace vantorel
