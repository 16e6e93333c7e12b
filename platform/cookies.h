// The program's one cookie store: every HTTP read and the embedded browser share it.
// It is kept between runs in a file that only the user can read. Any thread.
//
// Several programs may run on that file. Each brings in what it has changed, and the logins of one
// hold in the others once these have saved something too. A site has as many cookies as browsers
// allow it; then the oldest goes, that of a login last.
//
// A cookie that came over https never leaves over plain http, whether its site has marked it as
// secure or not. Links are spelt with "http://", so the HTTP engine asks over https where
// HasHttpsCookiesFor says so, and the browser does first of all.
#pragma once

#include <functional>

#include "toolkit/text.h"

namespace vantorel {

// The cookies that a read of that address would send, "name=value" joined by "; ";
// those marked HTTP-only too.
Text CookiesFor(TextView url);
// A read of that address over https would send cookies that a plain one must not.
bool HasHttpsCookiesFor(TextView url);
// The cookies of a host; with a name only that cookie, as "name=value", or nothing.
Text ReadBrowserCookies(TextView host, TextView name = {});

// Who set a cookie: the embedded browser is told of all but its own.
enum class CookieFrom { kServer, kBrowser };
// The value of a Set-Cookie line as the server of that address would send it.
void StoreCookie(TextView url, TextView setCookie, CookieFrom from = CookieFrom::kServer);

// Drops what a read of that host would send.
void ExpireCookies(TextView host);
// The user has logged in there: what a read of that host would send is spared from now on.
void KeepLogin(TextView url);
// Drops what sites have set on readers that never logged in: before each link of a batch. Sites at
// which the browser has a window open are spared, or a login there would say "页面已过期".
void ClearVisitCookies();
// For the windows of the browser: one has opened that page or frame; it has closed.
void SpareCookiesOf(const void* window, TextView url);
void SpareNoMoreFor(const void* window);
// For tests: forgets everything and lets go of the file, as if the program had just been started.
void ClearCookies();

// Reads the kept cookies and keeps them in that file from now on; those that a server
// meant for one session only end with the program, unless they belong to a login. Without
// it (tests) the store lives in memory only.
void KeepCookiesIn(TextView file);

// The embedded browser listens here: (address, Set-Cookie value), first for every cookie
// of the store, then for each that is set or expired; ("", "") when the store was cleared.
// Called on the thread that changed the store; it must return at once and not use the
// store itself.
using CookieListener = std::function<void(const Text& url, const Text& setCookie)>;
void ListenToCookies(CookieListener listener);

}  // namespace vantorel
