// The user's turn in a browser window: he is needed there, for a login or check. The main window
// says so, and its download button brings him back to the window.
#pragma once

#include <atomic>
#include <chrono>
#include <map>
#include <optional>
#include <set>

#include "browser/window_in_use.h"

namespace vantorel {

inline std::atomic<std::chrono::milliseconds> g_personLimit{std::chrono::minutes(5)};  // for tests

// For the download button: true when it has brought the user back to a login that is waited for.
// The next press stops the batch, until he has done something in that window.
bool BringLoginBack();

// For the thread of one visit.
class UserTurn {
 public:
  using Clock = std::chrono::steady_clock;

  // The login is for that address.
  UserTurn(BrowserWindow& window, Text wanted);
  ~UserTurn();
  UserTurn(const UserTurn&) = delete;
  UserTurn& operator=(const UserTurn&) = delete;

  void Begin();  // when the window is shown to him
  bool hasBegun() const { return begun_.has_value(); }
  // He is taken to be away when he has done nothing for five minutes.
  Clock::time_point end() const;
  // Waits. False when he has closed the window, unless a login came before: then the wanted page
  // goes on unseen, and is opened once more if he has closed another one. So it is where only its
  // site can tell whether he has logged in, as behind "登录成功，正在跳转…".
  bool GoesOnAfter(std::chrono::milliseconds look, WindowInUse& use);
  bool isUnseen() const { return unseenEnd_.has_value(); }
  bool AsksForSecret() const;

  // At each look at the window.
  void Sees(const Text& url);
  // For a page that has settled and is not the wanted one. `isNeeded` says that nothing goes on
  // without the user, also where the page is not known as a login. False when no login goes on.
  bool Look(bool isNeeded);
  // Many logins end on the shop's home page or a member's own. After one that did the window goes
  // back to the wanted address, once from each page. False when the login is over and the page may
  // be the wanted one.
  bool GoesBack();
  bool isAtLogin() const { return !askedAt_.empty(); }
  // What he has done in the window holds for all reads from now on.
  void KeepLogins();

 private:
  void AskAt(const Text& url);
  void RememberCookies();
  bool HasNewCookies() const;

  BrowserWindow& window_;
  BrowserView& browser_ = window_.超文本浏览框1;
  const Text wanted_;
  std::optional<Clock::time_point> begun_, unseenEnd_;
  bool hasLoaded_ = false;              // a login
  std::map<Text, Text> cookiesBefore_;  // by host: what a login would change
  std::set<Text> visited_;
  Text askedAt_;  // where the user is needed, until that is over
  bool wasAsked_ = false;
  std::set<Text> leftFrom_;  // pages from which the window has gone back
};

}  // namespace vantorel
