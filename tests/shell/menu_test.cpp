/*
 * Drives the skin box, the save folder button and the window of supported sites with simulated
 * clicks and keys, and compares what is shown with what is stored. A dialog's answer is set with
 * AnswerWith before the click that asks for it.
 */
#include "shell/menu.h"

#include "shell/supported_sites_window.h"
#include "tests/shell/started_window.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

class Menu : public StartedWindow {
 protected:
  Menu() { Start(); }
};

TEST_F(Menu, TheSaveFolderIsKept) {
  const Text before = window.编辑框2.text();
  // The dialog gives nothing back, so the box must keep its text.
  AnswerWith({});
  Click(window.按钮1);
  EXPECT_EQ(window.编辑框2.text(), before);
  AnswerWith({folder.path("图片")});
  Click(window.按钮1);
  EXPECT_EQ(window.编辑框2.text(), folder.path("图片"));
  EXPECT_EQ(Stored("保存位置"), folder.path("图片"));
}

TEST_F(Menu, TheSkinIsANumberFromOneToSix) {
  // 7, 0 and x end up as 5, while 3 and 6 are kept.
  const std::pair<Text, Text> cases[] = {
      {"7", "5"}, {"3", "3"}, {"0", "5"}, {"x", "5"}, {"6", "6"}};
  for (const auto& [typed, shown] : cases) {
    Click(window.编辑框4);
    Click(window.编辑框77);
    Press(window, typed);
    EXPECT_EQ(window.编辑框77.text(), shown) << typed;
    EXPECT_EQ(Stored("皮肤"), shown) << typed;
  }
}

TEST_F(Menu, SupportedSitesAreNumbered) {
  SupportedSitesWindow& sites = TheWindow<SupportedSitesWindow>();
  sites.Open();
  const std::vector<Text> lines = Split(sites.超级编辑框1.text(), "\r\n");
  ASSERT_GE(lines.size(), 130u);
  EXPECT_TRUE(StartsWith(lines[0], "1、淘宝网"));
  EXPECT_TRUE(StartsWith(lines[129], "130、义乌购"));
  // A gap in the numbering would make the last number differ from the line count.
  EXPECT_TRUE(StartsWith(lines.back(), NumberText(lines.size()) + "、"));
  RightClick(sites.超级编辑框1);
  ChooseEntry(sites.全选);
  RightClick(sites.超级编辑框1);
  ChooseEntry(sites.复制);
  EXPECT_EQ(ClipboardText(), sites.超级编辑框1.text());
  Press(sites, "Return");
  EXPECT_FALSE(sites.isOpen());
}

}  // namespace
}  // namespace vantorel
