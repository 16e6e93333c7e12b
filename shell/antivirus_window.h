// "误报说明": why security software may warn of the program and what to do then.
#pragma once

#include <atomic>

#include "platform/window.h"

namespace vantorel {

// clang-format off
struct AntivirusHelpWindow : Window {
  AntivirusHelpWindow();

  EditBox     编辑框1{this, {14, 14, 592, 330}, Lines::kWrapped};
  Label       超级链接框1{this, {16, 354, 290, 20}, "360添加信任的教程"};
  Label       超级链接框3{this, {316, 354, 290, 20}, "新毒霸添加信任的说明"};
  Label       超级链接框2{this, {16, 380, 290, 20}, "电脑管家添加信任的方法"};
  Label       超级链接框4{this, {316, 380, 290, 20}, "WIN10自带杀毒添加信任演示"};
  CheckBox    选择框1{this, {14, 421, 130, 20}, "下次不再提醒"};
  Button      超级按钮2{this, {316, 414, 139, 34}, "下载电脑管家"};
  Button      超级按钮1{this, {467, 414, 139, 34}, "我知道了"};
  ProgressBar 进度条1{this, {14, 456, 592, 4}};

 private:
  void CloseAntivirusNotice();
  void DownloadPcManagerInstaller();

  std::atomic<bool> downloading_ = false;
};
// clang-format on

// Some seconds after the start, in a build that names guides, until the user wants no more of it.
void ShowAntivirusNotice();

}  // namespace vantorel
