// Where users log in to a site. Window thread.
#pragma once

#include "platform/browser_view.h"

namespace vantorel {

// The login page of the address's site, which leads to the address afterwards; the address itself
// where the program knows no login page.
Text LoginPage(TextView address);
// The same through Taobao's small login page, which serves Tmall and 1688 too. AliExpress has
// members of its own.
Text MemberLoginPage(TextView address);
Text AliExpressLoginPage(TextView address);

// Button "访问" of the tools: shows the login page of the address's site, or hides the browser
// again. A login made there is kept.
void ToggleLoginBrowser(BrowserView& browser, TextView address);
// The same with the page itself in place of its login page.
void ToggleBrowserAt(BrowserView& browser, TextView page);

}  // namespace vantorel
