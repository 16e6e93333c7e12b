// "评论图下载设置": which reviews are fetched and what is written of them.
#pragma once

#include <vector>

#include "platform/settings.h"
#include "platform/window.h"
#include "shell/options.h"

namespace vantorel {

// clang-format off
struct ReviewImageSettingsWindow : Window {
  ReviewImageSettingsWindow();

  GroupBox 分组框1{this, {14, 10, 432, 222}, "评论内容获取设置"};
  CheckBox 选择框3{&分组框1, {14, 26, 134, 20}, "不下载长度小于："};
  EditBox  编辑框2{&分组框1, {150, 24, 40, 24}, "5"};
  Label    标签1{&分组框1, {196, 28, 50, 18}, "个字符"};
  CheckBox 选择框4{&分组框1, {14, 58, 200, 20}, "过滤重复的评论内容"};
  CheckBox 选择框5{&分组框1, {14, 90, 200, 20}, "文字与图片对应编号"};
  CheckBox 选择框6{&分组框1, {14, 122, 200, 20}, "显示评论的时间"};
  CheckBox 选择框7{&分组框1, {14, 154, 200, 20}, "显示SKU名称"};
  CheckBox 选择框8{&分组框1, {14, 186, 200, 20}, "显示买家账号（不完整）"};
  Label    标签2{&分组框1, {254, 28, 170, 18}, "按关键词过滤：（一行一个）"};
  EditBox  编辑框1{&分组框1, {254, 52, 164, 156}, Lines::kMany};

  GroupBox 分组框2{this, {14, 240, 432, 86}, "评论图下载范围"};
  Label    标签3{&分组框2, {14, 28, 16, 18}, "第"};
  EditBox  编辑框16{&分组框2, {34, 24, 50, 24}, "1"};
  Label    标签4{&分组框2, {92, 28, 16, 18}, "到"};
  EditBox  编辑框17{&分组框2, {112, 24, 50, 24}, "3"};
  Label    标签5{&分组框2, {170, 28, 16, 18}, "页"};
  CheckBox 选择框1{&分组框2, {254, 26, 120, 20}, "忽略验证"};
  CheckBox 选择框2{&分组框2, {14, 56, 200, 20}, "从全部评论中获取："};

  Button   按钮1{this, {170, 340, 120, 34}, "保存设置"};

 private:
  struct Switch {
    CheckBox& box;
    Option& option;
  };

  void LoadCommentSettings();
  std::vector<SettingValue> Values() const;  // as the window shows them
  void SaveCommentSettings();

  // What the window showed when it opened.
  std::vector<SettingValue> opened_;
  Text openedWords_;
  const std::vector<Switch> switches_;
};
// clang-format on

// The range of pages in the two boxes, corrected, as it is stored.
std::vector<SettingValue> ReviewPages(const EditBox& first, const EditBox& last);

}  // namespace vantorel
