// "整页宝贝下载": the links on some pages of a list, a search or a category. lists/ has a file for
// each site.
#pragma once

#include "collectors/whole_shop_window.h"

namespace vantorel {

// clang-format off
struct ListPageLinksWindow : Window {
  ListPageLinksWindow();

  static constexpr TextView kExamples =
      "店铺地址输入示例：\r\n"
      "天猫列表：https://xxxx.tmall.com/search.htm?search=y\r\n"
      "淘宝列表：https://xxxx.taobao.com/search.htm?search=y&pageNo=2&v=1\r\n"
      "1688列表：https://xxxx.1688.com/page/offerlist.htm?sortType=showcase\r\n"
      "京东搜索：https://search.jd.com/Search?keyword=%E6%89%8B%E6%9C%BA&enc=utf-8 （只支持搜索页）\r\n"
      "极有家列表：https://xxxx.jiyoujia.com/search.htm?search=y&keyword=xxxx\r\n"
      "淘宝联盟搜索页：https://pub.alimama.com/promo/search/index.htm?q=xxxx&userType=1\r\n"
      "顺丰优选类目页：http://www.sfbest.com/fresh/52-0-0-0-0-2-0-0-0-0-0.html\r\n"
      "今日头条文章：https://temai.snssdk.com/article/feed/index?id=xxxxxxx\r\n"
      "敦煌网列表页：https://www.dhgate.com/wholesale/business-industrial/c011.html";

  Label       标签1    {this, {14, 16, 164, 18}, "淘宝、天猫、阿里列表地址："};
  EditBox     编辑框1  {this, {180, 11, 330, 28}};
  Label       透明标签1{this, {520, 16, 16, 18}, "从"};
  NumberBox   编辑框3  {this, {538, 11, 44, 28}, 1};
  Label       透明标签2{this, {588, 16, 16, 18}, "到"};
  NumberBox   编辑框4  {this, {606, 11, 44, 28}, 1};
  Label       透明标签3{this, {656, 16, 16, 18}, "页"};
  Button      按钮1    {this, {680, 10, 68, 30}, "获取"};
  Button      按钮4    {this, {754, 10, 62, 30}, "访问"};
  EditBox     编辑框5  {this, {14, 48, 802, 204}, Lines::kMany, kExamples};

  Label       标签2    {this, {14, 260, 136, 18}, "该列表页的宝贝链接："};
  ProgressBar 进度条1  {this, {154, 262, 662, 14}};
  EditBox     编辑框2  {this, {14, 282, 802, 236}, Lines::kMany};
  Label       标签4    {this, {14, 528, 620, 36}};  // the count, and what went wrong
  Button      按钮3    {this, {644, 526, 72, 34}, "清空"};
  Button      按钮2    {this, {724, 526, 92, 34}, "确定"};
  Label       标签5    {this, {14, 568, 802, 36}, kRetryHint};
  BrowserView 超文本浏览框1{this, {14, 46, 802, 472}};  // "访问" lays it over the examples and links

 private:
  void StartListCollect();
  void SyncPageRangeFromListAddress();
  void RewriteAddress(const Text& address);

  std::optional<Text> rewritten_;  // what RewriteAddress has set; its onChange is ignored
  ToolJob collecting_{this, {.disabled = {&按钮1, &按钮3}}};
};
// clang-format on

}  // namespace vantorel
