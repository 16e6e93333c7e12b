// "支持哪些平台": the list of sites that the program downloads from.
#pragma once

#include "platform/window.h"

namespace vantorel {

// clang-format off
struct SupportedSitesWindow : Window {
  SupportedSitesWindow();

  RichEditBox 超级编辑框1{this, {12, 12, 716, 440}};
  Button      按钮1{this, {310, 464, 120, 34}, "我知道了"};

  PopupMenu 支持右键{this, "支持右键"};
  MenuEntry 全选{this, 1, "全选"};
  MenuEntry 支持右键线{this, 1, "-"};
  MenuEntry 复制{this, 1, "复制"};
};
// clang-format on

}  // namespace vantorel
