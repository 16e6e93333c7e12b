// "误报说明": why security software may warn of the program and what to do then.
#pragma once

#include <atomic>

#include "platform/window.h"

namespace vantorel {

struct AntivirusHelpWindow : Window {
  AntivirusHelpWindow();

  EditBox     编辑框1{this, {14, 14, 592, 330}, Lines::kWrapped};
  Button      超级链接框1{this, {14, 354, 290, 28}, "360添加信任的教程", Look::kFlat};
  Button      超级链接框3{this, {316, 354, 290, 28}, "新毒霸添加信任的说明", Look::kFlat};
  Button      超级链接框2{this, {14, 390, 290, 28}, "电脑管家添加信任的方法", Look::kFlat};
  Button      超级链接框4{this, {316, 390, 290, 28}, "WIN10自带杀毒添加信任演示", Look::kFlat};
  CheckBox    选择框1{this, {14, 441, 130, 20}, "下次不再提醒"};
  Button      超级按钮2{this, {316, 434, 139, 34}, "下载电脑管家"};
  Button      超级按钮1{this, {467, 434, 139, 34}, "我知道了"};
  ProgressBar 进度条1{this, {14, 476, 592, 4}};

 private:
  void CloseAntivirusNotice();
  void DownloadPcManagerInstaller();

  std::atomic<bool> downloading_ = false;
};

// Some seconds after the start, until the user wants no more of it.
void ShowAntivirusNotice();

}  // namespace vantorel
