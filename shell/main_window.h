// The main window: the link box, where to save, what to download, the download button, and
// every tool by menu or button.
//
// Downloads read its boxes and write its texts and bars directly, from their own threads.
// shell/start_up.h fills it; the routines of its menu and buttons are bound in app/.
#pragma once

#include "platform/window.h"
#include "shell/maker.h"

namespace vantorel {

// Stands in the link box while it holds no link.
inline constexpr TextView kLinkBoxHint =
    "复制淘宝、天猫、阿里等网店的商品连接地址粘贴到此文本框里，每行一个。";

// Stands in the corner until there are new files to count.
inline constexpr TextView kWelcome = "欢迎使用\r\n\r\nVantorel";

// The caption of the download button is the state of the batch.
inline constexpr TextView kBatchIdle = "立即下载";
inline constexpr TextView kBatchRunning = "停止";
inline constexpr TextView kBatchAtLogin = "显示登录窗口";  // it runs, and waits for the user
inline constexpr TextView kBatchStopping = "正在停止中……";

// clang-format off
struct MainWindow : Window {
  MainWindow();

  // Links
  Label     透明标签5{this, {11, 18, 620, 20}, "淘宝、天猫、1688、小红书、京东、速卖通、易贝、亚马逊、拼多多等宝贝地址："};
  EditBox   编辑框4{this, {8, 49, 1045, 405}, Lines::kMany, kLinkBoxHint};  // one a line
  DropTarget 拖放对象1{&编辑框4};
  CheckBox  选择框19{this, {693, 18, 100, 20}, "自动粘贴网址"};
  Button    按钮12{this, {797, 14, 80, 28}, "清空地址"};
  Button    按钮8{this, {892, 14, 80, 28}, "设置"};
  Label     标签3{this, {984, 19, 36, 18}, "皮肤："};
  EditBox   编辑框77{this, {1020, 16, 28, 24}, "1"};  // number of the look, 1 to 6

  // What to download
  GroupBox  分组框1{this, {13, 464, 299, 80}, "下载选项"};
  CheckBox  选择框18{&分组框1, {82, -2, 20, 18}, "同时下载视频(主图、描述、评论)"};
  CheckBox  选择框1{&分组框1, {10, 24, 90, 20}, "下载主图", true};
  CheckBox  选择框5{&分组框1, {100, 24, 90, 20}, "下载细节图", true};
  CheckBox  选择框13{&分组框1, {192, 24, 104, 20}, "下载手机详情"};
  CheckBox  选择框11{&分组框1, {10, 50, 90, 20}, "下载属性图", true};
  CheckBox  选择框6{&分组框1, {100, 50, 90, 20}, "下载其他图"};
  CheckBox  选择框12{&分组框1, {192, 50, 104, 20}, "下载评论图"};

  // How to save it
  GroupBox  分组框2{this, {317, 464, 488, 80}, "功能选项"};
  CheckBox  选择框2{&分组框2, {10, 24, 140, 20}, "智能分类保存(推荐)", true};
  CheckBox  选择框7{&分组框2, {160, 24, 110, 20}, "显示宝贝标题", true};
  CheckBox  选择框4{&分组框2, {280, 24, 200, 20}, "自动删除详情页中的外链", true};
  CheckBox  选择框8{&分组框2, {10, 50, 236, 20}, "过滤重复的图片（SKU属性图不过滤）"};
  CheckBox  选择框10{&分组框2, {250, 50, 234, 20}, "删除已下载完成的链接（断点续传）"};

  // Data packs
  GroupBox  分组框3{this, {808, 464, 243, 80}};
  CheckBox  选择框3{&分组框3, {8, 10, 134, 20}, "导出淘宝CSV数据包", true};
  CheckBox  选择框17{&分组框3, {144, 10, 96, 20}, "远程详情图"};
  Label     透明标签6{&分组框3, {8, 33, 26, 18}, "原价"};
  DropList  组合框1{&分组框3, {35, 31, 44, 22}, {"加", "减", "乘", "除"}, 0};
  EditBox   编辑框6{&分组框3, {82, 31, 38, 22}, "0"};
  Label     透明标签8{&分组框3, {123, 33, 14, 18}, "元"};
  CheckBox  选择框9{&分组框3, {144, 32, 96, 20}, "下载销售属性", true};
  RadioBox  单选框1{&分组框3, {8, 55, 62, 20}, "独立包"};        // one pack an item
  RadioBox  单选框2{&分组框3, {76, 55, 62, 20}, "复合包", true};  // one a batch
  CheckBox  选择框16{&分组框3, {144, 55, 96, 20}, "下载类目属性"};

  // Tools
  GroupBox  分组框4{this, {13, 552, 672, 60}, "常用工具"};
  Button    按钮3{&分组框4, {8, 18, 98, 35}, "整店宝贝下载"};
  Button    按钮4{&分组框4, {110, 18, 98, 35}, "宝贝分类下载"};
  Button    按钮9{&分组框4, {212, 18, 98, 35}, "整页宝贝下载"};
  Button    按钮10{&分组框4, {314, 18, 98, 35}, "长图拼接切图"};
  Button    按钮7{&分组框4, {416, 18, 98, 35}, "又拍相册下图"};
  Button    按钮11{&分组框4, {518, 18, 98, 35}, "批量加水印设置"};
  Button    超级按钮2{&分组框4, {620, 18, 46, 35}, "更多", Look::kFlat};  // the menu of tools

  // Speed, and what comes after the batch
  GroupBox  分组框5{this, {693, 552, 176, 112}, "批量下载速度"};
  Label     标签211{&分组框5, {10, 25, 16, 18}, "快"};
  Slider    滑块条1{&分组框5, {27, 24, 112, 20}, {1, 30000, 1, 500, 100}, 1};  // ms between links
  Label     标签4{&分组框5, {145, 25, 16, 18}, "慢"};
  GroupBox  分组框7{&分组框5, {5, 42, 166, 64}};
  CheckBox  选择框14{&分组框7, {6, 12, 158, 20}, "下图完成后自动关闭软件"};
  CheckBox  选择框15{&分组框7, {6, 36, 158, 20}, "下图完成后自动关闭电脑"};

  Button    按钮2{this, {878, 552, 173, 59}, kBatchIdle};  // starts and stops a batch

  // Where to save
  Label     透明标签3{this, {16, 625, 64, 18}, "保存位置："};
  EditBox   编辑框2{this, {80, 621, 448, 24}, Lines::kPath};
  Button    按钮1{this, {534, 620, 60, 26}, "浏览"};
  Button    按钮5{this, {600, 620, 85, 26}, "打开文件夹"};
  Label     标签7{this, {80, 649, 600, 16}, "友情提示：下载前请先选择好路径，下载后不要改变路径，否则数据包中显示不了图片的。"};

  // What is going on
  Label     透明标签4{this, {877, 621, 168, 43}, kWelcome};                    // new files
  ProgressBar 进度条1{this, {16, 667, 1030, 10}};                            // of the item
  Label     标签1{this, {16, 678, 620, 18}, "欢迎使用《Vantorel》，快速打造您的网络商城！", Overflow::kElided};

  // The maker's two customer groups and studio, when the build names them
  Label     透明标签2{this, {650, 678, 125, 18}, g_maker.groupNames[0]};
  Label     透明标签9{this, {780, 678, 125, 18}, g_maker.groupNames[1]};
  Label     透明标签7{this, {910, 678, 136, 18}, g_maker.studioName, Align::kRight};

  Timer 时钟3{this};   // batch: the next link
  Timer 时钟8{this};   // offers a newer version
  Timer 时钟9{this};   // fetches a newer version
  Timer 时钟19{this};  // antivirus notice
  Timer 删除时钟{this};  // takes finished links out of the box
  Timer 关闭时钟{this};  // ends the program behind the last tool

  // What the rest of the program calls them
  EditBox& linkBox = 编辑框4;
  Button& downloadButton = 按钮2;
  Label& statusLine = 标签1;
  Label& fileCount = 透明标签4;
  ProgressBar& itemProgress = 进度条1;
  Timer& nextLinkTimer = 时钟3;

  MenuEntry 程序{this, 0, "程序(&F)"};
  MenuEntry 保存当前网址{this, 1, "保存当前网址", "Ctrl+S"};
  MenuEntry 先登录再下图{this, 1, "先登录再下图"};
  MenuEntry 程序线1{this, 1, "-"};
  MenuEntry 打开官方网站{this, 1, "打开官方网站(&U)"};
  MenuEntry 检查更新{this, 1, "检查更新", "Ctrl+D"};
  MenuEntry 创建桌面快捷方式{this, 1, "创建桌面快捷方式", "F11"};
  MenuEntry 程序线2{this, 1, "-"};
  MenuEntry 关闭程序{this, 1, "关闭程序(&X)"};

  MenuEntry 设置{this, 0, "设置(&S)"};
  MenuEntry 高级设置{this, 1, "高级设置", "Ctrl+F2"};
  MenuEntry 水印设置{this, 1, "水印设置", "Ctrl+F3"};
  MenuEntry 评论设置{this, 1, "评论设置", "Ctrl+F9"};
  MenuEntry 速卖通下载模式{this, 1, "速卖通下载模式"};
  MenuEntry 旧模式{this, 2, "旧模式", "", MenuEntry::kChecked};
  MenuEntry 新模式{this, 2, "新模式"};
  MenuEntry 设置线1{this, 1, "-"};
  MenuEntry 关闭选项{this, 1, "关闭选项"};

  MenuEntry 工具{this, 0, "工具(&T)"};
  MenuEntry 整店宝贝下载{this, 1, "整店宝贝下载", "Ctrl+F4"};
  MenuEntry 整页宝贝下载{this, 1, "整页宝贝下载", "Ctrl+F5"};
  MenuEntry 分类宝贝下载{this, 1, "分类宝贝下载", "Ctrl+L"};
  MenuEntry 搜索宝贝下载{this, 1, "搜索宝贝下载"};
  MenuEntry 直通车图片下载{this, 1, "直通车图片下载"};
  MenuEntry 工具线1{this, 1, "-"};
  MenuEntry 又拍相册下载{this, 1, "又拍相册下载", "Ctrl+F6"};
  MenuEntry 搜索图片下载{this, 1, "搜索图片下载", "Shift+F3"};
  MenuEntry QQ相册下图{this, 1, "QQ相册下图", "Ctrl+Q"};
  MenuEntry 新浪爱拍相册下图{this, 1, "新浪爱拍相册下图", "Ctrl+Y"};
  MenuEntry 新浪微博相册下图{this, 1, "新浪微博相册下图", "Ctrl+W"};
  MenuEntry 天堂图片网下图{this, 1, "天堂图片网下图", "Ctrl+T"};
  MenuEntry 图虫相册下图{this, 1, "图虫相册下图"};
  MenuEntry 店铺装修模板下图{this, 1, "店铺装修模板下图", "Ctrl+M"};
  MenuEntry POCO相册下载{this, 1, "POCO相册下载"};
  MenuEntry 有图相册下载{this, 1, "有图相册下载"};
  MenuEntry 微商相册下载{this, 1, "微商相册下载"};
  MenuEntry 阿里巴巴相册下载{this, 1, "阿里巴巴相册下载"};
  MenuEntry 贴吧图片批量下载{this, 1, "贴吧图片批量下载"};
  MenuEntry 花瓣网图片批量下载{this, 1, "花瓣网图片批量下载"};
  MenuEntry 堆糖生活家批量下载{this, 1, "堆糖生活家批量下载"};
  MenuEntry 工具线2{this, 1, "-"};
  MenuEntry 长图拼接切图{this, 1, "长图拼接切图", "Ctrl+P"};
  MenuEntry 工具线3{this, 1, "-"};
  MenuEntry 网址验证工具{this, 1, "网址验证工具"};

  MenuEntry 帮助{this, 0, "帮助(&H)"};
  MenuEntry 关于{this, 1, "关于", "Ctrl+F1"};
  MenuEntry 软件帮助{this, 1, "软件帮助", "F1"};
  MenuEntry 误报说明{this, 1, "误报说明"};
  MenuEntry 支持哪些平台{this, 1, "支持哪些平台", "F6"};

  ClipboardWatch 剪贴板1{this};  // takes copied links
  TrayIcon   托盘图标{this};
  BalloonTip 气球提示框1{this};
};
// clang-format on

}  // namespace vantorel
