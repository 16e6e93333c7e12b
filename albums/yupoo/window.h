// 又拍相册: lists a user's albums and downloads those that are ticked, with their videos,
// descriptions and one table. listing.cpp and download.cpp hold its two jobs.
#pragma once

#include "albums/album_list.h"
#include "tools/tool_job.h"

namespace vantorel {

struct YupooAlbumWindow : Window {
  YupooAlbumWindow();

  enum ListColumn { kNumber, kTitle, kCount, kState, kAddress, kFolder, kOwner };

  // clang-format off
  Label       透明标签1{this, {12, 12, 202, 28}, "又拍相册首页、分类页或相册页："};
  EditBox     编辑框1{this, {214, 12, 478, 28}};       // the address
  Label       透明标签2{this, {702, 12, 18, 28}, "第"};
  EditBox     编辑框2{this, {720, 12, 48, 28}, "1"};  // first page
  Label       透明标签3{this, {774, 12, 18, 28}, "到"};
  EditBox     编辑框3{this, {792, 12, 48, 28}, "1"};  // last page
  Label       透明标签4{this, {846, 12, 18, 28}, "页"};
  Button      按钮1{this, {874, 11, 104, 30}, "分析相册"};
  ListView    超级列表框1{this, {12, 50, 966, 512},
                     {{"序号", 80}, {.title = "标题", .width = 600, .grows = true},
                      {"照片数量", 155, Align::kCentre}, {"状态", 111, Align::kCentre},
                      {"url", 0}, {"本地路径", 0}, {"作者", 0}},
                     ListView::kWithTicks};
  CheckBox    全选项{this, {12, 581, 90, 24}, "全部选择"};
  ProgressBar 进度条1{this, {108, 576, 230, 16}};  // pages, then albums
  ProgressBar 进度条2{this, {108, 595, 230, 16}};  // albums, then pictures of one page
  CheckBox    选择框3{this, {352, 581, 110, 24}, "文件夹带编号"};
  CheckBox    选择框2{this, {466, 581, 110, 24}, "文件名带编号"};
  CheckBox    选择框1{this, {580, 581, 84, 24}, "添加水印"};
  CheckBox    选择框4{this, {668, 581, 84, 24}, "生成表格"};
  Button      按钮2{this, {758, 571, 118, 44}, "立即下载"};
  Button      超级按钮1{this, {884, 578, 94, 30}, "打开文件夹"};
  StatusBar   状态条1{this, {{"yupoo又拍相册下载", 500}, {"先分析相册，再选择相册下载"}}};

  PopupMenu 又拍菜单{this, "又拍菜单"};
  MenuEntry 打开相册网页{this, 1, "打开相册网页"};
  MenuEntry 打开下载位置{this, 1, "打开下载位置"};
  MenuEntry 分隔线{this, 1, "-"};
  MenuEntry 清空表格{this, 1, "清空表格"};
  // clang-format on

  AlbumList list{this, 超级列表框1, 全选项};

 private:
  void FillYupooPageRange();
  void StartYupooAlbumListing();
  void StartYupooAlbumDownload();
  void ShowYupooRowMenu();
  Text CurrentCell(ListColumn column) const;

  ToolJob listing_{this,
                   {.disabled = {&按钮2},
                    .shown = {&进度条1, &进度条2},
                    .stop = {&按钮1, "停止分析", "正在停止"}}};
  ToolJob download_{this,
                    {.disabled = {&按钮1, &选择框1, &选择框2, &选择框3},
                     .shown = {&进度条1, &进度条2},
                     .stop = {&按钮2, "停止下载", "正在停止"}}};
};

// The two jobs; for workers.
void ListYupooAlbums(YupooAlbumWindow& window, TextView typedAddress);
void DownloadYupooAlbums(YupooAlbumWindow& window);

}  // namespace vantorel
