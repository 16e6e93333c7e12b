// A page that is opened unseen and looked at while its scripts draw it. The user sees the window
// only for a login or check. For the thread of one visit.
#pragma once

#include "browser/looks.h"
#include "browser/patience.h"
#include "browser/user_turn.h"
#include "browser/window_in_use.h"

namespace vantorel {

inline constexpr int kLoginEvery = 5;  // looks between two tests for a login, which read all

class UnseenVisit {
 protected:
  UnseenVisit(BrowserWindow& window, const Text& url, const Patience& patience);

  // Only until it begins to arrive: an advert may keep a page from ever being complete.
  bool WaitForPage();
  // Every so many looks; `isThere` says whether something of what is wanted stands. True once a
  // login has stayed for some time: one that knows the user leads on by itself.
  bool StaysAtLogin(const PageActivity& look, bool isThere);
  bool mayBeAtLogin() const { return testsAtLogin_ > 0; }
  // Shows the window until one of the selectors finds something. False when the user refuses.
  bool LetUserPass(const std::vector<Text>& selectors);
  void KeepLogins();

  BrowserWindow& window_;
  BrowserView& browser_ = window_.超文本浏览框1;
  bool atLogin_ = false;

 private:
  // A QR code to log in by, with nothing of what is wanted. Shops also show it over open lists.
  bool HasLoginCode(const PageActivity& look, bool isThere, const Text& page);

  WindowInUse use_{window_};
  const Patience patience_;
  UserTurn turn_;
  int testsAtLogin_ = 0;  // in a row
};

}  // namespace vantorel
