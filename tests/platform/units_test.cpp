// What the user does in a unit while code changes the same unit.
#include <gtest/gtest.h>

#include "platform/system.h"
#include "tests/platform/sample_window.h"
#include "tests/support/ui.h"

namespace vantorel {
namespace {

TEST(ListView, TicksAndSelectionStayWithTheirRows) {
  SampleWindow window;
  window.Open();
  ListView& list = window.超级列表框1;
  for (const char* title : {"丙", "甲", "乙", "丁"}) list.AddRow({title});
  TickRow(list, 1);
  ClickRow(list, 2);
  list.InsertRow(0, {"新"});
  list.RemoveRow(1);
  EXPECT_EQ(list.row(1), (std::vector<Text>{"甲", "", ""}));
  EXPECT_TRUE(list.ticked(1));
  EXPECT_EQ(list.selected(), std::vector<int>{2});
  EXPECT_EQ(list.cell(list.current(), 0), "乙");
  // The view shows the same: a click on what is first now ticks that one.
  TickRow(list, 0);
  EXPECT_EQ(list.cell(0, 0), "新");
  EXPECT_TRUE(list.ticked(0));
  EXPECT_EQ(list.rowCount(), 4);
}

TEST(EditBox, KeepsTheCursorWhereItWas) {
  SampleWindow window;
  window.Open();
  window.编辑框1.SetText("第一行\r\n第二行\r\n第三行");
  Type(window.编辑框1, "x");
  window.编辑框1.Change([](const Text& text) { return Text(TextView(text).substr(8)); });
  window.编辑框1.Append("\r\n尾");
  Press(window, "y");
  EXPECT_EQ(window.编辑框1.text(), "第二行\r\n第三行xy\r\n尾");
}

TEST(EditBox, TakesNoMoreThanItMayHold) {
  SampleWindow window;
  window.Open();
  window.编辑框2.SetMaxBytes(7);
  TypeAnew(window.编辑框2, "一二三四五");
  EXPECT_EQ(window.编辑框2.text(), "一二三");
  window.编辑框2.SetText("代码可以写得更长");
  EXPECT_EQ(window.编辑框2.text(), "代码可以写得更长");
}

TEST(EditBox, TheTabKeyLeavesABoxForManyLines) {
  SampleWindow window;
  int left = 0;
  window.编辑框1.onLeave = [&] { ++left; };
  window.Open();
  TypeAnew(window.编辑框1, "a");
  Press(window, "Tab");
  EXPECT_EQ(window.编辑框1.text(), "a");
  EXPECT_EQ(left, 1);
}

TEST(EditBox, APastedAddressLosesWhatCopyingPutIntoIt) {
  SampleWindow window;
  window.Open();
  SetClipboardText("https://a.com/\u200B店铺\u00A0\r\n");  // blanks of no width and without break
  TypeAnew(window.编辑框2, " ");
  Press(window, "Ctrl+V");
  Press(window, "x");
  EXPECT_EQ(window.编辑框2.text(), " https://a.com/店铺 x");
}

TEST(EditBox, ALinkThatIsPastedIntoAnotherGetsALineOfItsOwn) {
  SampleWindow window;
  window.Open();
  SetClipboardText("http://b.cn/2");
  TypeAnew(window.编辑框1, "http://a.cn/12\r\nx");
  Press(window, "Up");  // behind the "h"
  Press(window, "Ctrl+V");
  EXPECT_EQ(window.编辑框1.text(), "http://a.cn/12\r\nhttp://b.cn/2\r\nx");
  Press(window, "Ctrl+Z");
  EXPECT_EQ(window.编辑框1.text(), "http://a.cn/12\r\nx");
}

TEST(PictureBox, UnitsInItCanBeDragged) {
  SampleWindow window;
  int dropped = 0;
  window.透明标签1.onMouseDown = [&] { window.透明标签1.DragWithMouse([&] { ++dropped; }); };
  window.Open();
  Drag(window.透明标签1, 60, -25);
  EXPECT_EQ(window.透明标签1.place(), (Place{80, -5, 100, 24}));
  EXPECT_EQ(dropped, 1);
}

}  // namespace
}  // namespace vantorel
