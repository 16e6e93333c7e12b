// "高级设置": how folders and pictures are named, what is recorded, left out and shrunk.
//
// Everything is edited in the window alone until "保存设置" writes it to the settings file
// and to the options of options.h.
#pragma once

#include <vector>

#include "platform/settings.h"
#include "platform/window.h"
#include "shell/options.h"

namespace vantorel {

// clang-format off
struct AdvancedSettingsWindow : Window {
  AdvancedSettingsWindow();

  // Name of an item's folder
  GroupBox 分组框1{this, {14, 8, 948, 128}, "设置标题显示方式"};
  Label    标签7{&分组框1, {14, 22, 920, 18}, "标题显示方式：(推荐标题只要打勾一项“商品标题”或“商品ID或日期”，标题过长会下载失败的。）"};
  CheckBox 选择框3{&分组框1, {14, 46, 120, 20}, "商品ID或日期"};
  CheckBox 选择框4{&分组框1, {144, 46, 64, 20}, "货号"};
  CheckBox 选择框5{&分组框1, {218, 46, 90, 20}, "商品标题"};
  CheckBox 选择框6{&分组框1, {318, 46, 90, 20}, "Vantorel"};
  CheckBox 选择框7{&分组框1, {418, 46, 90, 20}, "商品编码"};
  CheckBox 选择框39{&分组框1, {518, 46, 64, 20}, "行号"};
  Button   标签2{&分组框1, {592, 44, 90, 24}, "分隔符号_"};
  CheckBox 选择框1{&分组框1, {14, 74, 58, 20}, "前缀"};
  EditBox  编辑框2{&分组框1, {74, 72, 100, 24}};
  Label    标签8{&分组框1, {180, 76, 110, 18}, "最多输入6个汉字"};
  CheckBox 选择框2{&分组框1, {318, 74, 58, 20}, "后缀"};
  EditBox  编辑框3{&分组框1, {378, 72, 100, 24}};
  Label    标签9{&分组框1, {484, 76, 110, 18}, "最多输入6个汉字"};
  CheckBox 选择框20{&分组框1, {620, 74, 140, 20}, "开头显示位置编号"};
  CheckBox 选择框25{&分组框1, {770, 74, 170, 20}, "同时应用到图片文件名中"};
  Label    标签10{&分组框1, {14, 102, 920, 18}};  // how it will look

  // Name of a picture
  GroupBox 分组框2{this, {14, 142, 470, 78}, "图片标题显示风格（暂时只支持部分平台）"};
  RadioBox 单选框6{&分组框2, {14, 24, 106, 20}, "商品ID或日期"};
  RadioBox 单选框7{&分组框2, {122, 24, 80, 20}, "商品标题"};
  RadioBox 单选框8{&分组框2, {206, 24, 92, 20}, "文件夹标题"};
  RadioBox 单选框9{&分组框2, {302, 24, 80, 20}, "分类名称"};
  RadioBox 单选框11{&分组框2, {386, 24, 70, 20}, "无文字"};
  Label    标签11{&分组框2, {14, 52, 446, 18}};  // how the first ones will look
  GroupBox 分组框3{this, {492, 142, 470, 78}, "编号设置"};
  Label    标签12{&分组框3, {14, 26, 54, 18}, "起始数："};
  EditBox  编辑框18{&分组框3, {68, 22, 60, 24}, "1"};
  DropList 组合框2{&分组框3, {142, 22, 100, 24}, {"编号在左", "编号在右"}, 1};
  DropList 组合框1{&分组框3, {256, 22, 80, 24}, {"递增", "递减"}, 0};
  EditBox  编辑框19{&分组框3, {342, 22, 60, 24}, "1"};  // by how much
  CheckBox 选择框40{&分组框3, {14, 51, 160, 20}, "每个分类单独编号"};

  // Records and history
  GroupBox 分组框4{this, {14, 226, 236, 206}, "下图记录设置"};
  CheckBox 选择框9{&分组框4, {14, 24, 216, 20}, "记录商品标题和原商品网址"};
  CheckBox 选择框10{&分组框4, {14, 49, 216, 20}, "记录主图下载地址"};
  CheckBox 选择框11{&分组框4, {14, 74, 216, 20}, "记录SKU属性图下载地址"};
  CheckBox 选择框21{&分组框4, {14, 99, 216, 20}, "记录细节图下载地址"};
  CheckBox 选择框14{&分组框4, {14, 124, 216, 20}, "详细下载记录(EXCEL文档)"};
  CheckBox 选择框23{&分组框4, {14, 149, 216, 20}, "显示本地描述详情页"};
  CheckBox 选择框24{&分组框4, {14, 174, 216, 20}, "显示远程描述详情页"};
  GroupBox 分组框5{this, {14, 438, 236, 58}, "历史下载过滤"};
  CheckBox 选择框27{&分组框5, {14, 26, 140, 20}, "开启历史下载过滤"};
  Button   超级按钮1{&分组框5, {164, 23, 60, 26}, "查看"};

  // Sizes of pictures
  GroupBox 分组框6{this, {258, 226, 270, 132}, "图片尺寸控制"};
  CheckBox 选择框29{&分组框6, {14, 22, 150, 20}, "主图最大宽度："};
  EditBox  编辑框11{&分组框6, {168, 20, 54, 24}, "800"};
  Label    标签13{&分组框6, {228, 23, 36, 18}, "像素"};
  CheckBox 选择框30{&分组框6, {14, 49, 150, 20}, "属性图最大宽度："};
  EditBox  编辑框12{&分组框6, {168, 47, 54, 24}, "800"};
  Label    标签14{&分组框6, {228, 50, 36, 18}, "像素"};
  CheckBox 选择框26{&分组框6, {14, 76, 150, 20}, "详情图最大宽度："};
  EditBox  编辑框8{&分组框6, {168, 74, 54, 24}, "750"};
  Label    标签15{&分组框6, {228, 77, 36, 18}, "像素"};
  CheckBox 选择框31{&分组框6, {14, 103, 150, 20}, "手机详情图最大宽度："};
  EditBox  编辑框13{&分组框6, {168, 101, 54, 24}, "620"};
  Label    标签16{&分组框6, {228, 104, 36, 18}, "像素"};

  // Pictures that are left out
  GroupBox 分组框7{this, {258, 364, 270, 132}, "图片过滤设置"};
  CheckBox 选择框32{&分组框7, {14, 22, 240, 20}, "过滤gif格式的详情及其他图"};
  CheckBox 选择框33{&分组框7, {14, 49, 240, 20}, "过滤png格式的详情及其他图"};
  CheckBox 选择框34{&分组框7, {14, 76, 150, 20}, "详情图宽度低于："};
  EditBox  编辑框14{&分组框7, {168, 74, 54, 24}, "5"};
  Label    标签17{&分组框7, {228, 77, 36, 18}, "像素"};
  CheckBox 选择框35{&分组框7, {14, 103, 150, 20}, "详情图高度低于："};
  EditBox  编辑框15{&分组框7, {168, 101, 54, 24}, "5"};
  Label    标签18{&分组框7, {228, 104, 36, 18}, "像素"};

  GroupBox 分组框8{this, {536, 226, 426, 206}, "其他选项"};
  CheckBox 选择框8{&分组框8, {14, 24, 200, 20}, "京东不下载SKU关联属性图"};
  CheckBox 选择框12{&分组框8, {14, 49, 200, 20}, "下载完成不要有提示音"};
  CheckBox 选择框13{&分组框8, {14, 74, 200, 20}, "不显示主文件夹"};
  CheckBox 选择框15{&分组框8, {14, 99, 200, 20}, "不自动清除缓存"};
  CheckBox 选择框16{&分组框8, {14, 124, 200, 20}, "只下载第一张主图"};
  CheckBox 选择框19{&分组框8, {14, 149, 200, 20}, "智能分类不细分"};
  CheckBox 选择框22{&分组框8, {14, 174, 200, 20}, "自动释放内存"};
  CheckBox 选择框17{&分组框8, {222, 24, 198, 20}, "数据包中的商品标题不格式化"};
  CheckBox 选择框18{&分组框8, {222, 49, 198, 20}, "不下载详情页中带链接的图片"};
  CheckBox 选择框36{&分组框8, {222, 74, 198, 20}, "批量获取新链接不替换原链接"};
  CheckBox 选择框37{&分组框8, {222, 99, 198, 20}, "双击主界面地址框直接清空"};
  CheckBox 选择框28{&分组框8, {222, 124, 198, 20}, "详情图用纯数字命名"};
  CheckBox 选择框41{&分组框8, {222, 149, 198, 20}, "属性图标题不加编号"};

  GroupBox 分组框9{this, {536, 438, 426, 58}, "评论图下载范围"};
  Label    标签19{&分组框9, {14, 28, 30, 18}, "从："};
  EditBox  编辑框16{&分组框9, {44, 24, 54, 24}, "1"};
  Label    标签20{&分组框9, {106, 28, 16, 18}, "到"};
  EditBox  编辑框17{&分组框9, {126, 24, 54, 24}, "3"};
  Label    标签21{&分组框9, {188, 28, 16, 18}, "页"};
  CheckBox 选择框38{&分组框9, {222, 26, 120, 20}, "忽略验证"};

  GroupBox 分组框10{this, {14, 502, 236, 110}, "下图模式"};
  RadioBox 单选框1{&分组框10, {14, 24, 216, 20}, "通常模式（稳定，速度快）"};
  RadioBox 单选框2{&分组框10, {14, 52, 216, 20}, "弹窗模式（占内存，不推荐）"};
  RadioBox 单选框10{&分组框10, {14, 80, 216, 20}, "刊登模式（外贸分类方式）"};

  GroupBox 分组框11{this, {258, 502, 270, 110}, "软件升级"};
  RadioBox 单选框3{&分组框11, {14, 24, 240, 20}, "提醒我手动更新"};
  RadioBox 单选框4{&分组框11, {14, 52, 240, 20}, "启动自动更新（推荐）"};
  RadioBox 单选框5{&分组框11, {14, 80, 240, 20}, "不要提醒更新（不推荐）"};

  // Subfolders of an item's folder
  GroupBox 分组框12{this, {536, 502, 426, 110}, "【智能分类】自定义细类名称"};
  Label    标签22{&分组框12, {14, 25, 80, 18}, "1、主图"};
  EditBox  编辑框4{&分组框12, {94, 21, 112, 24}};
  Label    标签23{&分组框12, {14, 53, 80, 18}, "2、属性图"};
  EditBox  编辑框5{&分组框12, {94, 49, 112, 24}};
  Label    标签24{&分组框12, {14, 81, 80, 18}, "3、详情图"};
  EditBox  编辑框6{&分组框12, {94, 77, 112, 24}};
  Label    标签25{&分组框12, {222, 25, 92, 18}, "4、其他图片"};
  EditBox  编辑框7{&分组框12, {316, 21, 100, 24}};
  Label    标签26{&分组框12, {222, 53, 92, 18}, "5、评论图"};
  EditBox  编辑框9{&分组框12, {316, 49, 100, 24}};
  Label    标签27{&分组框12, {222, 81, 92, 18}, "6、手机详情图"};
  EditBox  编辑框10{&分组框12, {316, 77, 100, 24}};

  Button   按钮1{this, {428, 624, 120, 34}, "保存设置"};

 private:
  struct Switch {
    CheckBox& box;
    Option& option;
  };
  struct Content {
    EditBox& box;
    Option& option;
  };
  struct Choice {
    RadioBox& box;
    TextView key;
  };

  void InitAdvancedSettings();
  void ToggleFolderTitleField(const CheckBox& field);
  void AddFolderTitleSeparator();
  void UpdateFolderNamePreview();
  void UpdateImageTitlePreview();
  std::vector<SettingValue> Values() const;  // as the window shows them
  void SaveAdvancedSettings();

  const std::vector<CheckBox*> titleFields_{&选择框3, &选择框4, &选择框5, &选择框6, &选择框7, &选择框39};
  const std::vector<Switch> switches_;
  const std::vector<Content> contents_;
  const std::vector<Choice> choices_;
  std::vector<SettingValue> opened_;  // what the window showed when it opened
  Text nameWhenOpened_;
  Text titleFieldList_;  // captions of the ticked fields in the order of ticking, "_" between
};
// clang-format on

}  // namespace vantorel
