#include "app/bind.h"
#include "pictures/watermark_window.h"
#include "shell/advanced_settings_window.h"
#include "shell/maker.h"
#include "shell/supported_sites_window.h"
#include "tests/shell/started_window.h"

namespace vantorel {
namespace {

class Tools : public StartedWindow {
 protected:
  // As the user does it: in front, and then the key.
  void PressInFront(TextView keys) {
    window.Open();
    Click(window.编辑框4);
    Press(window, keys);
  }
};

TEST_F(Tools, OpenByMenuKeyAndButton) {
  BindTools();
  Start();
  ChooseEntry(window.支持哪些平台);
  SupportedSitesWindow& sites = TheWindow<SupportedSitesWindow>();
  EXPECT_TRUE(sites.isOpen());
  Click(sites.按钮1);
  PressInFront("F6");
  EXPECT_TRUE(sites.isOpen());
  Click(sites.按钮1);

  int opened = 0;
  const auto look = [&](Window& tool) {
    WhenOpen(tool, [&] {
      ++opened;
      tool.Close();
    });
  };
  look(TheWindow<WatermarkSettingsWindow>());
  PressInFront("Ctrl+F3");
  look(TheWindow<WatermarkSettingsWindow>());
  Click(window.按钮11);
  look(TheWindow<AdvancedSettingsWindow>());
  PressInFront("Ctrl+F2");
  EXPECT_EQ(opened, 3);
}

TEST_F(Tools, WhatNeedsAnAddressIsDisabledWithoutOne) {
  BindTools();
  Start();
  EXPECT_FALSE(window.打开官方网站.enabled());
  EXPECT_FALSE(window.检查更新.enabled());
  EXPECT_TRUE(window.误报说明.enabled());
}

}  // namespace
}  // namespace vantorel
