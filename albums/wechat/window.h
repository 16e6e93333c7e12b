// 微商相册: downloads the pictures and short videos that sellers publish in WeChat, one shop or
// category a line. feed.h reads the site's lists, download.cpp saves them.
#pragma once

#include "tools/tool_job.h"

namespace vantorel {

inline constexpr TextView kWechatAddressFile = "szwegourl.txt";

struct WechatAlbumWindow : Window {
  WechatAlbumWindow();

  enum ListColumn { kFolder, kNumber, kKind, kTitle, kCount, kState };
  enum Layout { kTwoLevels, kOneLevel, kFlat };  // the items of 组合框1

  // clang-format off
  Label       透明标签1{this, {12, 8, 70, 24}, "相册网址："};
  EditBox     编辑框1{this, {82, 8, 494, 62}, Lines::kMany};
  Label       透明标签5{this, {586, 10, 116, 26}, "一行一个相册网址"};
  Button      超级按钮3{this, {704, 9, 104, 28}, "相册网址示例"};
  CheckBox    选择框11{this, {586, 44, 200, 24}, "自动删除已下载好的网址"};
  Button      按钮1{this, {820, 8, 118, 62}, "立即下载"};

  CheckBox    选择框1{this, {82, 78, 82, 26}, "下载图片", true};
  CheckBox    选择框2{this, {170, 78, 98, 26}, "下载小视频"};
  Label       透明标签7{this, {278, 78, 56, 26}, "关键字："};
  EditBox     编辑框4{this, {334, 78, 130, 26}};
  Label       透明标签8{this, {484, 78, 18, 26}, "从"};
  DatePicker  日期框1{this, {502, 78, 116, 26}};
  Label       透明标签9{this, {624, 78, 18, 26}, "到"};
  DatePicker  日期框2{this, {642, 78, 116, 26}};
  Label       透明标签4{this, {780, 78, 18, 26}, "从"};
  EditBox     编辑框2{this, {798, 78, 44, 26}, "1"};    // first page
  Label       透明标签3{this, {848, 78, 18, 26}, "到"};
  EditBox     编辑框3{this, {866, 78, 48, 26}, "100"};  // last page
  Label       透明标签2{this, {920, 78, 18, 26}, "页"};

  Label       透明标签6{this, {82, 112, 382, 26}, "微信小程序 （微商相册） 图片、小视频批量下载"};
  DropList    组合框1{this, {502, 112, 116, 26}, {"二级分类", "一级分类", "不分类"}, kTwoLevels};
  CheckBox    选择框3{this, {642, 112, 98, 26}, "文件夹编号", true};
  CheckBox    选择框4{this, {748, 112, 98, 26}, "文件夹日期"};
  CheckBox    选择框6{this, {854, 112, 84, 26}, "生成表格"};

  ListView    超级列表框1{this, {12, 146, 926, 432},
                     {{"本地路径", 0}, {"序号", 64}, {"类型", 70, Align::kCentre},
                      {.title = "相册标题", .grows = true},
                      {"数量", 70, Align::kCentre}, {"状态", 110, Align::kCentre}}};
  ProgressBar 进度条3{this, {12, 593, 266, 16}};   // lines
  ProgressBar 进度条1{this, {288, 593, 266, 16}};  // pages of one pass
  ProgressBar 进度条2{this, {564, 593, 266, 16}};  // pictures of one album, videos of one page
  Button      超级按钮1{this, {844, 586, 94, 30}, "打开文件夹"};
  StatusBar   状态条1{this, {{"鼠标移到已打勾的“下载图片”或“下载小视频”上，可设置文本记录、水印和视频位置"}}};

  // These two pop up below the box that they belong to.
  GroupBox    分组框1{this, {63, 108, 344, 104}, "TXT文本记录设置（都不打勾，就不会下载TXT文本）", GroupBox::kOpaque};
  CheckBox    选择框7{&分组框1, {19, 22, 86, 24}, "显示日期", true};
  CheckBox    选择框8{&分组框1, {117, 22, 86, 24}, "显示描述", true};
  CheckBox    选择框9{&分组框1, {215, 22, 112, 24}, "显示相册地址", true};
  GroupBox    分组框3{&分组框1, {8, 44, 328, 53}};
  CheckBox    选择框5{&分组框3, {11, 19, 86, 24}, "添加水印"};
  Button      超级按钮2{&分组框3, {109, 17, 86, 28}, "水印设置"};
  GroupBox    分组框2{this, {167, 100, 312, 56}, "视频位置设置", GroupBox::kOpaque};
  CheckBox    选择框10{&分组框2, {6, 22, 304, 24}, "单独下载视频（不勾，视频会下载到图片目录中）", true};
  // clang-format on

 private:
  void InitWechatAlbumWindow();
  void StartWechatAlbumDownload();
  void FollowMouse(int left, int top);
  void HideWechatOptionGroups();
  void ProbeWechatAlbumSite();

  ToolJob download_{
      this,
      {.disabled = {&按钮1, &编辑框1, &编辑框2, &编辑框3, &选择框1, &选择框2, &编辑框4, &组合框1,
                    &超级按钮3, &日期框1, &日期框2, &选择框3, &选择框4},
       .shown = {&进度条1, &进度条2, &进度条3}}};
};

// The job; for a worker.
void DownloadWechatAlbums(WechatAlbumWindow& window, const std::vector<Text>& lines);

}  // namespace vantorel
