#include "browser/user_turn.h"

#include <algorithm>

#include "fetch/replies.h"
#include "platform/application.h"
#include "platform/cookies.h"
#include "shell/main_window.h"
#include "shell/program_state.h"
#include "toolkit/html.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

constexpr TextView kLogInThere = "请在弹出的窗口里登录";
constexpr std::chrono::seconds kUntilAsked{1};

// Window thread.
struct {
  std::vector<BrowserWindow*> windows;  // of the batch and of tools
  Text statusBefore;
  UserTurn::Clock::time_point broughtBack;
} g_awaited;

void Await(BrowserWindow& window) {
  MainWindow& main = TheWindow<MainWindow>();
  if (std::ranges::count(g_awaited.windows, &window) == 0) {
    g_awaited.windows.push_back(&window);
    if (main.downloadButton.text() == kBatchRunning) {
      g_awaited.statusBefore = main.statusLine.text();
      main.statusLine.SetText(kLogInThere);
    }
  }
  const bool wasLost = window.超文本浏览框1.lastInput() >= g_awaited.broughtBack;
  if (wasLost && main.downloadButton.text() == kBatchRunning)
    main.downloadButton.SetText(kBatchAtLogin);
}

void AwaitNoMore(BrowserWindow& window) {
  if (std::erase(g_awaited.windows, &window) == 0 || !g_awaited.windows.empty()) return;
  MainWindow& main = TheWindow<MainWindow>();
  g_awaited.broughtBack = {};
  if (main.downloadButton.text() == kBatchAtLogin) main.downloadButton.SetText(kBatchRunning);
  if (main.statusLine.text() == kLogInThere) main.statusLine.SetText(g_awaited.statusBefore);
}

// Shops add to an item's query, and move it between their hosts.
bool IsSamePlace(TextView url, TextView other) {
  const Text path = UpTo(GetUrlPath(url), "?");
  return path == UpTo(GetUrlPath(other), "?") &&
         (path != "/" || GetUrlHost(url) == GetUrlHost(other));
}

}  // namespace

bool BringLoginBack() {
  MainWindow& main = TheWindow<MainWindow>();
  if (main.downloadButton.text() != kBatchAtLogin) return false;
  main.downloadButton.SetText(kBatchRunning);
  g_awaited.broughtBack = UserTurn::Clock::now();
  for (BrowserWindow* const window : g_awaited.windows) window->Open();
  return true;
}

UserTurn::UserTurn(BrowserWindow& window, Text wanted)
    : window_(window), wanted_(std::move(wanted)) {}

UserTurn::~UserTurn() {
  PostToWindowThread([&window = window_] { AwaitNoMore(window); });
}

void UserTurn::Begin() {
  begun_ = Clock::now();
  if (browser_.url() != askedAt_) askedAt_.clear();  // that login knew him, and has led on
  if (!hasLoaded_) RememberCookies();
  unseenEnd_.reset();
  browser_.Focus();
}

UserTurn::Clock::time_point UserTurn::end() const {
  if (unseenEnd_) return *unseenEnd_;
  constexpr int kMostTimes = 6;  // a mouse that trembles must not hold a batch for ever
  const std::chrono::milliseconds limit = g_personLimit;
  return std::min(std::max(*begun_, browser_.lastInput()) + limit, *begun_ + kMostTimes * limit);
}

// The home page where a login ends has a login's words too, in its head and its scripts. So only
// the address, the title and boxes that the user can see tell.
bool UserTurn::AsksForSecret() const {
  const Text title = Remove(TitleOf(browser_.LookAt({"title"}, Scroll::kNone).html),
                            "The Best Value Online");  // AliExpress' home page
  if (IsLoginOrCheck({.text = "<title>" + title + "</title>", .url = browser_.url()})) return true;
  const PartOfPage part = browser_.LookAt(
      {"input[type=password], input[autocomplete=one-time-code], input[placeholder*='验证码'], "
       "input[placeholder*='校验码'], input[placeholder*='动态码']"},
      Scroll::kNone);
  return IsLoginOrCheck({.url = part.frameOnTop}) ||
         std::ranges::any_of(ElementsWith(part.html, "<input"),
                             [](const Text& box) { return !Contains(box, "data-flat"); });
}

// A login may be over before it has settled: he is quick, or known there already.
void UserTurn::Sees(const Text& url) {
  visited_.insert(url);
  if (IsLoginOrCheck({.url = url})) AskAt(url);
}

void UserTurn::AskAt(const Text& url) {
  askedAt_ = url;
  wasAsked_ = true;
  if (browser_.loaded() && !std::exchange(hasLoaded_, true)) RememberCookies();
}

void UserTurn::RememberCookies() {
  for (const Text& host : {GetUrlHost(wanted_), GetUrlHost(browser_.url())})
    cookiesBefore_[host] = ReadBrowserCookies(host);
}

bool UserTurn::HasNewCookies() const {
  return std::ranges::any_of(cookiesBefore_, [](const auto& before) {
    return ReadBrowserCookies(before.first) != before.second;
  });
}

bool UserTurn::GoesOnAfter(std::chrono::milliseconds look, WindowInUse& use) {
  if (unseenEnd_) {
    Pause(look);
    return true;
  }
  if (!use.IsClosedWithin(look)) return true;
  // What follows the login may be on its way, or about to be asked for. The address is another one
  // once it begins to arrive.
  const auto closed = Clock::now();
  const auto limit = [&] { return browser_.isLeaving() ? kPageLimit : kUntilAsked; };
  while (isAtLogin() && browser_.url() == askedAt_ && Clock::now() - closed < limit()) {
    Pause(look);
    if (!window_.visible()) continue;
    use.Show();  // he has come back to it, and may close it again
    return true;
  }
  const Text url = browser_.url();
  const bool asksOn = AsksForSecret();
  const bool isThere = !asksOn && IsSamePlace(url, wanted_);
  const bool hasLeft = !asksOn && url != askedAt_;
  const bool mayBeKnown = !hasLeft && HasNewCookies();
  if (!wasAsked_ || !(isThere || hasLeft || mayBeKnown)) return false;
  visited_.insert(url);
  askedAt_.clear();
  unseenEnd_ = Clock::now() + kPageLimit;
  PostToWindowThread([&window = window_] { AwaitNoMore(window); });
  if (!isThere || mayBeKnown) browser_.Navigate(wanted_);
  return true;
}

bool UserTurn::Look(bool isNeeded) {
  if (isUnseen()) return true;
  const Text url = browser_.url();
  const bool staysThere = isNeeded && (askedAt_.empty() || url == askedAt_);
  if (!staysThere && !AsksForSecret()) return GoesBack();
  AskAt(url);
  g_loginWantedAt = wanted_;
  PostToWindowThread([&window = window_] { Await(window); });
  return true;
}

bool UserTurn::GoesBack() {
  const Text url = browser_.url(), page = UpTo(url, "?");
  const bool isThere = IsSamePlace(url, wanted_);
  // Whoever comes there again is still logging in, as with a code that is sent to his phone.
  if (isAtLogin() && !isThere && leftFrom_.contains(page)) return true;
  const Text askedAt = std::exchange(askedAt_, {});
  if (askedAt.empty()) return false;
  if (begun_) KeepLogins();
  if (url == askedAt || isThere) return false;
  leftFrom_.insert(page);
  browser_.Navigate(wanted_);
  return true;
}

void UserTurn::KeepLogins() {
  for (const Text& url : visited_) KeepLogin(url);
  g_loginWantedAt = Text();
}

}  // namespace vantorel
