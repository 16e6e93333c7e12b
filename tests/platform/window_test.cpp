#include "platform/window.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <QToolTip>

#include "platform/system.h"
#include "platform/window/frame.h"
#include "platform/window/unit_body.h"
#include "tests/platform/sample_window.h"
#include "tests/support/ui.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

TEST(Window, TellsWhatItsUserDoes) {
  SampleWindow window;
  Text said;
  const auto say = [&](TextView what) { return [&said, what] { said.append(what).append(" "); }; };
  window.按钮2.onClick = say("按钮");
  window.选择框2.onClick = say("选择框");
  window.单选框2.onClick = say("单选框");
  window.编辑框2.onChange = say("编辑框");
  window.组合框1.onChoose = say("组合框");
  window.超级列表框1.onSelect = say("选中");
  window.超级列表框1.onTick = [&](int row) { said += "勾选" + NumberText(row) + " "; };
  window.超级列表框1.onDoubleClick = say("双击");
  window.超级列表框1.onTitleClick = [&](int column) { said += "标题" + NumberText(column) + " "; };
  window.保存.onChoose = say("保存");
  window.新模式.onChoose = say("新模式");
  window.复制.onChoose = say("复制");
  window.onRightDown = [&] { window.右键.PopUp(); };
  window.拖放对象1.onFiles = [&](const auto& files) { said += files.at(0) + " "; };
  window.Open();
  for (int row = 0; row < 3; ++row)
    window.超级列表框1.AddRow({"连衣裙" + NumberText(row), "12", "小店"});

  Click(window.按钮2);
  Click(window.选择框2);
  Click(window.单选框2);
  TypeAnew(window.编辑框2, "价");
  ChooseItem(window.组合框1, "乘");
  EXPECT_EQ(said, "按钮 选择框 单选框 编辑框 编辑框 组合框 ");
  EXPECT_TRUE(window.选择框2.checked());
  EXPECT_TRUE(window.单选框2.checked());
  EXPECT_FALSE(window.单选框1.checked());
  EXPECT_EQ(window.编辑框2.text(), "价");
  EXPECT_EQ(window.组合框1.text(), "乘");

  said.clear();
  ClickRow(window.超级列表框1, 1);
  TickRow(window.超级列表框1, 2);
  DoubleClickRow(window.超级列表框1, 1);
  ClickTitle(window.超级列表框1, 1);
  EXPECT_EQ(said, "选中 勾选2 双击 标题1 ");
  EXPECT_EQ(window.超级列表框1.current(), 1);
  EXPECT_TRUE(window.超级列表框1.ticked(2));

  said.clear();
  ChooseEntry(window.新模式);
  Press(window, "Ctrl+S");
  RightClick(window, 730, 500);
  ChooseEntry(window.复制);
  DropFiles(window.编辑框1, {"/tmp/网址.txt"});
  EXPECT_EQ(said, "新模式 保存 复制 /tmp/网址.txt ");
}

TEST(Window, OnlyItsOwnSurfaceHasItsMenu) {
  SampleWindow window;
  int asked = 0;
  window.onRightDown = [&] { ++asked; };
  window.Open();
  for (const Unit* unit : std::initializer_list<const Unit*>{
           &window.编辑框1, &window.编辑框2, &window.超级列表框1, &window.按钮1, &window.标签1,
           &window.分组框1, &window.选择框1, &window.图片框1, &window.超级编辑框1}) {
    RightClick(*unit);
    if (QWidget* const menu = QApplication::activePopupWidget()) menu->close();
  }
  EXPECT_EQ(asked, 0);
  RightClick(window, 730, 500);
  EXPECT_EQ(asked, 1);
}

TEST(Window, FitsTheScreenAndKeepsItsLeastSize) {
  struct Sized : Window {
    Sized(WindowSize size, Border border) : Window("", size, border) {}
    QWidget& frame() { return *body()->window()->frame(); }
  };
  const ScreenSize screen = ScreenArea();
  for (const Border border : {Border::kFixed, Border::kResizable}) {
    Sized large({screen.width + 300, screen.height + 300}, border);
    large.Open();
    EXPECT_TRUE(QRect(0, 0, screen.width, screen.height).contains(large.frame().frameGeometry()));
    auto* const view = large.frame().findChild<QScrollArea*>();
    view->ensureVisible(screen.width + 299, screen.height + 299);
    EXPECT_TRUE(
        view->widget()->visibleRegion().contains(QPoint(screen.width + 299, screen.height + 299)));

    Sized small({600, 400}, border);
    small.Open();
    small.frame().resize(300, 200);
    EXPECT_EQ(small.frame().size(), QSize(600, 400));
  }
}

TEST(Window, OpensOnTheScreenWhereItsUserIs) {
  const QScreen* const second = QGuiApplication::screens().at(1);
  struct Small : Window {
    Small() : Window("", {300, 200}) {}
    QWidget& frame() { return *body()->window()->frame(); }
  } main, tool, owned;
  main.Open();
  main.frame().move(second->geometry().topLeft() + QPoint(100, 100));
  tool.Open();
  owned.Open(&main);
  for (Small* window : {&tool, &owned}) {
    EXPECT_TRUE(second->geometry().contains(window->frame().frameGeometry()));
  }
}

TEST(Window, ATipShowsOutsideTextAsItIsAndScrollsToItsLastLine) {
  struct Tipped : Window {
    Tipped() : Window("", {200, 40}) {}
    Label line{this, {0, 0, 60, 20}, "http://a.com/<b>too long for its place", Overflow::kElided};
  } window;
  window.Open();
  QWidget* const label = window.line.body()->widget;
  EXPECT_EQ(label->width(), 60);
  QHelpEvent rest(QEvent::ToolTip, {}, {});
  QCoreApplication::sendEvent(label, &rest);
  EXPECT_TRUE(QToolTip::text().contains(u"/&lt;b&gt;too long for its place"));

  Text lines;
  for (int i = 1; i <= 300; ++i) lines += "link" + NumberText(i) + "\r\n";
  window.line.SetTip(lines);
  QCoreApplication::sendEvent(label, &rest);
  EXPECT_FALSE(QToolTip::text().contains(u"link300"));
  QWheelEvent down({}, {}, {}, {0, -120 * 50}, {}, {}, Qt::NoScrollPhase, false);
  QCoreApplication::sendEvent(label, &down);
  EXPECT_TRUE(QToolTip::text().contains(u"link300"));
}

// Also when that doesn't change its size: desktops tell the two in any order.
TEST(Window, TellsThatItIsMaximised) {
  struct Sized : Window {
    explicit Sized(WindowSize size) : Window("", size, Border::kResizable) {}
  };
  WindowSize size{600, 400};
  for (TextView before : {"small", "as large as it gets"}) {
    Sized window(size);
    window.Open();
    bool told = false;
    window.onResize = [&] { told = window.display() == Window::Display::kMaximised; };
    window.SetDisplay(Window::Display::kMaximised);
    EXPECT_TRUE(WaitUntil([&] { return told; })) << before;
    size = {window.place().width, window.place().height};
  }
}

}  // namespace
}  // namespace vantorel
