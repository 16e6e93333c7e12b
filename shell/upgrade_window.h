// "升级软件": what is new, and the ways to get it.
//
// The new version is a package of the update site (maker.h). It is unpacked into the program
// folder only when its signature, published beside it, fits the build's public key.
#pragma once

#include "platform/window.h"

namespace vantorel {

// clang-format off
struct UpgradeWindow : Window {
  UpgradeWindow();

  Label       标签1{this, {16, 16, 70, 20}, "当前版本："};
  Label       标签3{this, {86, 16, 130, 20}};
  Label       标签2{this, {236, 16, 70, 20}, "最新版本："};
  Label       标签4{this, {306, 16, 130, 20}};
  Label       标签5{this, {16, 44, 528, 20}, "更新日志：    （软件只有不断更新，才能不断完善，再次感谢您的理解和支持！）"};
  RichEditBox 超级编辑框1{this, {16, 68, 528, 232}};
  Label       标签6{this, {16, 310, 528, 40}, "如果电脑上有安装360防毒软件，请升级软件后重新添加信任！"
                   "升级后，建议手动删除旧版本，勿重复打开旧版本来重复升级！"};
  Button      按钮1{this, {16, 362, 168, 38}, "立刻升级软件"};
  Button      超级按钮1{this, {196, 362, 168, 38}, "暂时不升级"};
  Button      超级按钮2{this, {376, 362, 168, 38}, "从官网手动下载"};

 private:
  void InitUpgradeWindow();
  void LoadUpdateLog();
  void CheckForNewVersion();
  void ConfirmNoUpgrade();
  void OpenManualDownload();
};
// clang-format on

// Fetches the package, unpacks it and starts the new program in place of this one.
// clang-format off
struct UpdateProgressWindow : Window {
  UpdateProgressWindow();

  ProgressBar 进度条1{this, {20, 24, 380, 22}};

 private:
  void DownloadUpdate();
};
// clang-format on

}  // namespace vantorel
