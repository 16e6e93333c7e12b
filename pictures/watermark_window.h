// Where the user sets up both watermarks and drags them into place on a sample photograph.
// The settings are read when it opens and written by its save button.
#pragma once

#include "pictures/watermark_settings.h"
#include "platform/window.h"

namespace vantorel {

// clang-format off
struct WatermarkSettingsWindow : Window {
  WatermarkSettingsWindow();

  // The preview
  Label      标签1{this, {9, 11, 200, 18}, "拖动水印设置位置："};
  PictureBox 图片框1{this, {9, 35, 400, 400}};
  PictureBox 图片框2{&图片框1, {0, 0, 50, 25}};       // where the mark is
  Label      透明标签8{&图片框1, {10, 60, 100, 23}};  // where the text is

  // Text
  GroupBox 分组框1{this, {418, 21, 362, 136}};
  CheckBox 选择框5{this, {422, 5, 120, 20}, "开启文字水印"};
  CheckBox 选择框6{&分组框1, {12, 12, 70, 20}, "主图"};
  CheckBox 选择框7{&分组框1, {88, 12, 70, 20}, "属性图"};
  CheckBox 选择框8{&分组框1, {164, 12, 70, 20}, "描述图"};
  Label    标签2{&分组框1, {12, 43, 62, 18}, "文字内容："};
  EditBox  编辑框7{&分组框1, {72, 40, 66, 24}};
  RadioBox 单选框4{&分组框1, {144, 42, 48, 20}, "标题"};
  RadioBox 单选框5{&分组框1, {194, 42, 48, 20}, "行号"};
  RadioBox 单选框6{&分组框1, {244, 42, 36, 20}, "无", true};
  EditBox  编辑框8{&分组框1, {284, 40, 66, 24}};
  Label    标签3{&分组框1, {12, 74, 62, 18}, "文字位置："};
  DropList 组合框4{&分组框1, {72, 71, 66, 24}, {"左边", "右边"}, 0};
  EditBox  编辑框9{&分组框1, {144, 71, 56, 24}};
  DropList 组合框5{&分组框1, {222, 71, 66, 24}, {"顶边", "底边"}, 0};
  EditBox  编辑框10{&分组框1, {294, 71, 56, 24}};
  Label    标签4{&分组框1, {12, 105, 62, 18}, "水印字体："};
  DropList 组合框1{&分组框1, {72, 102, 128, 24}, {}};
  Label    标签5{&分组框1, {208, 105, 38, 18}, "字号："};
  EditBox  编辑框11{&分组框1, {244, 102, 36, 24}, "36"};
  Label    标签6{&分组框1, {288, 105, 38, 18}, "颜色："};
  ColorBox 颜色选择器1{&分组框1, {322, 102, 28, 24}};

  // Mark picture
  GroupBox 分组框2{this, {418, 179, 362, 167}};
  CheckBox 选择框4{this, {422, 163, 120, 20}, "开启图片水印"};
  CheckBox 选择框1{&分组框2, {12, 12, 70, 20}, "主图"};
  CheckBox 选择框2{&分组框2, {88, 12, 70, 20}, "属性图"};
  CheckBox 选择框3{&分组框2, {164, 12, 70, 20}, "描述图"};
  Label    标签7{&分组框2, {12, 43, 62, 18}, "水印文件："};
  EditBox  编辑框1{&分组框2, {72, 40, 216, 24}, Lines::kPath};
  Button   按钮1{&分组框2, {294, 39, 56, 26}, "选择"};
  Label    标签8{&分组框2, {12, 74, 62, 18}, "水印位置："};
  DropList 组合框2{&分组框2, {72, 71, 66, 24}, {"左边", "右边"}, 0};
  EditBox  编辑框5{&分组框2, {144, 71, 56, 24}};
  DropList 组合框3{&分组框2, {222, 71, 66, 24}, {"顶边", "底边"}, 0};
  EditBox  编辑框6{&分组框2, {294, 71, 56, 24}};
  Label    标签9{&分组框2, {12, 105, 62, 18}, "水印大小："};
  Label    标签10{&分组框2, {72, 105, 38, 18}, "宽度："};
  EditBox  编辑框2{&分组框2, {108, 102, 56, 24}, "100"};
  Label    标签11{&分组框2, {180, 105, 38, 18}, "高度："};
  EditBox  编辑框3{&分组框2, {216, 102, 56, 24}, "50"};
  Label    标签13{&分组框2, {12, 137, 62, 18}, "水印风格："};
  RadioBox 单选框1{&分组框2, {72, 136, 64, 20}, "不透明"};
  RadioBox 单选框2{&分组框2, {146, 136, 56, 20}, "滤色"};
  RadioBox 单选框3{&分组框2, {212, 136, 56, 20}, "溶解", true};

  // Both
  Label    标签14{this, {422, 356, 62, 18}, "图片品质："};
  Slider   滑块条1{this, {482, 354, 236, 22}, {1, 100, 1, 10, 10}, 75};
  EditBox  编辑框4{this, {724, 353, 56, 24}, "75"};
  CheckBox 选择框9{this, {9, 443, 168, 20}, "智能过滤图片宽度低于："};
  EditBox  编辑框12{this, {177, 441, 46, 24}, "500"};
  Label    标签15{this, {228, 444, 146, 18}, "像素 或者 图片高度低于："};
  EditBox  编辑框13{this, {374, 441, 46, 24}, "50"};
  Label    标签16{this, {425, 444, 140, 18}, "像素时不添加水印。"};
  Label    标签12{this, {422, 398, 236, 18}, "（保存设置后先下载一个商品调试效果）"};
  Button   按钮2{this, {664, 388, 116, 38}, "保存设置"};

 private:
  void LoadWatermarkSettings();
  std::vector<SettingValue> Values() const;  // as the window shows them
  void SaveWatermarkSettings();
  void ToggleTextWatermarkControls();
  void TogglePictureWatermarkControls();
  void ToggleSizeFilterControls();
  WatermarkSettings Shown() const;
  void ShowNumbersInForce();
  void ShowPreview();
  void DrawPreview();
  void ChooseWatermarkFile();
  void TakeOverPlace(const Place& place, int width, DropList& side, EditBox& left, DropList& edge,
                     EditBox& top);

  std::vector<SettingValue> opened_;  // what the window showed of the settings when it opened
  Picture mark_;                      // a large one takes long to read
  bool previewIsDue_ = false, isDragged_ = false;
};
// clang-format on

}  // namespace vantorel
