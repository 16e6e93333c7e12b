// A page that has lost data of its site, as on a bad line, is opened once more: what its scripts
// draw of the rest would pass for all of it. For the thread of one visit.
#pragma once

#include <algorithm>

#include "browser/patience.h"
#include "platform/browser_view.h"

namespace vantorel {

class SecondOpening {
 public:
  SecondOpening(BrowserView& browser, const Patience& patience)
      : browser_(browser), patience_(patience) {}
  ~SecondOpening() {
    for (const Text& data : again_) patience_.Of(data).Waited(false);
    for (const Text& data : lost_) {
      if (std::ranges::count(again_, data) == 0) patience_.Of(data).Waited(true);
    }
  }
  SecondOpening(const SecondOpening&) = delete;
  SecondOpening& operator=(const SecondOpening&) = delete;

  // At a look at the page. True when it is opened anew, and has all its time again.
  bool Begins(const PageActivity& page) {
    if (!lost_.empty()) {
      again_ = page.lostData;
      return false;
    }
    // Some data never come, as a counter's that the page isn't allowed to read.
    const auto neverComes = [this](const Text& data) { return patience_.Of(data).IsUsedUp(); };
    if (std::ranges::all_of(page.lostData, neverComes)) return false;
    lost_ = page.lostData;
    browser_.Reload();
    return true;
  }

 private:
  BrowserView& browser_;
  const Patience patience_;
  std::vector<Text> lost_;   // data, before the page was opened anew,
  std::vector<Text> again_;  // and since
};

}  // namespace vantorel
