// When a page in a browser window is the wanted one: one row for each kind of page. Any thread.
#pragma once

#include "browser/ask_browser.h"
#include "browser/browser_windows.h"

namespace vantorel {

enum class Verdict {
  kDone,        // it is the wanted page, with all that its scripts draw from
  kLooksRight,  // it is as far as one can see, but scripts may still draw another or more of it
  kWait,        // it is another one, or not drawn yet
  kShow,        // the user is needed: a login, a check
  kReload,      // load it again; after three times it is given up
};

struct BrowserManners {
  enum Seen { kForLogins, kAtOnce, kNever };
  Seen seen = kForLogins;    // by the user
  bool clearsFirst = false;  // drops cookies that are no login: they may be what causes the check
  bool countsDown = false;   // the user has half a minute for each page of the site
  bool isDrawn = false;      // by scripts, in pieces that may come seconds apart
  Text (*way)(TextView url) = nullptr;  // the login address to open, which leads on to the page

  // What is handed over: the page as the window shows it, or read once more, with the cookies
  // that the login has left.
  enum Reply { kNothing, kShown, kReadAgain };
  Reply done = kShown;
  Reply otherwise = kNothing;  // the user closed the window, or the time is over
};

struct BrowserRule {
  WantedPage page;
  BrowserWindow& (*window)();
  Verdict (*judge)(const Page& page, const PageRequest& request);
  BrowserManners how = {};
};

const BrowserRule& RuleFor(WantedPage page);

// Pages of Taobao, Tmall, 1688 and AliExpress. Ask this before IsLoginOrCheck: an item's own page
// may hold all the words of a login or check.
bool HoldsAlibabaItem(TextView page);

// Whether an address that a reply has named is one where the user may pass a check.
bool IsCheckAddress(TextView check, TextView url);

}  // namespace vantorel
