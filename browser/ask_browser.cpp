#include "browser/ask_browser.h"

#include "browser/browser_rules.h"
#include "platform/application.h"
#include "platform/cookies.h"
#include "platform/web_requests.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

constexpr auto kPersonLimit = 5min;
constexpr auto kPageLimit = 30s;     // while the user sees nothing
constexpr auto kCaptchaLimit = 30s;  // for each page on the way

constexpr auto kLook = 500ms;
constexpr int kSettled = 3;  // looks until the scripts of a complete page have had their turn
constexpr int kLate = 20;    // looks until a page of which something never arrives counts as well
constexpr int kReloads = 3;

// One request in its window, which closes with it.
class Visit {
 public:
  Visit(const BrowserRule& rule, const PageRequest& request)
      : how_(rule.how),
        judge_(rule.judge),
        request_(request),
        window_(rule.window()),
        turn_(window_.requests) {}
  ~Visit() { window_.Close(); }

  std::optional<Text> Run() {
    Open();
    closed_.Wait(request_.headStart);
    while (Clock::now() < end_ && !closed_.Wait(kLook)) {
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
    CallOnWindowThread([this] {
      window_.service = {how_.hidden, closed_};
      window_.Open();
      browser_.Navigate(start_);
    });
  }

  // What comes now is the wanted page, whatever it holds.
  void PassCheck() {
    checking_ = false;
    judge_ = [](const Text&, const PageRequest&) { return Verdict::kDone; };
    start_ = request_.url;
    browser_.Navigate(start_);
  }

  // Every now and then for a page that stays.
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
    // A slow site would have to begin anew.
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
  const Queue::Turn turn_;
  Answer<bool> closed_;

  bool checking_ = false;
  Text start_;
  Clock::time_point end_, last_;
  Text url_;         // of the page that is there now
  int settled_ = 0;  // looks since it is complete
  int late_ = 0;     // looks before that
  std::vector<Text> visited_;
  int reloads_ = kReloads;
  Text page_;
  bool seen_ = false;        // by the user
  bool userNeeded_ = false;  // the page did not come by itself
  bool atLogin_ = false;     // a login or check is still wanted
};

}  // namespace

std::optional<Text> AskBrowser(WantedPage wanted, const PageRequest& request) {
  if (WindingDown()) return std::nullopt;
  // On a thread of its own, so that its waits end with whichever wish to stop comes first.
  Answer<Text> answer;
  Worker visit = Worker::Start([=]() mutable {
    const std::shared_ptr<void> end(nullptr, [&](void*) { answer.Close(); });
    if (const auto page = Visit(RuleFor(wanted), request).Run()) answer.Give(*page);
  });
  const std::shared_ptr<void> leave(nullptr, [&](void*) { visit.RequestStop(); });
  const std::stop_callback stopped(CurrentWindDown(), [&] { answer.Close(); });
  return answer.Wait(24h);
}

}  // namespace vantorel
