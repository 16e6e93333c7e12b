// The options that no box of the main window holds, as program-wide copies of their settings.
// One line an option: its name, its key, what a missing key stands for and its rule.
//
// Downloads read the copies from any thread. They are filled at start-up and again by
// LoadAdvancedSettings() after a settings window has stored its keys.
#pragma once

#include "platform/shared.h"

namespace vantorel {

inline constexpr TextView kMainSection = "Vantorel";

class Option : public SharedText {
 public:
  enum Rule {
    kAsStored,
    kAboveZero,   // a number below 1 becomes the default
    kFolderName,  // made into a name that a folder can have; nothing becomes the default
  };
  explicit Option(TextView key, TextView missing = {}, Rule rule = kAsStored,
                  TextView section = kMainSection);
  using SharedText::operator=;

  bool on() const { return get() == "是"; }
  int number() const { return static_cast<int>(IntegerOf(get())); }
  TextView key() const { return key_; }

  void Load();
  // Writes the key at once and takes the value over. False when it could not be written.
  bool Store(TextView value);

 private:
  void TakeOver(Text value);

  const TextView section_, key_, missing_;
  const Rule rule_;
};

// An option that is used as a whole number.
class NumberOption : public Shared<int> {
 public:
  NumberOption(TextView key, int missing);
  using Shared<int>::operator=;

  TextView key() const { return key_; }
  void Load();

 private:
  const TextView key_;
  const int missing_;
};

// Every option above and below, from the settings file, and the review exclusion words.
void LoadAdvancedSettings();

// Folder and file titles
inline Option g_folderTitleFields{"文件夹标题"};  // fields of an item folder's name, "_" between
inline Option g_folderTitlePrefix{"文件夹标题前"};
inline Option g_folderTitleSuffix{"文件夹标题后"};
inline Option g_optPositionNumber{"位置编号"};  // "真": the name begins with the position
inline Option g_optLineNumberTitle{"xx39"};
inline Option g_optTitleInFileNames{"xx25"};
inline Option g_titleStyleId{"tt1a", "否"};
inline Option g_titleStyleTitle{"tt1b", "否"};
inline Option g_titleStyleFolder{"tt1c", "否"};
inline Option g_titleStyleCategory{"tt1d", "否"};
inline Option g_numberSide{"tt2", "b"};  // "a" left, "b" right
inline Option g_numberStart{"tt3", "1"};
inline Option g_numberDirection{"tt4", "a"};  // "a" up, "b" down
inline Option g_numberStep{"tt5", "1"};
inline Option g_optNumberPerCategory{"tt6", "a"};  // "a": each kind of picture from the start

// Subfolders of an item
inline Option g_mainImageFolder{"主图标题", "主图", Option::kFolderName};
inline Option g_skuImageFolder{"属性图标题", "属性图", Option::kFolderName};
inline Option g_detailImageFolder{"细节图标题", "细节图", Option::kFolderName};
inline Option g_otherImageFolder{"其他图标题", "其他图片", Option::kFolderName};
inline Option g_reviewImageFolder{"评论图标题", "评论图片", Option::kFolderName};
inline Option g_mobileDetailFolder{"手机图标题", "手机详情页", Option::kFolderName};

// Records
inline Option g_optRecordTitleUrl{"xx9"};
inline Option g_optRecordMainImages{"xx10"};
inline Option g_optRecordSkuImages{"xx11"};
inline Option g_optRecordDetailImages{"xx21"};
inline Option g_optRecordSpreadsheet{"xx14"};
inline Option g_optLocalDetailPage{"xx23"};
inline Option g_optRemoteDetailPage{"xx24"};

// Pictures
inline Option g_optDetailImageMaxWidth{"xx26"};
inline Option g_detailImageMaxWidth{"nl26", "750", Option::kAboveZero};
inline Option g_optMainImageMaxWidth{"xx29"};
inline Option g_mainImageMaxWidth{"nl29", "800", Option::kAboveZero};
inline Option g_optSkuImageMaxWidth{"xx30"};
inline Option g_skuImageMaxWidth{"nl30", "800", Option::kAboveZero};
inline Option g_optMobileImageMaxWidth{"xx31"};
inline Option g_mobileImageMaxWidth{"nl31", "620", Option::kAboveZero};
inline Option g_optDetailMinWidth{"xx34"};
inline Option g_detailMinWidth{"nl34", "5", Option::kAboveZero};
inline Option g_optDetailMinHeight{"xx35"};
inline Option g_detailMinHeight{"nl35", "5", Option::kAboveZero};
inline Option g_optSkipGif{"xx32"};
inline Option g_optSkipPng{"xx33"};
inline Option g_optFirstMainImageOnly{"xx16"};
inline Option g_optSkipLinkedDetailImages{"xx18", "否"};
inline Option g_optNumericDetailNames{"xx28"};
inline Option g_optSkuNoNumber{"xx41"};
inline Option g_optJdNoSkuLinkedImages{"xx8"};

// Batches
inline Option g_optNormalMode{"dd1"};
inline Option g_optPopupMode{"dd2"};
inline Option g_optListingMode{"dd10"};
inline Option g_optHistoryFilter{"xx27"};
inline Option g_optNoMainFolder{"xx13"};
inline Option g_optNoSubdivide{"xx19"};
inline Option g_optNoDoneSound{"xx12"};
inline Option g_optKeepCache{"xx15"};
inline Option g_optFreeMemory{"xx22", "是"};
inline Option g_optPackTitleRaw{"xx17"};

// Reviews
inline NumberOption g_reviewStartPage{"评论开始页", 1};
inline NumberOption g_reviewEndPage{"评论结束页", 99};
inline Option g_reviewAllReviews{"所有评论", "否"};
inline NumberOption g_reviewMinLength{"评论长度", 5};
inline Option g_reviewFilterLength{"过滤评论长度", "否"};
inline Option g_reviewFilterRepeats{"过滤重复评论", "否"};
inline Option g_reviewNumberMatch{"对应编号", "是"};
inline Option g_reviewShowTime{"是否显示评论时间", "是"};
inline Option g_reviewShowSku{"是否显示SKU", "是"};
inline Option g_reviewShowBuyer{"是否显示买家", "是"};
inline Option g_optReviewIgnoreCheck{"xx38", "否"};
inline SharedText g_reviewExcludeWords;  // "Exclude.txt" in the program folder, one a line
Text ExcludeWordsFile();

// The program itself
inline Option g_optAppendCollectedLinks{"xx36"};
inline Option g_optDoubleClickClears{"xx37"};
inline Option g_updateRemind{"dd3"};
inline Option g_updateAuto{"dd4"};
inline Option g_updateNever{"dd5"};
inline Option g_optNoFalseAlarmNotice{"误报提示", "否", Option::kAsStored, "安全提醒"};
inline Option g_closeChoice{"关闭方式"};  // "a" when the batch is done, "b" at once, else ask

}  // namespace vantorel
