// The page of a browser unit, for tools that read one page after another there. Any thread;
// without a browser its texts are empty.
#pragma once

#include "platform/browser_view.h"
#include "platform/shared.h"

namespace vantorel {

class WebPageDocument {
 public:
  void AttachToBrowser(BrowserView& browser) { browser_ = &browser; }
  void ReleaseDocument() { browser_ = nullptr; }

  void Navigate(TextView url) {  // returns at once
    if (BrowserView* const browser = browser_) browser->Navigate(url);
  }
  Text GetPageHtml() const {  // as the page stands now
    BrowserView* const browser = browser_;
    return browser ? browser->PageSource() : Text();
  }
  Text GetDivHtml(TextView name) const {  // of the DIV with that name or id
    BrowserView* const browser = browser_;
    return browser ? browser->DivSource(name) : Text();
  }

 private:
  Shared<BrowserView*> browser_;
};

inline WebPageDocument g_webPage;

}  // namespace vantorel
