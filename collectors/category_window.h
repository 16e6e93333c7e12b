// "分类宝贝下载": the links of the ticked categories of a shop, each category below a marker line
// that becomes its folder. categories/ has the sites.
#pragma once

#include "collectors/categories/categories.h"
#include "collectors/whole_shop_window.h"
#include "platform/shared.h"

namespace vantorel {

// clang-format off
struct CategoryDownloadWindow : Window {
  CategoryDownloadWindow();

  enum { kNumber, kAddress, kTitle };  // the columns

  Label       标签1{this, {14, 19, 68, 18}, "首页地址："};
  EditBox     编辑框1{this, {84, 14, 555, 28}};
  Button      按钮1{this, {647, 12, 142, 32}, "① 获取宝贝分类"};
  Button      按钮6{this, {797, 12, 66, 32}, "访问"};

  ListView    超级列表框1{this, {14, 54, 340, 492}, {{"序号", 72}, {"网址", 0}, {"分类标题", 220}},
                          ListView::kWithTicks};
  CheckBox    全选项{this, {14, 560, 70, 22}, "全选"};
  Button      按钮4{this, {204, 555, 150, 32}, "导出分类标题与网址"};

  Label       标签3{this, {368, 59, 68, 18}, "排序方式："};
  DropList    组合框1{this, {438, 54, 146, 28}, kShopSortLabels, 0};
  Label       透明标签1{this, {606, 59, 64, 18}, "速度： 快"};
  Slider      滑块条1{this, {672, 55, 168, 26}, {.least = 1, .most = 30, .page = 5}, 15};  // seconds before a category
  Label       透明标签2{this, {846, 59, 17, 18}, "慢"};
  CheckBox    选择框1{this, {368, 97, 116, 22}, "显示店铺名称"};
  CheckBox    选择框2{this, {492, 97, 190, 22}, "过滤京东重复SKU链接"};
  Button      按钮3{this, {721, 92, 142, 32}, "② 获取宝贝地址"};
  EditBox     编辑框2{this, {368, 134, 495, 412}, Lines::kMany};
  ProgressBar 进度条1{this, {368, 564, 495, 14}};

  Label       标签2{this, {14, 602, 640, 36}};  // the count, and what went wrong
  Button      按钮5{this, {663, 598, 80, 36}, "清空"};
  Button      按钮2{this, {751, 598, 112, 36}, "③ 确定"};
  Label       标签5{this, {14, 646, 849, 36}, kRetryHint};
  BrowserView 超文本浏览框1{this, {14, 52, 849, 538}};  // "访问" lays it over list and links

 private:
  void FetchShopCategories();
  void ShowCategories(CategoryShop shop);
  void StartCategoryLinkCollection();
  void AddRow(const ShopCategoryRow& row);
  void RestoreCategoryList();
  void SaveCategoryList();

  // Name and address of the shop whose categories were fetched last. Rows that were restored from
  // the file may be another shop's.
  SharedText namedShop_, shopName_;
  ToolJob working_{this, {.disabled = {&按钮1, &按钮2, &按钮3, &按钮5, &选择框1, &选择框2},
                          .shown = {&进度条1}}};
};
// clang-format on

}  // namespace vantorel
