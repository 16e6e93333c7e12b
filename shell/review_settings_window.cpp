/*
 * Shows the review options and writes back what the user changed. Loading fills the boxes and
 * keeps a snapshot made by Values(); saving calls Values() again and stores the difference. The
 * option copies that downloads read are then filled anew from the file.
 */
#include "shell/review_settings_window.h"

#include <algorithm>
#include <cmath>

#include "platform/dialogs.h"
#include "platform/disk.h"
#include "platform/settings.h"
#include "toolkit/links.h"
#include "toolkit/search.h"

namespace vantorel {

// The first page is at least 1 and the last at least the first: 0 and 99 give 1 and 99, 5 and 3
// give 5 and 5.
std::vector<SettingValue> ReviewPages(const EditBox& first, const EditBox& last) {
  const int64_t begin = std::max<int64_t>(1, IntegerOf(first.text()));
  const int64_t end = std::max(begin, IntegerOf(last.text()));
  return {{Text(g_reviewStartPage.key()), NumberText(begin)},
          {Text(g_reviewEndPage.key()), NumberText(end)}};
}

ReviewImageSettingsWindow::ReviewImageSettingsWindow()
    : Window("评论图下载设置", {460, 388}),
      switches_{
          {选择框1, g_optReviewIgnoreCheck}, {选择框2, g_reviewAllReviews},
          {选择框3, g_reviewFilterLength},   {选择框4, g_reviewFilterRepeats},
          {选择框5, g_reviewNumberMatch},    {选择框6, g_reviewShowTime},
          {选择框7, g_reviewShowSku},        {选择框8, g_reviewShowBuyer},
      } {
  closesOnEscape = true;
  onCreated = [this] { LoadCommentSettings(); };
  按钮1.onClick = [this] { SaveCommentSettings(); };
}

void ReviewImageSettingsWindow::LoadCommentSettings() {
  LoadAdvancedSettings();
  编辑框16.SetText(NumberText(g_reviewStartPage.get()));
  编辑框17.SetText(NumberText(g_reviewEndPage.get()));
  for (const auto& [box, option] : switches_) box.SetChecked(option.on());
  编辑框2.SetText(NumberText(g_reviewMinLength.get()));
  openedWords_ = g_reviewExcludeWords;
  编辑框1.SetText(openedWords_);
  // Must come last: taken from the filled boxes, it holds the same corrections that Values() makes
  // when saving, so these don't count as changes.
  opened_ = Values();
}

std::vector<SettingValue> ReviewImageSettingsWindow::Values() const {
  std::vector<SettingValue> values = ReviewPages(编辑框16, 编辑框17);
  values.push_back(
      {Text(g_reviewMinLength.key()), NumberText(std::abs(IntegerOf(编辑框2.text())))});
  for (const auto& [box, option] : switches_) {
    values.push_back({Text(option.key()), OnOff(box.checked())});
  }
  return values;
}

void ReviewImageSettingsWindow::SaveCommentSettings() {
  const Text words = Trim(RemoveDuplicateLines(编辑框1.text()));
  // The words are compared as typed, not as tidied, and their file is tried only if the settings
  // could be stored.
  const bool stored =
      StoreSettings(kMainSection, ChangedSince(opened_, Values())) &&
      (编辑框1.text() == openedWords_ || WritePrivateFile(ExcludeWordsFile(), BytesOfText(words)));
  // Also after a failure, since part of the changes may have reached the disk.
  LoadAdvancedSettings();
  if (stored) {
    Close();
  } else {
    ShowMessage("保存设置失败！设置文件无法写入。", "Halvecor提醒您：", this);
  }
}

}  // namespace vantorel
