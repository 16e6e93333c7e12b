#include "shell/advanced_settings_window.h"

#include "platform/dialogs.h"
#include "platform/settings.h"
#include "shell/link_box.h"
#include "shell/maker.h"
#include "shell/review_settings_window.h"
#include "toolkit/names.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// What most folders are called as long as the user has chosen no fields.
constexpr TextView kUsualTitleFields = "商品ID或日期_Vantorel_商品标题";

}  // namespace

AdvancedSettingsWindow::AdvancedSettingsWindow()
    : Window("高级设置", {976, 672}),
      switches_{
          {选择框39, g_optLineNumberTitle},
          {选择框25, g_optTitleInFileNames},
          {选择框9, g_optRecordTitleUrl},
          {选择框10, g_optRecordMainImages},
          {选择框11, g_optRecordSkuImages},
          {选择框21, g_optRecordDetailImages},
          {选择框14, g_optRecordSpreadsheet},
          {选择框23, g_optLocalDetailPage},
          {选择框24, g_optRemoteDetailPage},
          {选择框27, g_optHistoryFilter},
          {选择框29, g_optMainImageMaxWidth},
          {选择框30, g_optSkuImageMaxWidth},
          {选择框26, g_optDetailImageMaxWidth},
          {选择框31, g_optMobileImageMaxWidth},
          {选择框32, g_optSkipGif},
          {选择框33, g_optSkipPng},
          {选择框34, g_optDetailMinWidth},
          {选择框35, g_optDetailMinHeight},
          {选择框8, g_optJdNoSkuLinkedImages},
          {选择框12, g_optNoDoneSound},
          {选择框13, g_optNoMainFolder},
          {选择框15, g_optKeepCache},
          {选择框16, g_optFirstMainImageOnly},
          {选择框17, g_optPackTitleRaw},
          {选择框18, g_optSkipLinkedDetailImages},
          {选择框19, g_optNoSubdivide},
          {选择框22, g_optFreeMemory},
          {选择框28, g_optNumericDetailNames},
          {选择框36, g_optAppendCollectedLinks},
          {选择框37, g_optDoubleClickClears},
          {选择框41, g_optSkuNoNumber},
          {选择框38, g_optReviewIgnoreCheck},
      },
      contents_{
          {编辑框11, g_mainImageMaxWidth},  {编辑框12, g_skuImageMaxWidth},
          {编辑框8, g_detailImageMaxWidth}, {编辑框13, g_mobileImageMaxWidth},
          {编辑框14, g_detailMinWidth},     {编辑框15, g_detailMinHeight},
          {编辑框4, g_mainImageFolder},     {编辑框5, g_skuImageFolder},
          {编辑框6, g_detailImageFolder},   {编辑框7, g_otherImageFolder},
          {编辑框9, g_reviewImageFolder},   {编辑框10, g_mobileDetailFolder},
          {编辑框18, g_numberStart},        {编辑框19, g_numberStep},
      },
      choices_{
          {单选框1, "dd1"},  {单选框2, "dd2"},  {单选框10, "dd10"}, {单选框3, "dd3"},
          {单选框4, "dd4"},  {单选框5, "dd5"},  {单选框6, "tt1a"},  {单选框7, "tt1b"},
          {单选框8, "tt1c"}, {单选框9, "tt1d"}, {单选框11, "tt1e"},
      } {
  closesOnEscape = true;
  onCreated = [this] { InitAdvancedSettings(); };

  for (CheckBox* field : titleFields_) {
    field->onClick = [this, field] { ToggleFolderTitleField(*field); };
  }
  标签2.onClick = [this] { AddFolderTitleSeparator(); };
  选择框1.onClick = 选择框2.onClick = 选择框20.onClick = 编辑框2.onChange =
      编辑框3.onChange = [this] { UpdateFolderNamePreview(); };
  for (EditBox* affix : {&编辑框2, &编辑框3}) {
    affix->onLeave = [affix] { affix->SetText(RemoveIllegalFileChars(affix->text())); };
  }

  for (RadioBox* style : {&单选框6, &单选框7, &单选框8, &单选框9, &单选框11}) {
    style->onClick = [this] {
      选择框25.SetChecked(单选框8.checked());
      UpdateImageTitlePreview();
    };
  }
  组合框1.onChoose = 组合框2.onChoose = 编辑框18.onChange =
      编辑框19.onChange = [this] { UpdateImageTitlePreview(); };
  选择框25.onClick = [this] {
    (选择框25.checked() ? 单选框8 : 单选框9).SetChecked(true);
    UpdateImageTitlePreview();
  };

  // The listing mode has a layout of its own, without the finer subfolders.
  单选框10.onClick = [this] { 选择框19.SetChecked(true); };
  选择框19.onClick = [this] {
    if (单选框10.checked()) 选择框19.SetChecked(true);
  };
  选择框26.onClick = [this] { 编辑框8.SetEnabled(选择框26.checked()); };
  超级按钮1.onClick = OpenDownloadHistory;
  按钮1.onClick = [this] { SaveAdvancedSettings(); };
}

void AdvancedSettingsWindow::InitAdvancedSettings() {
  LoadAdvancedSettings();
  for (const auto& [box, option] : switches_) box.SetChecked(option.on());
  for (const auto& [box, option] : contents_) box.SetText(option.get());
  编辑框16.SetText(NumberText(g_reviewStartPage.get()));
  编辑框17.SetText(NumberText(g_reviewEndPage.get()));
  编辑框8.SetEnabled(选择框26.checked());

  编辑框2.SetMaxBytes(12);
  编辑框3.SetMaxBytes(12);
  编辑框2.SetText(g_folderTitlePrefix.get());
  编辑框3.SetText(g_folderTitleSuffix.get());
  选择框1.SetChecked(!编辑框2.text().empty());
  选择框2.SetChecked(!编辑框3.text().empty());
  选择框20.SetChecked(g_optPositionNumber.get() == "真");
  titleFieldList_ = g_folderTitleFields.get();
  const bool hasName = 选择框1.checked() || 选择框2.checked() || 选择框20.checked();
  if (titleFieldList_.empty() && !hasName) titleFieldList_ = kUsualTitleFields;
  for (CheckBox* field : titleFields_) {
    field->SetChecked(Contains(titleFieldList_, field->text()));
  }

  (g_optPopupMode.on() ? 单选框2 : g_optListingMode.on() ? 单选框10 : 单选框1).SetChecked(true);
  分组框11.SetEnabled(!g_maker.updateSite.empty());
  (g_updateRemind.on()  ? 单选框3
   : g_updateAuto.on()  ? 单选框4
   : g_updateNever.on() ? 单选框5
                        : 单选框3)
      .SetChecked(true);
  (g_titleStyleId.on()         ? 单选框6
   : g_titleStyleTitle.on()    ? 单选框7
   : g_titleStyleFolder.on()   ? 单选框8
   : g_titleStyleCategory.on() ? 单选框9
                               : 单选框11)
      .SetChecked(true);
  组合框2.Choose(g_numberSide.get() == "a" ? 0 : 1);
  组合框1.Choose(g_numberDirection.get() == "a" ? 0 : 1);
  选择框40.SetChecked(g_optNumberPerCategory.get() == "a");

  标签10.SetFont({.bold = true});
  标签11.SetFont({.bold = true});
  UpdateFolderNamePreview();
  UpdateImageTitlePreview();
  opened_ = Values();
  nameWhenOpened_ = 标签10.text();
}

void AdvancedSettingsWindow::ToggleFolderTitleField(const CheckBox& field) {
  const Text name = field.text();
  if (!field.checked()) {
    titleFieldList_ = Remove(Remove(titleFieldList_, name + "_"), name);
  } else if (!Contains(titleFieldList_, name)) {
    titleFieldList_ += name;
  }
  UpdateFolderNamePreview();
}

void AdvancedSettingsWindow::AddFolderTitleSeparator() {
  if (!titleFieldList_.empty() && !EndsWith(titleFieldList_, "_")) titleFieldList_ += "_";
  UpdateFolderNamePreview();
}

void AdvancedSettingsWindow::UpdateFolderNamePreview() {
  编辑框2.SetEnabled(选择框1.checked());
  编辑框3.SetEnabled(选择框2.checked());
  Text name = titleFieldList_;
  if (选择框1.checked()) name = 编辑框2.text() + name;
  if (选择框2.checked()) name += 编辑框3.text();
  if (选择框20.checked()) name = "位置编号_" + name;
  标签10.SetText(name);
}

void AdvancedSettingsWindow::UpdateImageTitlePreview() {
  Text style;
  for (const RadioBox* box : {&单选框6, &单选框7, &单选框8, &单选框9}) {
    if (box->checked()) style = box->text();
  }
  const int64_t step = IntegerOf(编辑框19.text()) * (组合框1.chosen() == 1 ? -1 : 1);
  Text number = 编辑框18.text();
  std::vector<Text> samples;
  for (int i = 0; i < 3; ++i) {
    if (i > 0) number = NumberText(NumberOf(number) + step);
    samples.push_back(style.empty()           ? number
                      : 组合框2.chosen() == 0 ? Text(number + "_" + style)
                                              : Text(style + "_" + number));
  }
  标签11.SetText(Join(samples, "、") + " ……");
}

std::vector<SettingValue> AdvancedSettingsWindow::Values() const {
  std::vector<SettingValue> values = ReviewPages(编辑框16, 编辑框17);
  const auto add = [&values](TextView key, TextView value) {
    values.push_back({Text(key), Text(value)});
  };
  add(g_folderTitleFields.key(), titleFieldList_);
  add(g_folderTitlePrefix.key(), 选择框1.checked() ? 编辑框2.text() : Text());
  add(g_folderTitleSuffix.key(), 选择框2.checked() ? 编辑框3.text() : Text());
  add(g_optPositionNumber.key(), 选择框20.checked() ? "真" : "假");
  for (const auto& [box, option] : switches_) add(option.key(), OnOff(box.checked()));
  for (const auto& [box, option] : contents_) add(option.key(), box.text());
  for (const auto& [box, key] : choices_) add(key, OnOff(box.checked()));
  add(g_numberSide.key(), 组合框2.chosen() == 0 ? "a" : "b");
  add(g_numberDirection.key(), 组合框1.chosen() == 0 ? "a" : "b");
  add(g_optNumberPerCategory.key(), 选择框40.checked() ? "a" : "b");
  return values;
}

void AdvancedSettingsWindow::SaveAdvancedSettings() {
  std::vector<SettingValue> values = ChangedSince(opened_, Values());
  // The usual fields hold only as long as there is no other part of a name.
  if (标签10.text() != nameWhenOpened_) {
    values.push_back({Text(g_folderTitleFields.key()), titleFieldList_});
  }
  if (!StoreSettings(kMainSection, values)) {
    ShowMessage("保存设置失败！设置文件无法写入。", "Halvecor提醒您：", this);
    return;
  }
  LoadAdvancedSettings();
  ShowMessage("保存设置成功！", "恭喜您：", this);
  Close();
}

}  // namespace vantorel
