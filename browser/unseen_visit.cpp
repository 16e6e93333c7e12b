#include "browser/unseen_visit.h"

#include "browser/browser_rules.h"
#include "fetch/notices.h"

namespace vantorel {
namespace {

using Clock = std::chrono::steady_clock;

// A check may also lie over the wanted page.
bool IsCovered(const PageActivity& page) {
  return IsLoginOrCheck({.url = page.frameOnTop}) || IsLayerOfLoginOrCheck(page.wordsOnTop);
}
// `isThere`: something of what is wanted stands.
bool IsWantedPage(const PageActivity& look, bool isThere, const Text& page) {
  return !IsCovered(look) && (isThere || HoldsAlibabaItem(page));
}
bool IsLogin(const PageActivity& look, bool isThere, const Text& page, const Text& url) {
  return IsCovered(look) ||
         (!IsWantedPage(look, isThere, page) && IsLoginOrCheck({.text = page, .url = url}));
}

}  // namespace

UnseenVisit::UnseenVisit(BrowserWindow& window, const Text& url, const Patience& patience)
    : window_(window), patience_(patience), turn_(window, url) {
  browser_.WatchActivity();
  use_.Open(url, true);
}

bool UnseenVisit::WaitForPage() {
  const auto end = Clock::now() + kPageLimit;
  while (browser_.LookAt({"body"}, Scroll::kNone).html.empty()) {
    if (Clock::now() > end) return false;
    if (browser_.loaded()) break;
    Pause(kLook);
  }
  return true;
}

bool UnseenVisit::StaysAtLogin(const PageActivity& look, bool isThere) {
  const Text page = isThere ? Text() : browser_.PageSource();
  // Where a login's address doesn't answer there is none.
  const Text url = browser_.isLost() ? Text() : browser_.url();
  const bool isLogin = IsLogin(look, isThere, page, url);
  if (!isLogin && !HasLoginCode(look, isThere, page)) {
    testsAtLogin_ = 0;
  } else if (isLogin || !look.isBusy) {  // what is wanted may yet come below the code
    ++testsAtLogin_;
  }
  return testsAtLogin_ * kLoginEvery > (browser_.loaded() ? kQuiet : kLongQuiet);
}

bool UnseenVisit::HasLoginCode(const PageActivity& look, bool isThere, const Text& page) {
  return !IsWantedPage(look, isThere, page) && AsksToScan(browser_.VisibleWords());
}

bool UnseenVisit::LetUserPass(const std::vector<Text>& selectors) {
  constexpr int kSettled = 3;
  atLogin_ = true;
  if (patience_.IsUsedUp()) return false;
  use_.Show();
  turn_.Begin();
  turn_.Look(true);
  Text url;
  int looks = 0;  // at a page that has loaded
  for (bool isLast = false; !isLast && atLogin_;) {
    isLast = !turn_.GoesOnAfter(kLook * kLoginEvery, use_) || Clock::now() > turn_.end();
    const Text page = browser_.PageSource();
    const PartOfPage part = browser_.LookAt(selectors, Scroll::kNone);
    const bool isThere = !part.html.empty();
    atLogin_ = !IsWantedPage(part, isThere, page);
    if (std::exchange(url, browser_.url()) != url || !browser_.loaded()) looks = 0;
    turn_.Sees(url);
    if (!atLogin_ || ++looks % kSettled != 0) continue;
    if (turn_.isUnseen()) {  // what is wanted may still be on its way
      atLogin_ = IsLogin(part, isThere, page, url) || HasLoginCode(part, isThere, page);
      break;
    }
    turn_.Look(true);
  }
  window_.SetVisible(false);
  testsAtLogin_ = 0;
  patience_.Waited(!atLogin_);
  return !atLogin_;
}

void UnseenVisit::KeepLogins() {
  // The page behind the login may have set more cookies.
  if (turn_.hasBegun() && !atLogin_) turn_.KeepLogins();
}

}  // namespace vantorel
