// The windows in which the user logs in, passes a check or watches a page arrive. Each says what
// to do and whose page it shows. AskBrowser() opens and closes them, all but the
// InternalBrowserWindow, which the user opens by the menu.
#pragma once

#include <optional>

#include "platform/browser_view.h"
#include "platform/window.h"

namespace vantorel {

struct BrowserWindow : Window {
  explicit BrowserWindow(TextView caption, WindowSize size = {1100, 700}, TextView whatToDo = {});

  Label 标签1;  // what to do: usually how the download goes on
  Label 标签2;  // the page's host, so that the user sees whom he gives a password
  BrowserView 超文本浏览框1;

  // For WindowInUse: requests take turns, and the one whose turn it is sets `service`.
  Queue requests;
  struct Service {
    bool hidden = false;  // opens unseen
    Answer<bool> closed;  // given when the user closes the window, which only hides it
  };
  std::optional<Service> service;  // window thread
};

// clang-format off
struct TaobaoLoginWindow : BrowserWindow {
  TaobaoLoginWindow();
  Button 按钮1{this, {620, 4, 90, 26}, "刷新一下"};
};
// clang-format on
struct MemberLoginBrowserWindow : BrowserWindow {
  MemberLoginBrowserWindow() : BrowserWindow("请登录阿里巴巴/淘宝会员") {}
};
struct CaptchaLoginWindow : BrowserWindow {
  CaptchaLoginWindow() : BrowserWindow("请按提示登录后再操作") {}
};
struct ShopPageCaptureWindow : BrowserWindow {  // never seen
  ShopPageCaptureWindow() : BrowserWindow("") {}
};
struct ItemPageBrowserWindow : BrowserWindow {
  ItemPageBrowserWindow() : BrowserWindow("请等待宝贝显示出来，要求登录时请登录") {}
};
struct ListPageBrowserWindow : BrowserWindow {
  ListPageBrowserWindow() : BrowserWindow("请登录或通过验证") {}
};
struct ItemPageVerifyWindow : BrowserWindow {
  ItemPageVerifyWindow() : BrowserWindow("请按网页提示登录或验证") {}
};
struct AliExpressLoginWindow : BrowserWindow {
  AliExpressLoginWindow();
};
struct WeiboLoginWindow : BrowserWindow {
  WeiboLoginWindow() : BrowserWindow("先登录新浪微博再操作", {1115, 647}) {}
};
struct QqLoginWindow : BrowserWindow {
  QqLoginWindow() : BrowserWindow("请先登录QQ，再用快速登录您的QQ空间并继续操作", {999, 571}) {}
};

// "先登录再下图": the user logs in where he likes, for the downloads to come. Closing only hides
// it.
// clang-format off
struct InternalBrowserWindow : BrowserWindow {
  InternalBrowserWindow();
  EditBox 地址框{this, {230, 5, 600, 24}};  // Enter opens the address in it
  Text openedFor;                           // the page that wants the login
};
// clang-format on
void OpenInternalBrowser();

}  // namespace vantorel
