// "直通车图片下载": the items that Taobao promotes for each keyword, as rows that can be exported,
// and their main pictures in a folder for each keyword.
#pragma once

#include "platform/shared.h"
#include "tools/download_run.h"
#include "tools/tool_boxes.h"
#include "tools/tool_job.h"

namespace vantorel {

// clang-format off
struct PromotedItemImageWindow : Window {
  PromotedItemImageWindow();

  enum Cell { kFolder, kNumber, kTitle, kPrice, kBuyers, kShop, kState };

  Label       透明标签1  {this, {14, 16, 60, 18}, "关键字："};
  Label       透明标签6  {this, {14, 38, 60, 18}, "一行一个"};
  EditBox     编辑框1    {this, {78, 12, 440, 96}, Lines::kMany};
  Label       透明标签2  {this, {536, 17, 68, 18}, "分析范围："};
  Label       透明标签3  {this, {606, 17, 16, 18}, "第"};
  EditBox     编辑框2    {this, {626, 12, 52, 28}, "1"};
  Label       透明标签4  {this, {684, 17, 36, 18}, "页 到"};
  EditBox     编辑框3    {this, {724, 12, 52, 28}, "2"};
  Label       透明标签5  {this, {782, 17, 16, 18}, "页"};
  Button      按钮1      {this, {826, 12, 160, 96}, "立即下载"};  // starts and stops
  ProgressBar 进度条1    {this, {536, 72, 272, 14}};              // keywords
  ProgressBar 进度条2    {this, {536, 94, 272, 14}};              // items of the page

  ListView    超级列表框1{this, {14, 120, 972, 420}, {{"路径", 0},
                                                      {"序号", 50},
                                                      {"商品名称", 330, Align::kLeft, true},
                                                      {"价格", 100, Align::kCentre},
                                                      {"付款人数", 100, Align::kCentre},
                                                      {"掌柜", 200, Align::kCentre},
                                                      {"状态", 150, Align::kCentre}}};

  Button      超级按钮3  {this, {14, 550, 70, 30}, "全选"};
  Button      超级按钮4  {this, {92, 550, 70, 30}, "反选"};
  Button      超级按钮5  {this, {170, 550, 130, 30}, "导出EXCEL表格"};
  Button      超级按钮2  {this, {886, 550, 100, 30}, "打开文件夹"};
  Label       透明标签7  {this, {14, 588, 972, 22}, {}, Overflow::kElided};  // the status
  BalloonTip  气球提示框1{this};

 private:
  void StartPromotedImageDownload();
  void DownloadPromotedItemImages(const std::vector<Text>& keywords, PageRange pages);
  void InvertPromotedListSelection();

  Shared<Text> exportName_;  // the folder of the last run
  ToolJob download_{this, {.disabled = {&编辑框1, &编辑框2, &编辑框3, &超级按钮3, &超级按钮4, &超级按钮5},
                           .shown = {&进度条1, &进度条2},
                           .stop = {&按钮1, "停止下载", "正在停止中"}}};
};
// clang-format on

}  // namespace vantorel
