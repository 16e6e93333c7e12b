#include "browser/ask_browser.h"

#include "browser/browser_rules.h"
#include "browser/window_in_use.h"
#include "platform/cookies.h"
#include "platform/web_requests.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

constexpr auto kCaptchaLimit = 30s;  // for each page on the way

constexpr auto kLook = 500ms;
constexpr int kSettled = 3;  // looks that a loaded page gets for its scripts before it is judged
constexpr int kLate = 20;    // looks until a page is judged that never finishes loading
constexpr int kReloads = 3;

// One request in its window, which closes with it.
class Visit {
 public:
  Visit(const BrowserRule& rule, const PageRequest& request)
      : how_(rule.how),
        judge_(rule.judge),
        request_(request),
        window_(rule.window()),
        use_(window_) {}

  std::optional<Text> Run() {
    Open();
    use_.IsClosedWithin(request_.headStart);
    while (Clock::now() < end_ && !use_.IsClosedWithin(kLook)) {
      const bool arrived = HasArrived();
      if (how_.countsDown) ShowTimeLeft();
      if (!arrived) continue;
      switch (Look()) {
        case Verdict::kDone:
          if (!checking_) return Reply(how_.done);
          PassCheck();
          break;
        case Verdict::kReload: browser_.Navigate(start_); break;
        case Verdict::kShow:
          if (window_.visible()) break;
          window_.Open();
          end_ = Clock::now() + kPersonLimit;
          break;
        case Verdict::kWait: break;
      }
    }
    const bool done = Look() == Verdict::kDone && !checking_;
    return Reply(done ? how_.done : how_.otherwise);
  }

 private:
  void Open() {
    if (how_.clearsFirst) ClearVisitCookies();
    checking_ = IsCheckAddress(request_.check, request_.url);
    start_ = checking_ ? request_.check : how_.way ? how_.way(request_.url) : request_.url;
    last_ = Clock::now() + kPersonLimit;
    end_ = how_.hidden ? Clock::now() + kPageLimit : last_;
    use_.Open(start_, how_.hidden);
  }

  // The user has passed the check: opens the wanted page, which is then taken whatever it holds.
  void PassCheck() {
    checking_ = false;
    judge_ = [](const Text&, const PageRequest&) { return Verdict::kDone; };
    start_ = request_.url;
    browser_.Navigate(start_);
  }

  // Whether it is time to judge the page: at every third look once it has loaded, and at every
  // twentieth while it is still loading. A new address starts the count again.
  bool HasArrived() {
    const Text url = browser_.url();
    const bool loaded = browser_.loaded();
    seen_ |= window_.visible();
    if (std::exchange(url_, url) != url || (settled_ > 0 && !loaded)) {
      settled_ = late_ = 0;
      if (how_.countsDown) end_ = std::min(last_, Clock::now() + kCaptchaLimit);
    }
    if (!loaded) return ++late_ % kLate == 0;
    if (settled_ == 0) visited_.push_back(url);
    return ++settled_ % kSettled == 0;
  }

  Verdict Look() {
    page_ = browser_.PageSource();
    Verdict verdict = page_.empty() ? Verdict::kReload : judge_(page_, request_);
    // A page that is still loading is not reloaded: on a slow site it would never finish.
    if (verdict == Verdict::kReload && !browser_.loaded()) return Verdict::kWait;
    if (verdict == Verdict::kReload && reloads_-- <= 0) verdict = Verdict::kShow;
    atLogin_ = verdict == Verdict::kShow;
    userNeeded_ |= verdict != Verdict::kDone;
    return verdict;
  }

  std::optional<Text> Reply(BrowserManners::Reply reply) {
    if (seen_ && !atLogin_ && (userNeeded_ || visited_.size() > 1)) {
      for (const Text& url : visited_) KeepLogin(url);
    }
    if (reply == BrowserManners::kNothing) return std::nullopt;
    if (reply == BrowserManners::kReadAgain) page_ = WebRequestText(request_.url);
    return page_.empty() ? std::nullopt : std::optional(page_);
  }

  void ShowTimeLeft() {
    const auto left = std::chrono::duration_cast<std::chrono::seconds>(end_ - Clock::now());
    window_.标签1.SetText("请按提示登录后再操作 " + NumberText(left.count()) +
                          " 秒后自动关闭本窗口");
  }

  const BrowserManners& how_;
  decltype(BrowserRule::judge) judge_;
  const PageRequest request_;
  BrowserWindow& window_;
  BrowserView& browser_ = window_.超文本浏览框1;
  WindowInUse use_;

  bool checking_ = false;  // the window is at `request_.check`, not yet at the wanted page
  Text start_;
  Clock::time_point end_;   // of the wait
  Clock::time_point last_;  // a countdown that starts anew never goes beyond this
  Text url_;                // of the page that is there now
  int settled_ = 0;         // looks since it has loaded
  int late_ = 0;            // looks while it was loading
  std::vector<Text> visited_;
  int reloads_ = kReloads;
  Text page_;
  bool seen_ = false;        // the window was shown to the user
  bool userNeeded_ = false;  // the page did not come by itself
  bool atLogin_ = false;     // a login or check is still wanted
};

}  // namespace

std::optional<Text> AskBrowser(WantedPage wanted, const PageRequest& request) {
  return UntilStopped<Text>([=] { return Visit(RuleFor(wanted), request).Run(); });
}

}  // namespace vantorel
