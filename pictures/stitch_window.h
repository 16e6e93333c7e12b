// Joins pictures into one long picture and saves it whole or cut into slices.
//
// What needs time, drawing and saving, runs on workers; everything else on the window thread.
#pragma once

#include "pictures/stitching.h"
#include "platform/settings.h"
#include "platform/window.h"

namespace vantorel {

// clang-format off
struct ImageStitchWindow : Window {
  ImageStitchWindow();

  GroupBox 分组框1{this, {8, 4, 310, 603}, "控制台"};

  GroupBox 分组框2{&分组框1, {8, 20, 294, 96}, "第一步：设置画布"};
  Label    标签1{&分组框2, {10, 25, 62, 18}, "预置大小："};
  DropList 组合框1{&分组框2, {70, 22, 118, 24},
                   {"自定义大小", "750×500", "750×150", "750×200", "790×600", "790×150",
                    "790×200", "620×960", "480×960", "200×150"}, 0};
  CheckBox 选择框2{&分组框2, {198, 24, 92, 20}, "自适应高度"};
  Label    标签2{&分组框2, {10, 61, 38, 18}, "宽度："};
  EditBox  编辑框1{&分组框2, {46, 58, 62, 24}, "750"};
  Label    标签3{&分组框2, {118, 61, 38, 18}, "高度："};
  EditBox  编辑框2{&分组框2, {154, 58, 62, 24}, "220"};
  Button   按钮1{&分组框2, {226, 57, 58, 26}, "确定"};

  GroupBox 分组框3{&分组框1, {8, 122, 294, 218}, "第二步：选择图片"};
  Button   按钮2{&分组框3, {10, 19, 28, 24}, "+"};
  Button   按钮3{&分组框3, {41, 19, 28, 24}, "-"};
  Button   按钮6{&分组框3, {72, 19, 28, 24}, "↑"};
  Button   按钮7{&分组框3, {103, 19, 28, 24}, "↓"};
  Button   按钮8{&分组框3, {134, 19, 28, 24}, "换"};
  CheckBox 选择框1{&分组框3, {180, 21, 108, 20}, "自动缩放图片", true};
  // One a picture, from the top
  enum { kPath, kName, kWidth, kHeight, kLeft, kTop };
  ListView 超级列表框1{&分组框3, {10, 48, 274, 160},
                       {{"图片地址", 52}, {"图片", 54}, {"宽", 36}, {"高", 42}, {"左", 34},
                        {"顶", 34}}};

  GroupBox 分组框4{&分组框1, {8, 346, 294, 250}, "第三步：保存完成图"};
  Label    标签4{&分组框4, {10, 23, 50, 18}, "保存在："};
  EditBox  编辑框3{&分组框4, {58, 20, 170, 24}, Lines::kPath};
  Button   按钮4{&分组框4, {234, 19, 50, 26}, "浏览"};
  Label    标签5{&分组框4, {10, 51, 62, 18}, "图片品质："};
  Label    标签6{&分组框4, {72, 51, 14, 18}, "低"};
  Slider   滑块条1{&分组框4, {88, 49, 176, 22}, {1, 100, 1, 10}, 75};
  Label    标签7{&分组框4, {270, 51, 14, 18}, "高"};
  Label    标签8{&分组框4, {10, 77, 62, 18}, "颜色模式："};
  RadioBox 单选框1{&分组框4, {72, 76, 60, 20}, "灰色"};
  RadioBox 单选框2{&分组框4, {138, 76, 60, 20}, "真彩", true};
  Label    标签9{&分组框4, {10, 103, 62, 18}, "图像柔化："};
  Slider   滑块条2{&分组框4, {72, 101, 212, 22}, {0, 100, 1, 10}};
  GroupBox 分组框5{&分组框4, {6, 128, 282, 76}, "切片高度："};
  RadioBox 单选框3{&分组框5, {6, 20, 70, 20}, "固定高度", true};
  EditBox  编辑框4{&分组框5, {78, 18, 44, 22}, "500"};
  Label    标签10{&分组框5, {126, 21, 100, 18}, "像素（px）/张图"};
  RadioBox 单选框4{&分组框5, {6, 47, 70, 20}, "随机高度"};
  EditBox  编辑框5{&分组框5, {78, 46, 44, 22}, "50"};
  Label    标签11{&分组框5, {125, 48, 14, 18}, "到"};
  EditBox  编辑框6{&分组框5, {140, 46, 44, 22}, "200"};
  Label    标签12{&分组框5, {186, 48, 90, 18}, "像素（px）/张图"};
  Button   按钮5{&分组框4, {84, 210, 126, 32}, "保存图片"};

  PictureBox 图片框1{this, {326, 8, 800, 599}};
  PictureBox 画板1{&图片框1, {0, 0, 750, 220}, Fit::kTopLeft};  // the long picture
  ScrollBar  横向滚动条1{this, {326, 589, 782, 18}, ScrollBar::kHorizontal};
  ScrollBar  纵向滚动条1{this, {1108, 8, 18, 581}, ScrollBar::kVertical};
  BalloonTip 气球提示框1{this};

  // Set by the code that binds the window.
  std::function<Text()> pictureFolder;             // where the picture dialogs open at first
  std::function<void(bool shown)> showMainWindow;  // it hides while this one is minimised

 private:
  void LoadLongImageSettings();
  std::vector<SettingValue> Values() const;  // as the window shows them
  void LayoutStitchWindow();
  void LayoutStitchScrollBars();
  void ApplyCanvasSize();
  void ApplyPresetSize();
  void StitchImages();
  void ToggleCutHeightControls();

  void AddStitchPictures();
  void RemoveStitchRows();
  void MoveStitchRow(int by);
  void ReplaceStitchPicture();
  void OpenStitchPicture();
  std::vector<Text> RowOf(TextView path) const;

  void ChooseStitchFolder();
  void SaveStitchedImages();
  std::vector<int> SliceHeights(int whole);
  void EnableSaving(bool enabled);

  LongPicture Stitched() const;

  std::vector<SettingValue> opened_;  // what the window showed when it opened
  Text lastFolder_;  // where the picture dialogs open
  bool minimised_ = false;
  Worker drawing_;
};
// clang-format on

}  // namespace vantorel
