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
    for (const Text& data : lost_) patience_.Of(data).Waited(std::ranges::count(again_, data) == 0);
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
  std::vector<Text> lost_,
      again_;  // data that the page had lost when it was opened anew, and since
};

}  // namespace vantorel
