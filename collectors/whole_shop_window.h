// "整店宝贝下载": the link of every item of a shop. shops/ has a file for each site.
#pragma once

#include "collectors/shop_pages.h"
#include "platform/browser_view.h"
#include "platform/window.h"
#include "tools/tool_job.h"

namespace vantorel {

inline constexpr TextView kRetryHint =
    "温馨提醒您：如果获取网址失败，请多重试几次。重试5次以上还是失败的话，"
    "建议先关闭软件，然后清除缓存包括COOKIES，再关闭路由器、猫和电脑2分钟后再开启试试。";

// clang-format off
struct WholeShopLinksWindow : Window {
  WholeShopLinksWindow();

  static constexpr TextView kExamples =
      "店铺地址输入示例：\r\n"
      "天猫：https://xxxx.tmall.com\r\n"
      "淘宝：https://xxxx.taobao.com\r\n"
      "1688：https://xxxx.1688.com\r\n"
      "京东：https://mall.jd.com/index-xxxxxx.html\r\n"
      "速卖通：https://www.aliexpress.com/store/xxxxxx\r\n"
      "极有家：https://xxxx.jiyoujia.com\r\n"
      "唯品会：https://list.vip.com/xxxxxx.html\r\n"
      "雅虎商城（已关闭）：https://tw.mall.yahoo.com/store/xxxx\r\n"
      "衣联网：https://xxxx.eelly.com";

  Label       标签1{this, {14, 16, 164, 18}, "淘宝、天猫、阿里店铺地址："};
  EditBox     编辑框1{this, {180, 11, 292, 28}};
  Button      按钮1{this, {480, 10, 68, 30}, "获取"};
  Button      按钮4{this, {554, 10, 62, 30}, "访问"};
  Label       标签3{this, {14, 48, 380, 176}, kExamples};
  Label       标签7{this, {408, 56, 68, 18}, "排序方式："};
  DropList    组合框1{this, {480, 52, 136, 26}, kShopSortLabels, 0};
  Label       标签211{this, {408, 96, 18, 18}, "快"};
  Slider      滑块条1{this, {428, 92, 168, 26}, {.least = 1, .most = 3000, .page = 500}, 1500};  // ms between pages
  Label       标签8{this, {600, 96, 16, 18}, "慢"};

  Label       标签2{this, {14, 230, 96, 18}, "整店宝贝链接："};
  ProgressBar 进度条1{this, {114, 232, 310, 14}};
  Label       标签6{this, {430, 230, 186, 18}, "", Align::kRight};  // the page number, or JD's duplicates
  EditBox     编辑框2{this, {14, 252, 602, 206}, Lines::kMany};
  Label       标签4{this, {14, 468, 424, 36}};  // the count, and what went wrong
  Button      按钮3{this, {444, 466, 72, 34}, "清空"};
  Button      按钮2{this, {524, 466, 92, 34}, "确定"};
  Label       标签5{this, {14, 508, 602, 36}, kRetryHint};
  BrowserView 超文本浏览框1{this, {14, 46, 602, 412}};  // "访问" lays it over the examples and links

 private:
  void StartWholeShopCollection();

  ToolJob collecting_{this, {.disabled = {&按钮1, &按钮2, &按钮3}}};
};
// clang-format on

}  // namespace vantorel
