// The program's one cookie store: every HTTP read and the embedded browser share it.
// It is kept between runs in a file that only the user can read. Any thread.
#pragma once

#include <functional>

#include "toolkit/text.h"

namespace vantorel {

// The cookies that a read of that address would send, "name=value" joined by "; ";
// those marked HTTP-only too.
Text CookiesFor(TextView url);
// A Set-Cookie line as the server of that address would send it, without the name.
void StoreCookie(TextView url, TextView setCookie);
void ClearCookies();
// Reads the kept cookies and keeps them in that file from now on. Without it (tests) the
// store lives in memory only.
void KeepCookiesIn(TextView file);

// The embedded browser listens here for what other reads store: (address, Set-Cookie
// value), called on the thread that stored it; ("", "") when the store was cleared.
using CookieListener = std::function<void(const Text& url, const Text& setCookie)>;
void ListenToCookies(CookieListener listener);

}  // namespace vantorel
