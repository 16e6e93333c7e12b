// What the user does in a unit while code changes the same unit.
#include <gio/gio.h>
#include <gtest/gtest.h>

#include <QAbstractItemModelTester>
#include <QApplication>
#include <QClipboard>
#include <QMimeData>
#include <QPlainTextEdit>
#include <QTest>
#include <QTreeView>
#include <QUrl>

#include "platform/application.h"
#include "platform/qt_text.h"
#include "platform/system.h"
#include "platform/window/unit_body.h"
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

TEST(ListView, KeepsToWhatQtExpectsOfRows) {
  SampleWindow window;
  window.Open();
  ListView& list = window.超级列表框1;
  const auto* const view = static_cast<QTreeView*>(list.body()->widget);
  // Ends the test at the first that is wrong.
  const QAbstractItemModelTester tester(view->model(),
                                        QAbstractItemModelTester::FailureReportingMode::Fatal);
  EXPECT_FALSE(view->model()->headerData(3, Qt::Horizontal).isValid());
  SetClipboardText("以前的");
  Click(list);  // below its rows
  for (TextView keys : {"Ctrl+A", "Ctrl+C"}) Press(window, keys);
  EXPECT_EQ(ClipboardText(), "以前的");
  for (TextView title : {"甲", "乙", "丙"}) list.AddRow({title});
  TickRow(list, 1);
  list.InsertRow(1, {"新"});
  list.RemoveRow(0);
  TickRow(list, 0);
  ClickRow(list, 2);
  Press(window, "Ctrl+C");
  EXPECT_EQ(ClipboardText(), "丙");
  list.Clear();
  Press(window, "Ctrl+C");
  EXPECT_EQ(ClipboardText(), "丙");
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

TEST(EditBox, StaysAsItIsWhereNothingHasBeenCopied) {
  struct OfProgramThatEnds : QMimeData {
    QStringList formats() const override {
      return std::exchange(hasEnded, true) ? QStringList() : QStringList{QStringLiteral("a/b")};
    }
    mutable bool hasEnded = false;  // once it has been asked
  };
  SampleWindow window;
  window.Open();
  TypeAnew(window.编辑框1, "https://a.com/1");
  for (QMimeData* copied : {new QMimeData, static_cast<QMimeData*>(new OfProgramThatEnds)}) {
    QGuiApplication::clipboard()->setMimeData(copied);
    for (TextView keys : {"Ctrl+V", "Ctrl+A", "Shift+Insert"}) Press(window, keys);
    EXPECT_EQ(window.编辑框1.text(), "https://a.com/1");
  }
}

TEST(EditBox, WhatWasEmptiedForTheUserHeCanBringBack) {
  SampleWindow window;
  window.Open();
  for (EditBox* box : {&window.编辑框1, &window.编辑框2}) {
    box->onDoubleClick = [box] { box->Empty(); };
    TypeAnew(*box, "https://a.com/1");
    DoubleClick(*box);
    EXPECT_EQ(box->text(), "");
    Press(window, "Ctrl+Z");
    EXPECT_EQ(box->text(), "https://a.com/1");
  }
  window.编辑框1.SetReadOnly(true);
  window.编辑框1.Empty();
  Press(window, "Ctrl+Z");
  EXPECT_EQ(window.编辑框1.text(), "https://a.com/1");
}

TEST(Unit, ADoubleClickOnWhatHasLainAboveItIsNone) {
  struct Covered : Window {
    Covered() : Window("", {200, 100}) {}
    EditBox box{this, {10, 10, 180, 30}, Lines::kMany, "a"};
    CheckBox tick{this, {10, 50, 180, 30}, "下图完成后自动关闭电脑"};
    Button coversBox{this, {10, 10, 180, 30}, "确定"};
    Button coversTick{this, {10, 50, 180, 30}, "保存设置"};
  } window;
  int doubleClicks = 0;
  window.box.onDoubleClick = [&] { ++doubleClicks; };
  window.Open();
  for (Button* cover : {&window.coversBox, &window.coversTick}) {
    cover->onClick = [cover] { cover->SetVisible(false); };
    DoubleClick(*cover);
    EXPECT_FALSE(cover->visible());
  }
  EXPECT_EQ(doubleClicks, 0);
  EXPECT_EQ(window.box.selectedText(), "");
  EXPECT_FALSE(window.tick.checked());
  DoubleClick(window.box);
  EXPECT_EQ(doubleClicks, 1);
  Click(window.tick);
  EXPECT_TRUE(window.tick.checked());
}

TEST(Unit, StaysWhileTheUserDragsATextOutOfIt) {
  SampleWindow window;
  window.Open();
  auto* const box = static_cast<QPlainTextEdit*>(window.编辑框1.body()->widget);
  QWindow* const frame = box->window()->windowHandle();
  // Qt waits for the drop while it handles a move of the mouse, and there is no dragging without a
  // desktop: this waits at the same place.
  QObject::connect(box, &QPlainTextEdit::selectionChanged, [&] {
    PostToWindowThread([&] { window.Close(); });
    PauseHandlingEvents(std::chrono::milliseconds(50));
  });
  const QPoint at = box->mapTo(box->window(), QPoint(10, 10));
  QTest::mousePress(frame, Qt::LeftButton, {}, at);
  QTest::mouseMove(frame, at + QPoint(60, 0));
  EXPECT_FALSE(window.isOpen());
}

TEST(Unit, HearsTheClickBehindTheOneThatHasClosedAMenu) {
  SampleWindow window;
  int clicks = 0, doubleClicks = 0;
  window.编辑框2.onClick = [&] { ++clicks; };
  window.编辑框2.onDoubleClick = [&] { ++doubleClicks; };
  window.Open();
  MoveMouse(window, 500, 420);  // where the menu covers nothing of use
  window.右键.PopUp();
  ASSERT_TRUE(WaitUntil([] { return QApplication::activePopupWidget(); }));
  DoubleClick(window.编辑框2);
  EXPECT_EQ(clicks, 1);
  EXPECT_EQ(doubleClicks, 0);
}

TEST(EditBox, HoldsTheFolderThatAFileManagerHasCopied) {
  struct Saving : Window {
    Saving() : Window("", {300, 60}) {}
    EditBox folder{this, {10, 10, 280, 24}, Lines::kPath};
  } window;
  window.Open();
  const Text path = "/home/u/图片 1%";
  // As a desktop does that has opened the share.
  const auto shares = [](GVfs*, const char* address, void*) {
    const bool isOpen = address == std::string_view("dav://Nas/1%25");
    return isOpen ? g_file_new_for_uri("file:///home/u/%E5%9B%BE%E7%89%87%201%25") : nullptr;
  };
  g_vfs_register_uri_scheme(g_vfs_get_default(), "dav", shares, {}, {}, shares, {}, {});
  for (TextView copied : {"file:///home/u/%E5%9B%BE%E7%89%87%201%25\r\n", "/home/u/图片 1%\r\n",
                          "file://localhost/home/u/图片 1%25", "dav://Nas/1%25\r\n"}) {
    SetClipboardText(copied);
    TypeAnew(window.folder, "");
    Press(window, "Ctrl+V");
    EXPECT_EQ(window.folder.text(), path);
  }
  const auto copyFolder = [&](TextView text) {
    auto* const data = new QMimeData;
    data->setUrls({QUrl::fromLocalFile(QtText(path))});
    if (!text.empty()) data->setText(QtText(text));
    QGuiApplication::clipboard()->setMimeData(data);
  };
  for (TextView text : {TextView(), TextView(path), TextView("copy\nfile:///elsewhere")}) {
    copyFolder(text);
    TypeAnew(window.folder, "/old");
    Press(window, "Left");
    Press(window, "Ctrl+V");
    EXPECT_EQ(window.folder.text(), path) << text;
  }
  window.folder.SetText("/old");
  DropFiles(window.folder, {path});
  EXPECT_EQ(window.folder.text(), path);
  SetClipboardText("dav://closed/1");
  Press(window, "Ctrl+V");
  EXPECT_EQ(window.folder.text(), "dav://closed/1");
}

TEST(Button, TheSecondPressOfADoubleClickCountsUnlessTheFirstHasChangedIt) {
  SampleWindow window;
  int presses = 0;
  window.按钮1.onClick = [&] { ++presses; };
  window.按钮2.onClick = [&] { window.按钮2.SetText(++presses % 2 ? "停止" : "立即下载"); };
  window.超级按钮1.onClick = [&] {  // what it started has ended at once
    ++presses;
    for (bool enabled : {false, true}) window.超级按钮1.SetEnabled(enabled);
  };
  window.Open();
  const std::pair<Button*, int> buttons[] = {
      {&window.按钮1, 2}, {&window.按钮2, 1}, {&window.超级按钮1, 1}};
  for (const auto& [button, expected] : buttons) {
    presses = 0;
    DoubleClick(*button);
    EXPECT_EQ(presses, expected) << button->text();
    Click(*button);
    Press(window, "Space");
    Press(window, "Space");
    EXPECT_EQ(presses, expected + 3) << button->text();
  }
}

TEST(Units, TheKeysThatSwitchChineseInputPressNothing) {
  SampleWindow window;
  int presses = 0;
  window.按钮1.onClick = [&] { ++presses; };
  window.Open();
  window.超级列表框1.AddRow({"连衣裙", "12", "小店"});
  const struct {
    TextView key;
    bool presses;
  } cases[] = {{"Ctrl+Space", false}, {"Shift+Space", false}, {"Space", true}};
  for (const auto& [key, expected] : cases) {
    presses = 0;
    window.按钮1.Focus();
    Press(window, key);
    EXPECT_EQ(presses, expected) << key;
    ClickRow(window.超级列表框1, 0);
    Press(window, key);
    EXPECT_EQ(window.超级列表框1.ticked(0), expected) << key;
  }
}

TEST(DropList, TheWheelChangesNothingInPassing) {
  struct Dated : SampleWindow {
    DatePicker day{this, {460, 480, 120, 24}};
  } window;
  window.Open();
  window.day.SetDate({2024, 5, 17});
  Click(window.标签1);
  for (const Unit* unit : std::initializer_list<const Unit*>{&window.组合框1, &window.day}) {
    QWheelEvent down({5, 5}, {}, {}, {0, -120}, {}, {}, Qt::NoScrollPhase, false);
    unit->body()->ShowNow();
    QCoreApplication::sendEvent(unit->body()->widget, &down);
    EXPECT_FALSE(down.isAccepted());  // so it scrolls what lies around
  }
  EXPECT_EQ(window.组合框1.text(), "加");
  EXPECT_EQ(window.day.date().day, 17);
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
  for (TextView replaced : {"", "Shift+Down"}) {  // nothing, then a whole line
    Press(window, "Ctrl+Home");
    if (!replaced.empty()) Press(window, replaced);
    Press(window, "Ctrl+V");
    EXPECT_EQ(window.编辑框1.text(), "http://b.cn/2\r\nhttp://a.cn/12\r\nx");
  }
  SetClipboardText("http://c.cn/3");
  Press(window, "Ctrl+Shift+Right");  // a word of the second link
  Press(window, "Ctrl+V");
  EXPECT_EQ(window.编辑框1.text(), "http://b.cn/2\r\nhttp://a.cn/12\r\nhttp://c.cn/3\r\nx");
  SetClipboardText("【www.d.cn/4】");
  Press(window, "Ctrl+Home");
  Press(window, "Right");
  Press(window, "Ctrl+V");
  EXPECT_TRUE(window.编辑框1.text().starts_with("http://b.cn/2\r\n【www.d.cn/4】\r\n"));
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
