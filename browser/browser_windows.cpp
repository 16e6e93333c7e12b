#include "browser/browser_windows.h"

#include <algorithm>

#include "browser/site_login.h"
#include "fetch/replies.h"
#include "platform/cookies.h"
#include "platform/settings.h"
#include "shell/main_window.h"
#include "shell/program_state.h"
#include "toolkit/desktop_link.h"
#include "toolkit/links.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr int kBar = 34;  // height of the labels above the page
constexpr TextView kHowItGoesOn =
    "登录或验证后自动继续，也可以自己关闭本窗口。没有完成就关闭，本次不再询问该网站";
constexpr TextView kSomeSite = "https://www.taobao.com/";

// That of the site that has asked for a login last, else the first link that waits in the box.
Text PageToLogInFor() {
  if (const Text page = g_loginWantedAt; !page.empty()) return page;
  for (const Text& line : Split(TheWindow<MainWindow>().linkBox.text(), "\r\n")) {
    if (!IsMarkerLine(line) && Contains(line, ".")) return DesktopLink(line);
  }
  return Text(kSomeSite);
}

}  // namespace

BrowserWindow::BrowserWindow(TextView caption, WindowSize size, TextView whatToDo)
    : Window(caption, size, Border::kResizable,
             {std::min(size.width, 640), std::min(size.height, 360)}),
      标签1(this, {10, 7, 600, 20}, whatToDo.empty() ? kHowItGoesOn : whatToDo),
      标签2(this, {size.width - 310, 7, 300, 20}, "", Align::kRight),
      超文本浏览框1(this, {0, kBar, size.width, size.height - kBar}) {
  onCreated = [this] {
    if (service && service->hidden) SetVisible(false);
  };
  onResize = [this] {
    const Place inside = place();
    标签2.MoveTo(inside.width - 310, 7);
    超文本浏览框1.Resize(inside.width, inside.height - kBar);
  };
  // While a request uses the window, closing only hides it: the request reads the page one last
  // time, and then closes it.
  onMayClose = [this] {
    if (!service) return true;
    SetVisible(false);
    service->closed.Give(true);
    return false;
  };
  onDestroy = [this] {
    if (service) service->closed.Give(true);
    service.reset();
  };
  超文本浏览框1.onChange = [this] {
    const Text url = 超文本浏览框1.url();
    const Text host = UpTo(After(url, "://"), "/");
    标签2.SetText(host.empty() ? Text() : UpTo(url, "://") + "://" + host);
  };
}

TaobaoLoginWindow::TaobaoLoginWindow()
    : BrowserWindow("请登录淘宝后再操作！随便登录淘宝买家号或卖家号都可以。") {
  onCreated = [this, created = onCreated] {
    created();
    const auto& main = TheWindow<MainWindow>();
    if (main.visible()) SetPlace(main.place());
  };
  按钮1.onClick = [this] { 超文本浏览框1.Reload(); };
}

AliExpressLoginWindow::AliExpressLoginWindow() : BrowserWindow("请登录验证") {
  onCreated = [this, created = onCreated] {
    created();
    const Text account = Setting("速卖通", "账号");  // the user's there, if the file has one
    if (!account.empty()) 超文本浏览框1.FillIn("aliexpress.com", "fm-login-id", account);
  };
}

InternalBrowserWindow::InternalBrowserWindow()
    : BrowserWindow("先登录再下图", {1100, 700}, "登录后关闭本窗口，再开始下载。网址：") {
  // Behind the last box of a login comes its first again, and never one that shows a password.
  onCreated = [this] { 地址框.LeaveOutOfTabs(); };
  onResize = [this, resized = onResize] {
    resized();
    地址框.Resize(std::max(200, place().width - 地址框.place().left - 280), 24);
  };
  onMayClose = [this] {
    SetVisible(false);
    // He is through with that site: the next time it is the links in the box that count.
    if (!IsLoginOrCheck({.url = 超文本浏览框1.url()})) g_loginWantedAt = Text();
    return false;
  };
  超文本浏览框1.onChange = [this, changed = 超文本浏览框1.onChange, shown = Text()]() mutable {
    changed();
    const Text url = 超文本浏览框1.url();
    // Only a new address is written into the box: the user may be typing there while the page
    // loads.
    if (std::exchange(shown, url) != url) 地址框.SetText(url);
    if (超文本浏览框1.loaded()) KeepLogin(url);
  };
  地址框.onKeyDown = [this](const Key& key) {
    if (key.code == 13) 超文本浏览框1.Navigate(Trim(地址框.text()));
    return true;
  };
}

void OpenInternalBrowser() {
  auto& window = TheWindow<InternalBrowserWindow>();
  const Text page = PageToLogInFor();
  const bool isOther = std::exchange(window.openedFor, page) != page || !window.visible();
  window.Open();
  if (isOther) window.超文本浏览框1.Navigate(LoginPage(page));
  window.超文本浏览框1.Focus();
}

}  // namespace vantorel
