// "搜索宝贝下载": the links that a marketplace finds for each keyword, below a line that gives them
// a subfolder of their own. searches/ has a file for each site.
#pragma once

#include "collectors/searches/searches.h"
#include "tools/tool_job.h"

namespace vantorel {

// clang-format off
struct ItemSearchWindow : Window {
  ItemSearchWindow();

  Label       透明标签1{this, {14, 16, 60, 18}, "关键词："};
  EditBox     编辑框1  {this, {76, 12, 226, 104}, Lines::kMany};  // one a line
  Label       透明标签2{this, {316, 16, 52, 18}, "类型："};
  DropList    组合框1  {this, {370, 12, 92, 26}, MarketplaceNames(), 0};
  Label       透明标签3{this, {478, 16, 68, 18}, "排序方式："};
  DropList    组合框2  {this, {550, 12, 116, 26}, kSearchSortLabels, 0};
  Label       透明标签4{this, {316, 55, 52, 18}, "第："};
  EditBox     编辑框2  {this, {370, 50, 48, 28}, "1"};
  Label       透明标签5{this, {424, 55, 64, 18}, "页 到 第："};
  EditBox     编辑框4  {this, {490, 50, 48, 28}, "3"};
  Label       透明标签6{this, {544, 55, 16, 18}, "页"};
  Label       透明标签7{this, {316, 94, 56, 18}, "速度：快"};
  Slider      滑块条1  {this, {376, 90, 162, 26}, {.least = 1, .most = 20, .page = 5}, 10};  // tenths of a second between pages
  Label       透明标签8{this, {544, 94, 16, 18}, "慢"};
  Button      按钮1    {this, {574, 50, 92, 66}, "搜索"};

  ProgressBar 进度条1  {this, {14, 124, 652, 12}};
  EditBox     编辑框3  {this, {14, 144, 652, 350}, Lines::kMany};  // marker lines and links
  Label       标签1    {this, {14, 504, 550, 36}};                 // the count, and what went wrong
  Button      按钮2    {this, {574, 504, 92, 34}, "确定"};

 private:
  static std::vector<Text> MarketplaceNames();
  void StartSearch();
  void RunKeywordSearch(LinkRun& run, const std::vector<Text>& keywords, int firstPage);
  void OfferToClear();

  ToolJob searching_{this, {.disabled = {&按钮1, &按钮2, &编辑框1, &组合框1, &组合框2, &编辑框2}}};
};
// clang-format on

}  // namespace vantorel
