// Size and margins of the picture that is current in the stitching window's list.
#pragma once

#include "platform/window.h"

namespace vantorel {

// clang-format off
struct StitchPictureSettingsWindow : Window {
  StitchPictureSettingsWindow();

  Label    标签1{this, {20, 21, 64, 18}, "图片宽度："};
  EditBox  编辑框1{this, {84, 18, 150, 24}};
  Label    标签2{this, {20, 55, 64, 18}, "图片高度："};
  EditBox  编辑框2{this, {84, 52, 150, 24}};
  Label    标签3{this, {20, 89, 64, 18}, "左 边 距："};
  EditBox  编辑框3{this, {84, 86, 150, 24}};
  Label    标签4{this, {20, 123, 64, 18}, "顶 边 距："};
  EditBox  编辑框4{this, {84, 120, 150, 24}};
  Button   按钮1{this, {84, 156, 150, 36}, "确定"};
  Label    标签5{this, {20, 227, 64, 18}, "预览比例："};
  DropList 组合框1{this, {84, 224, 150, 24}, {"100%", "90%", "80%", "70%", "60%", "50%"}, 0};
  Button   按钮2{this, {84, 260, 150, 30}, "预览结果"};
  PictureBox 图片框1{this, {258, 4, 592, 568}};
  PictureBox 画板1{&图片框1, {0, 0, 592, 568}};  // the picture as it will stand

 private:
  void LoadSinglePictureSettings();
  void PreviewSinglePicture();
  void ApplySinglePictureSettings();
};
// clang-format on

}  // namespace vantorel
