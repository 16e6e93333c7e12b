/*
 * Opens the advanced settings and the review settings, works their controls, and checks the
 * previews, the stored keys and the option objects behind them. Edits live in the window until 按钮1
 * saves them; closing the window drops them. A save writes only what was touched and corrects bad
 * input on the way. When the file can't be written, the window stays open.
 */
#include "shell/advanced_settings_window.h"
#include "shell/review_settings_window.h"
#include "tests/shell/started_window.h"

namespace vantorel {
namespace {

using testing::ElementsAre;

class AdvancedSettings : public StartedWindow {
 protected:
  AdvancedSettings() {
    Start();
    AnswerWith({"确定"});
  }

  AdvancedSettingsWindow& settings = TheWindow<AdvancedSettingsWindow>();
};

TEST_F(AdvancedSettings, ShowHowFoldersWillBeNamed) {
  settings.Open();
  const auto shown = [this] { return settings.标签10.text(); };
  EXPECT_EQ(shown(), "商品ID或日期_Vantorel_商品标题");
  EXPECT_TRUE(settings.选择框3.checked() && settings.选择框5.checked());
  // Takes the title off the end of the name; the two clicks on 选择框6 then cancel each other out.
  Click(settings.选择框5);
  Click(settings.选择框6);
  Click(settings.选择框6);
  EXPECT_EQ(shown(), "商品ID或日期_Vantorel");
  Click(settings.选择框4);
  // A part is joined on directly, without an underscore of its own.
  EXPECT_EQ(shown(), "商品ID或日期_Vantorel货号");
  Click(settings.选择框4);
  // This label supplies the underscore, and two clicks in a row still add just one.
  Click(settings.标签2);
  Click(settings.标签2);
  Click(settings.选择框4);
  EXPECT_EQ(shown(), "商品ID或日期_Vantorel_货号");
  Click(settings.选择框3);
  EXPECT_EQ(shown(), "Vantorel_货号");

  Click(settings.选择框1);
  // The slash is dropped from the typed text, which then stands straight in front of the name.
  Type(settings.编辑框2, "新/款");
  Click(settings.选择框20);
  EXPECT_EQ(shown(), "位置编号_新款Vantorel_货号");
  // Type adds to what is there: 新款 and five more characters make seven, and the box keeps six.
  Type(settings.编辑框2, "一二三四五");
  EXPECT_EQ(settings.编辑框2.text(), "新款一二三四");

  Click(settings.按钮1);
  EXPECT_FALSE(settings.isOpen());
  // The typed prefix has a key of its own and isn't part of the stored name.
  EXPECT_EQ(Stored("文件夹标题"), "Vantorel_货号");
  EXPECT_EQ(Stored("文件夹标题前"), "新款一二三四");
  EXPECT_EQ(Stored("位置编号"), "真");
}

TEST_F(AdvancedSettings, ShowHowPicturesWillBeNamed) {
  settings.Open();
  EXPECT_EQ(settings.标签11.text(), "1、2、3 ……");
  Click(settings.单选框7);
  EXPECT_EQ(settings.标签11.text(), "商品标题_1、商品标题_2、商品标题_3 ……");
  // Start 5 and step 2, counting down, give 5, 3 and 1.
  TypeAnew(settings.编辑框18, "5");
  TypeAnew(settings.编辑框19, "2");
  ChooseItem(settings.组合框1, "递减");
  ChooseItem(settings.组合框2, "编号在左");
  EXPECT_EQ(settings.标签11.text(), "5_商品标题、3_商品标题、1_商品标题 ……");
  // This box and the radio buttons steer each other: ticking it selects 单选框8, and choosing 单选框11
  // unticks it.
  Click(settings.选择框25);
  EXPECT_TRUE(settings.单选框8.checked());
  Click(settings.单选框11);
  EXPECT_FALSE(settings.选择框25.checked());
}

TEST_F(AdvancedSettings, ChangeNothingBeforeTheyAreSaved) {
  settings.Open();
  Click(settings.选择框12);
  Click(settings.单选框10);
  Click(settings.选择框19);  // stays ticked in that mode
  Click(settings.选择框26);
  TypeAnew(settings.编辑框8, "900");
  TypeAnew(settings.编辑框4, "头图");
  TypeAnew(settings.编辑框16, "4");
  TypeAnew(settings.编辑框17, "2");
  settings.Close();
  EXPECT_FALSE(g_optNoDoneSound.on());
  // The key is still missing, so closing the window didn't even write the old value.
  EXPECT_EQ(Stored("xx12"), "(none)");

  settings.Open();
  Click(settings.选择框12);
  Click(settings.单选框10);
  Click(settings.选择框26);
  TypeAnew(settings.编辑框8, "900");
  TypeAnew(settings.编辑框4, "头图");
  TypeAnew(settings.编辑框16, "4");
  TypeAnew(settings.编辑框17, "2");
  Click(settings.按钮1);
  EXPECT_THAT(asked, ElementsAre("保存设置成功！"));
  EXPECT_TRUE(g_optNoDoneSound.on() && g_optListingMode.on() && g_optNoSubdivide.on());
  EXPECT_FALSE(g_optNormalMode.on());
  EXPECT_EQ(g_detailImageMaxWidth.get(), "900");
  EXPECT_EQ(g_mainImageFolder.get(), "头图");
  EXPECT_EQ(g_reviewStartPage.get(), 4);
  // The end page 2 lies before the start page 4 and is raised to it.
  EXPECT_EQ(g_reviewEndPage.get(), 4);

  settings.Open();
  EXPECT_TRUE(settings.选择框12.checked() && settings.单选框10.checked());
  EXPECT_TRUE(settings.编辑框8.enabled());
  EXPECT_EQ(settings.编辑框4.text(), "头图");
}

TEST_F(AdvancedSettings, ChangeOnlyWhatWasTouched) {
  settings.Open();
  // Written while the window is open. Saving must not put back the older state that the window
  // read when it opened.
  StoreSetting(kMainSection, "xx13", "是");  // by another program
  Click(settings.选择框12);
  Click(settings.按钮1);
  EXPECT_EQ(Stored("xx12") + Stored("xx13") + Stored("文件夹标题"), "是是(none)");
  EXPECT_EQ(g_reviewEndPage.get(), 99);

  // With a number in front the usual name would not hold any more.
  settings.Open();
  Click(settings.选择框20);
  EXPECT_EQ(settings.标签10.text(), "位置编号_商品ID或日期_Vantorel_商品标题");
  Click(settings.按钮1);
  // The name is now stored in full, but without the number, which has its own key.
  EXPECT_EQ(Stored("位置编号") + Stored("文件夹标题"), "真商品ID或日期_Vantorel_商品标题");
}

TEST_F(AdvancedSettings, SayWhenTheyCouldNotBeSaved) {
  settings.Open();
  // The folder "none" doesn't exist, so the file can't be written there.
  g_settingsPath = folder.path("none\\settings.ini");
  Click(settings.选择框12);
  Click(settings.按钮1);
  EXPECT_THAT(asked, ElementsAre(testing::HasSubstr("保存设置失败")));
  EXPECT_TRUE(settings.isOpen());
}

TEST_F(StartedWindow, ReviewSettingsCorrectWhatIsTyped) {
  Start();
  ReviewImageSettingsWindow& settings = TheWindow<ReviewImageSettingsWindow>();
  settings.Open();
  EXPECT_EQ(settings.编辑框16.text() + "-" + settings.编辑框17.text(), "1-99");
  EXPECT_TRUE(settings.选择框6.checked() && !settings.选择框1.checked());
  // Saving without a change must leave the file the same, byte for byte.
  const Bytes file = ReadFile(g_settingsPath.get());
  Click(settings.按钮1);
  EXPECT_EQ(ReadFile(g_settingsPath.get()), file);
  settings.Open();
  TypeAnew(settings.编辑框16, "5");
  TypeAnew(settings.编辑框17, "2");
  // The minus sign is ignored, which makes the minimum length 8.
  TypeAnew(settings.编辑框2, "-8");
  // The repeated word and the line break at the end are dropped.
  Type(settings.编辑框1, "差评师\r\n差评\r\n差评师\r\n");
  Click(settings.选择框3);
  Click(settings.按钮1);
  EXPECT_FALSE(settings.isOpen());
  EXPECT_EQ(g_reviewStartPage.get(), 5);
  EXPECT_EQ(g_reviewEndPage.get(), 5);
  EXPECT_EQ(g_reviewMinLength.get(), 8);
  EXPECT_TRUE(g_reviewFilterLength.on());
  EXPECT_EQ(g_reviewExcludeWords.get(), "差评师\r\n差评");
  // The words are also found in a text file beside the program.
  EXPECT_EQ(TextOfBytes(ReadFile(ProgramFolder() + "\\Exclude.txt")), "差评师\r\n差评");
}

}  // namespace
}  // namespace vantorel
