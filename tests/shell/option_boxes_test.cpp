/*
 * Checks the options of the main window against the settings file in both directions: what a start
 * reads from the file, and what a click, a choice or a drag writes to it. Shown() condenses the
 * visible state into a list of texts, so that two starts can be compared as a whole. Later tests
 * cover boxes that depend on each other and the question asked before the title settings open.
 * Changes may be written with a delay, so SaveWhatIsDue() has to run before the file's bytes are
 * read.
 */
#include "shell/option_boxes.h"

#include "platform/save_soon.h"
#include "shell/advanced_settings_window.h"
#include "shell/wishes.h"
#include "tests/shell/started_window.h"

namespace vantorel {
namespace {

using testing::ElementsAre;

class OptionBoxes : public StartedWindow {
 protected:
  // Every option that the user sees, as text.
  std::vector<Text> Shown() {
    std::vector<Text> shown = {window.组合框1.text(), window.编辑框6.text(), window.分组框5.text(),
                               window.编辑框2.text(), window.编辑框77.text()};
    for (const CheckBox* box :
         {&window.选择框1, &window.选择框2, &window.选择框3, &window.选择框4, &window.选择框5,
          &window.选择框6, &window.选择框7, &window.选择框8, &window.选择框9, &window.选择框10,
          &window.选择框11, &window.选择框12, &window.选择框13, &window.选择框16, &window.选择框17,
          &window.选择框18}) {
      shown.push_back(box->text() + OnOff(box->checked()));
    }
    shown.push_back(OnOff(window.单选框1.checked()) + OnOff(window.单选框2.checked()));
    shown.push_back(OnOff(window.旧模式.checked()) + OnOff(window.新模式.checked()));
    return shown;
  }
};

TEST_F(OptionBoxes, TheSecondStartShowsWhatTheFirstShowed) {
  Start();
  EXPECT_EQ(Stored("下载主图"), "是");
  EXPECT_EQ(Stored("复合包"), "是");
  EXPECT_EQ(Stored("保存位置"), ProgramFolder());
  // A start writes some defaults into the file, but not this key, which stays missing.
  EXPECT_EQ(Stored("xx22"), "(none)");
  EXPECT_TRUE(g_optFreeMemory.on());
  EXPECT_EQ(g_detailImageMaxWidth.get(), "750");
  const std::vector<Text> shown = Shown();
  SaveWhatIsDue();
  const Bytes file = ReadFile(g_settingsPath.get());

  Start();
  EXPECT_EQ(Shown(), shown);
  // Starting again must not rewrite anything, so the comparison is byte by byte.
  EXPECT_EQ(ReadFile(g_settingsPath.get()), file);
}

TEST_F(OptionBoxes, ComeBackFromAFileWrittenByHand) {
  CreateFolder(folder.path("图片"));
  StartWith(
      "[Vantorel]\r\n下载主图=否\r\n下载其他图=是\r\n导出CSV数据包=否\r\n独立包=是\r\n复合包=否\r\n"
      "数据包价格运算=乘\r\n数据包价格=1.50\r\n下载速度=500\r\n皮肤=9\r\n保存位置=" +
      folder.path("图片") +
      "\r\nnl29=abc\r\nnl30=1200\r\n主图标题=主/图\r\n评论图标题=\r\n评论开始页=3.7\r\n" +
      "[速卖通]\r\n下载模式=b\r\n账号=shop@example.com\r\n密码=old\r\n");
  EXPECT_FALSE(window.选择框1.checked());
  EXPECT_TRUE(window.选择框6.checked());
  EXPECT_TRUE(window.选择框13.checked());
  EXPECT_TRUE(window.单选框1.checked());
  // The stored choice of 独立包 is still shown, but it can't be changed while 导出CSV数据包 is 否.
  EXPECT_FALSE(window.单选框1.enabled());
  EXPECT_FALSE(window.编辑框6.enabled());
  EXPECT_EQ(window.组合框1.text(), "乘");
  EXPECT_EQ(window.编辑框6.text(), "1.5");
  EXPECT_EQ(window.滑块条1.position(), 500);
  EXPECT_EQ(window.分组框5.text(), "批量下载速度：500毫秒");
  EXPECT_EQ(window.编辑框2.text(), folder.path("图片"));
  // The stored 9 is out of range and becomes 2, unlike a wrong key typed into the box, which
  // becomes 5.
  EXPECT_EQ(window.编辑框77.text(), "2");
  EXPECT_TRUE(window.新模式.checked());
  EXPECT_EQ(Setting("速卖通", "密码"), "old");

  // "abc" is no number, so the width is 800, while the 1200 below is taken as written.
  EXPECT_EQ(g_mainImageMaxWidth.get(), "800");
  EXPECT_EQ(g_skuImageMaxWidth.get(), "1200");
  // A slash can't be part of a folder name and becomes a hyphen; the empty title below gives way
  // to 评论图片.
  EXPECT_EQ(g_mainImageFolder.get(), "主-图");
  EXPECT_EQ(g_reviewImageFolder.get(), "评论图片");
  // 3.7 is cut to 3, not rounded to 4.
  EXPECT_EQ(g_reviewStartPage.get(), 3);
}

TEST_F(OptionBoxes, ASurchargeDoesNotMakeAPriceOfNone) {
  StartWith("[Vantorel]\r\n数据包价格运算=加\r\n数据包价格=5\r\n");
  // 20 + 5 gives 25, but a price of 0 stays 0 instead of becoming 5.
  EXPECT_EQ(PriceForPack(20) + " " + PriceForPack(0), "25 0");
}

TEST_F(OptionBoxes, AClickIsStoredAndExplained) {
  Start();
  Click(window.选择框8);
  EXPECT_EQ(Stored("过滤重复"), "是");
  EXPECT_NE(window.气球提示框1.text(), "");
  Click(window.选择框8);
  EXPECT_EQ(Stored("过滤重复"), "否");

  Click(window.单选框1);
  EXPECT_EQ(Stored("独立包") + Stored("复合包"), "是否");
  ChooseItem(window.组合框1, "除");
  EXPECT_EQ(Stored("数据包价格运算"), "除");
  // The minus sign and the last zero are dropped and the Chinese full stop counts as a decimal
  // point, which gives 12.5.
  TypeAnew(window.编辑框6, "-12。50");
  Click(window.选择框14);
  EXPECT_EQ(Stored("数据包价格"), "12.5");
  Drag(window.滑块条1, 1000, 0);
  SaveWhatIsDue();
  // Where the drag ends isn't fixed, so the slider's own position is the expected value.
  EXPECT_EQ(Stored("下载速度"), NumberText(window.滑块条1.position()));
  EXPECT_EQ(window.分组框5.text(), "批量下载速度：" + Stored("下载速度") + "毫秒");
}

TEST_F(OptionBoxes, WhatNeedsAnotherBoxFollowsIt) {
  Start();
  Click(window.选择框5);
  EXPECT_FALSE(window.选择框3.checked());
  EXPECT_FALSE(window.选择框4.checked());
  EXPECT_FALSE(window.单选框1.enabled());
  EXPECT_EQ(Stored("自动删除超链接"), "是");  // comes back at the next start

  // The dependency works upwards as well: ticking this box ticks 选择框5, which it needs.
  Click(window.选择框3);
  EXPECT_TRUE(window.选择框5.checked());
  EXPECT_EQ(Stored("下载细节图"), "是");
  EXPECT_TRUE(window.单选框1.enabled());

  Click(window.选择框5);
  Click(window.选择框1);
  Click(window.选择框18);  // no kind of picture that comes with videos is left
  EXPECT_FALSE(window.选择框18.checked());
  EXPECT_EQ(Stored("下载视频"), "否");
}

TEST_F(OptionBoxes, TitlesAreAskedAboutBeforeTheirSettingsOpen) {
  Start();
  Click(window.选择框2);
  EXPECT_FALSE(window.选择框7.checked());

  AnswerWith({"否"});
  Click(window.按钮8);
  EXPECT_EQ(asked.size(), 1u);
  // Both settings are on even after the answer 否, so the next click on the button has nothing left
  // to ask.
  EXPECT_EQ(Stored("显示标题") + Stored("智能分类保存"), "是是");

  AdvancedSettingsWindow& settings = TheWindow<AdvancedSettingsWindow>();
  bool opened = false;
  WhenOpen(settings, [&] {
    opened = true;
    settings.Close();
  });
  Click(window.按钮8);
  EXPECT_TRUE(opened);
  EXPECT_EQ(asked.size(), 1u);
}

}  // namespace
}  // namespace vantorel
