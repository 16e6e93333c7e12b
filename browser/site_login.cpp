#include "browser/site_login.h"

#include "item/addresses.h"
#include "platform/cookies.h"
#include "toolkit/desktop_link.h"
#include "toolkit/escapes.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

const Text kTaobaoLogin = "https://login.taobao.com/member/login.jhtml?";
const Text kMember = "style=mini&from=b2b&newMini=true&full_redirect=true&redirect_url=";
// 1688 signs its members in by two jumps of its own, each of which is told where to go on.
const Text kJumps =
    "https%3A%2F%2Flogin.1688.com%2Fmember%2Fjump.htm%3Ftarget%3D"
    "https%253A%252F%252Flogin.1688.com%252Fmember%252FmarketSigninJump.htm%253FDone%253D";

}  // namespace

// All of these sites speak https, however the address was written.
Text LoginPage(TextView address) {
  const auto isOf = [&](TextView site) { return Contains(address, site); };
  const Text then = UrlEncodeGbk(WithHttps(Text(address)));
  // The login and each of the two jumps decode it once.
  if (isOf("1688.com")) return kTaobaoLogin + kMember + kJumps + UrlEncodeGbk(UrlEncodeGbk(then));
  if (isOf("aliexpress.")) return "https://login.aliexpress.com/buyer.htm?return=" + then;
  if (isOf(".tmall.")) return "https://login.tmall.com/?redirectURL=" + then;
  if (isOf(".taobao.") || isOf(".jiyoujia.")) return kTaobaoLogin + "redirectURL=" + then;
  return address;
}

Text MemberLoginPage(TextView address) {
  if (LoginPage(address) == address) return Text(address);
  if (Contains(address, "aliexpress.")) return AliExpressLoginPage(address);
  return kTaobaoLogin + kMember + UrlEncodeText(WithHttps(Text(address)));
}

Text AliExpressLoginPage(TextView address) {
  return "https://login.aliexpress.com/buyer.htm?from=sm&return_url=" +
         UrlEncodeGbk(WithHttps(Text(address)));
}

void ToggleLoginBrowser(BrowserView& browser, TextView address) {
  ToggleBrowserAt(browser, LoginPage(DesktopLink(address)));
}

void ToggleBrowserAt(BrowserView& browser, TextView page) {
  const bool show = !browser.visible();
  browser.SetVisible(show);
  if (!show) return;
  browser.onChange = [&browser] {
    if (browser.loaded()) KeepLogin(browser.url());
  };
  browser.Navigate(page);
}

}  // namespace vantorel
