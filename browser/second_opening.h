// A page that has lost data of its site, as on a bad line, is opened once more: what its scripts
// draw of the rest would pass for all of it. For the thread of one visit.
#pragma once

#include "browser/patience.h"
#include "platform/browser_view.h"

namespace vantorel {

class SecondOpening {
 public:
  SecondOpening(BrowserView& browser, const Patience& patience)
      : browser_(browser), patience_(patience) {}
  ~SecondOpening() {
    if (hasBegun_) patience_.Waited(!isInVain_);
  }
  SecondOpening(const SecondOpening&) = delete;
  SecondOpening& operator=(const SecondOpening&) = delete;

  // At a look at the page. True when it is opened anew, and has all its time again.
  bool Begins(const PageActivity& page) {
    isInVain_ = page.hasLostData;
    if (hasBegun_ || !isInVain_ || patience_.IsUsedUp()) return false;
    browser_.Reload();
    return hasBegun_ = true;
  }

 private:
  BrowserView& browser_;
  const Patience patience_;
  bool hasBegun_ = false;
  bool isInVain_ = false;  // the page that is there has lost some
};

}  // namespace vantorel
