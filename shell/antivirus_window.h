// "误报说明": why security software may warn of the program and what to do then.
#pragma once

#include <atomic>

#include "platform/window.h"

namespace vantorel {

struct AntivirusHelpWindow : Window {
  AntivirusHelpWindow();

  EditBox     编辑框1{this, {14, 14, 592, 330}, Lines::kWrapped};
  Label       超级链接框1{this, {14, 354, 180, 20}, "360添加信任的教程"};
  Label       超级链接框3{this, {314, 354, 200, 20}, "新毒霸添加信任的说明"};
  Label       超级链接框2{this, {14, 380, 180, 20}, "电脑管家添加信任的方法"};
  Label       超级链接框4{this, {314, 380, 200, 20}, "WIN10自带杀毒添加信任演示"};
  CheckBox    选择框1{this, {14, 418, 120, 20}, "下次不再提醒"};
  Button      超级按钮2{this, {314, 410, 140, 36}, "下载电脑管家"};
  Button      超级按钮1{this, {466, 410, 140, 36}, "我知道了"};
  ProgressBar 进度条1{this, {14, 452, 592, 4}};

 private:
  void CloseAntivirusNotice();
  void DownloadPcManagerInstaller();

  std::atomic<bool> downloading_ = false;
};

// Some seconds after the start, until the user wants no more of it.
void ShowAntivirusNotice();

}  // namespace vantorel
