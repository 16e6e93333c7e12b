// A shop that shows its items to members only. A click anywhere on its login page logs the user in
// and leads back to the item, or to a page of the shop's own.
#pragma once

#include "platform/browser_view.h"
#include "tests/support/test_server.h"
#include "tests/support/ui.h"
#include "toolkit/search.h"

namespace vantorel {

// A page in GBK.
inline TestReply PageOf(TextView content) {
  return {.headers = {"Content-Type: text/html; charset=gbk"}, .body = content};
}

// Until it has its effect: a page feels no mouse before it has been painted. Where another click
// would do harm, the first gets more time.
inline bool ClickPage(const BrowserView& browser, const std::function<bool()>& effect,
                      std::chrono::seconds each = std::chrono::seconds(1)) {
  for (int tries = 0; tries < 10; ++tries) {
    Click(browser);
    if (WaitUntil(effect, each)) return true;
  }
  return false;
}

class MembersSite : public TestServer {
 public:
  // The items are at "/item?id=1"; `item` makes their pages.
  explicit MembersSite(std::function<Text(const Text& id)> item, const Text& loginEndsAt = {}) {
    On("/item", [this, item](const TestRequest& request) -> TestReply {
      if (Contains(request.Header("Cookie"), "member=")) {
        TestReply page = PageOf(item(After(request.target, "id=")));
        page.delay = delay;
        return page;
      }
      return {.status = 302, .headers = {"Location: /login?to=" + request.target}};
    });
    On("/login", PageOf("<title>登录</title><body style='height:100vh' onclick=\""
                        "document.cookie = 'member=7; path=/';"
                        "location = '" +
                        loginEndsAt + "' || location.search.slice(4)\">"));
    if (!loginEndsAt.empty())
      On(loginEndsAt, PageOf("<title>商城首页</title><a href=/login>登录</a>"));
  }

  std::atomic<std::chrono::milliseconds> delay{};  // of the items' pages

  static bool LogIn(const BrowserView& browser) {
    return ClickPage(browser, [&] { return !Contains(browser.url(), "/login"); });
  }
};

}  // namespace vantorel
