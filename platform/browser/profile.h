// What all pages of the embedded browser share. Window thread only.
#pragma once

#include <QWebEngineProfile>
#include <functional>

namespace vantorel {

class HttpsGuard;

// Made with the first page; gone after the last one, when the program ends.
QWebEngineProfile* TheProfile();
HttpsGuard& TheHttpsGuard();

// Before a page is opened: from now on the browser goes the way that plain reads of that address
// take. It knows one way for all pages at a time.
void TakeTheWayTo(const QUrl& url);

// For tests: called once, while the browser has not yet read its environment.
void BeforeBrowserStarts(std::function<void()> step);

}  // namespace vantorel
