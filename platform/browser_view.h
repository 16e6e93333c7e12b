// A web page inside a window. Its cookies are those of every HTTP read (cookies.h) and stay
// between runs.
#pragma once

#include "platform/window.h"

namespace vantorel {

class BrowserView : public Unit {
 public:
  BrowserView(Container* on, const Place& place);

  // Return at once. "http://" is put in front of an address without a scheme.
  void Navigate(TextView url);
  void Reload();
  void GoBack();
  Text url() const;   // of the page that is shown
  bool loaded() const;  // the page is complete
  // As the browser serialises it now, in GBK; empty when there is no page. Any thread.
  Text PageSource();
  // What a script on the page sees as document.cookie.
  Text PageCookies();
  // The result as text. Only for scripts of the program, never for text of a page.
  Text RunScript(TextView script);

  std::function<void()> onLoaded;  // a page, or a frame of it, has arrived
};

// Cache and visited pages; the cookies are cookies.h's.
void ClearBrowserCache();

}  // namespace vantorel
