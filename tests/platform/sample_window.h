// A window with every kind of unit.
#pragma once

#include "platform/window.h"

namespace vantorel {

// clang-format off
struct SampleWindow : Window {
  // The units get this as their parent while the members are built in the order they stand in. A
  // unit must therefore come after the one it is put into.
  SampleWindow() : Window("样例窗口：每一种单元", {760, 520}, Border::kResizable) {}

  // The number is the depth in the menu. No entry names the one above it, so the order decides:
  // 旧模式 with 2 belongs to 模式, the last entry with 1 before it.
  MenuEntry 程序{this, 0, "程序(&F)"};
  MenuEntry 保存{this, 1, "保存当前网址", "Ctrl+S"};
  MenuEntry 横线{this, 1, "-"};
  MenuEntry 模式{this, 1, "速卖通下载模式"};
  MenuEntry 旧模式{this, 2, "旧模式", "", MenuEntry::kChecked};
  MenuEntry 新模式{this, 2, "新模式"};
  MenuEntry 关闭{this, 1, "关闭程序(&X)"};
  MenuEntry 帮助{this, 0, "帮助(&H)"};
  MenuEntry 关于{this, 1, "关于", "Ctrl+F1"};
  PopupMenu 右键{this};
  // These two start at depth 1 and belong to 右键 because they follow it.
  MenuEntry 全选{this, 1, "全选"};
  MenuEntry 复制{this, 1, "复制"};

  Label 标签1{this, {11, 14, 200, 12}, "淘宝、天猫、1688、京东等宝贝地址："};
  EditBox 编辑框1{this, {8, 36, 440, 110}, Lines::kMany,
                   "https://item.taobao.com/item.htm?id=1\r\n每行一个。"};
  GroupBox 分组框1{this, {8, 156, 300, 80}, "下载选项"};
  // Places inside a group count from its corner: 16, 24 here is 24, 180 in the window.
  CheckBox 选择框1{&分组框1, {16, 24, 75, 16}, "下载主图", true};
  CheckBox 选择框2{&分组框1, {106, 24, 75, 16}, "下载细节图"};
  CheckBox 选择框3{&分组框1, {196, 24, 90, 16}, "下载手机详情"};
  RadioBox 单选框1{&分组框1, {16, 50, 60, 16}, "独立包", true};
  RadioBox 单选框2{&分组框1, {106, 50, 60, 16}, "复合包"};
  DropList 组合框1{this, {320, 164, 60, 20}, {"加", "减", "乘", "除"}, 0};
  EditBox 编辑框2{this, {390, 164, 58, 20}, "12.5"};
  ColorBox 颜色选择器1{this, {320, 196, 60, 20}, 0x3070E0};
  Button 按钮1{this, {390, 192, 58, 28}, "浏览"};
  Slider 滑块条1{this, {8, 246, 200, 24}, {.least = 1, .most = 100, .tick = 10}, 30};
  ProgressBar 进度条1{this, {220, 252, 228, 10}};
  ListView 超级列表框1{this, {8, 284, 440, 190},
      {{"标题", 200}, {"价格", 80, Align::kRight}, {"店铺", 120}}, ListView::kWithTicks};
  PictureBox 图片框1{this, {460, 36, 280, 200}};
  // Lies on the picture box and moves with it.
  Label 透明标签1{&图片框1, {20, 20, 100, 24}, "Vantorel"};
  ScrollBar 横向滚动条1{this, {460, 240, 280, 16}, ScrollBar::kHorizontal};
  RichEditBox 超级编辑框1{this, {460, 284, 280, 100}, "1、淘宝网 https://www.taobao.com\r\n2、京东"};
  Button 按钮2{this, {460, 400, 162, 59}, "立即下载"};
  Button 超级按钮1{this, {632, 400, 108, 30}, "导出表格", Look::kFlat};
  Label 标签2{this, {8, 484, 440, 12}, "欢迎使用，快速打造您的网络商城！"};
  Timer 时钟1{this};
  TrayIcon 托盘{this};
  BalloonTip 气球提示框1{this};
  // Takes what is dropped on 编辑框1, not on the whole window.
  DropTarget 拖放对象1{&编辑框1};
};
// clang-format on

}  // namespace vantorel
