// "网址验证工具": sorts links into valid and invalid ones by keywords in their pages.
#pragma once

#include "tools/tool_job.h"

namespace vantorel {

// clang-format off
struct UrlCheckWindow : Window {
  UrlCheckWindow();

  Label       透明标签1{this, {12, 10, 220, 28}, "原网址列表：（一行一个网址）"};
  Button      按钮2    {this, {236, 10, 140, 28}, "从主窗口复制过来"};
  Label       透明标签5{this, {420, 10, 220, 28}, {}, Align::kRight};  // how many links are checked
  EditBox     编辑框1  {this, {12, 44, 628, 276}, Lines::kMany};       // the links to check

  GroupBox    分组框1  {this, {652, 14, 356, 306}, "验证规则设置"};
  RadioBox    单选框1  {&分组框1, {14, 28, 328, 22}, "按有效网址HTML代码中的关键词验证"};
  RadioBox    单选框2  {&分组框1, {14, 52, 328, 22}, "按无效网址HTML代码中的关键词验证", true};
  Label       透明标签4{&分组框1, {14, 80, 328, 22}, "HTML源代码中的关键词列表：（一行一个）"};
  EditBox     编辑框4  {&分组框1, {14, 104, 328, 136}, Lines::kMany, "商品已下架\r\n您要访问的页面不存在"};
  Button      按钮1    {&分组框1, {14, 250, 328, 44}, "开始验证"};
  ProgressBar 进度条1  {this, {12, 328, 996, 12}};

  Label       透明标签2{this, {12, 346, 100, 22}, "有效的网址："};
  Label       透明标签6{this, {116, 346, 388, 22}, {}, Align::kRight};  // how many are valid
  EditBox     编辑框2  {this, {12, 370, 492, 280}, Lines::kMany};
  Button      按钮3    {this, {12, 660, 130, 30}, "复制到主窗口中"};
  CheckBox    选择框1  {this, {154, 660, 200, 30}, "覆盖主窗口中原网址"};

  Label       透明标签3{this, {516, 346, 100, 22}, "无效的网址："};
  Label       透明标签7{this, {620, 346, 388, 22}, {}, Align::kRight};  // how many are not
  EditBox     编辑框3  {this, {516, 370, 492, 280}, Lines::kMany};
  Button      按钮4    {this, {516, 660, 130, 30}, "复制到主窗口中"};
  CheckBox    选择框2  {this, {658, 660, 200, 30}, "覆盖主窗口中原网址"};

  ToolJob check{this, {.disabled = {&按钮1, &编辑框1, &单选框1, &单选框2, &编辑框4}, .shown = {&进度条1}}};

 private:
  void LoadUrlCheckRules();
  void StartUrlValidation();
  void ValidateUrlList(const std::vector<Text>& lines);
};
// clang-format on

}  // namespace vantorel
