/*
 * Turns the steps of a test into Qt events for the real widgets behind units and windows. Steps on
 * a unit go through Seen, which brings the widget up to date and records a failure when the user
 * couldn't see it; the step is then left out. Points are worked out from the geometry of the
 * moment. Waiting runs an event loop of its own, and steps for a modal window are set on a timer
 * beforehand, because the call that opens it blocks the test. At the end are a check of the layout
 * and a picture of the window.
 */
#include "tests/support/ui.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <QComboBox>
#include <QDropEvent>
#include <QEventLoop>
#include <QHeaderView>
#include <QMimeData>
#include <QPushButton>
#include <QTest>
#include <QTimer>
#include <QTreeView>
#include <QUrl>
#include <algorithm>

#include "platform/disk.h"
#include "platform/qt_text.h"
#include "platform/window/frame.h"
#include "platform/window/menu_body.h"
#include "platform/window/unit_body.h"
#include "tests/support/hands.h"

namespace vantorel {
namespace {

Frame* FrameOf(const Window& window) { return static_cast<WindowBody&>(*window.body()).frame(); }

// The widget with everything shown that was set before; null when the user can't see it.
QWidget* Seen(const Unit& unit) {
  QCoreApplication::processEvents();
  unit.body()->ShowNow();
  QWidget* const widget = unit.body()->widget;
  const bool seen = widget && widget->isVisible();
  if (!seen) ADD_FAILURE() << "The unit can't be seen.";
  return seen ? widget : nullptr;
}

void Use(Mouse how, const Unit& unit) {
  if (QWidget* const widget = Seen(unit)) Use(how, widget, widget->rect().center());
}

void UseRow(Mouse how, const ListView& list, int row) {
  auto* const view = static_cast<QTreeView*>(Seen(list));
  if (!view) return;
  const QModelIndex index = view->model()->index(row, view->columnAt(0));  // some hide column 0
  // Must come before visualRect, which tells where the cell lies as the view is scrolled now. A
  // row out of sight would otherwise be clicked outside the viewport.
  view->scrollTo(index);
  const QRect cell = view->visualRect(index);
  Use(how, view->viewport(), {cell.center().x(), cell.center().y()});
}

// Offered as by an editor, which would rather have it moved. Returns what came of it.
Qt::DropAction Drop(const Unit& unit, const QMimeData& data) {
  QWidget* widget = Seen(unit);
  if (!widget) return Qt::IgnoreAction;
  // childAt gives the innermost visible child, such as the viewport of a scrolling view, which is
  // what a real drag would meet there. The point is then counted within that child.
  if (QWidget* const inside = widget->childAt(widget->rect().center())) widget = inside;
  const QPoint at = widget->rect().center();
  const Qt::DropActions offered = Qt::CopyAction | Qt::MoveAction;
  // Shift proposes a move where copy and move are both offered. A target that merely accepts the
  // proposal moves the data, so one that wants a copy has to say so itself.
  QDragEnterEvent enter(at, offered, &data, Qt::LeftButton, Qt::ShiftModifier);
  QCoreApplication::sendEvent(widget, &enter);
  // As in a real drag, who refuses it on entering gets no drop.
  if (!enter.isAccepted()) return Qt::IgnoreAction;
  QDropEvent drop(at, offered, &data, Qt::LeftButton, Qt::ShiftModifier);
  QCoreApplication::sendEvent(widget, &drop);
  QCoreApplication::processEvents();
  return drop.dropAction();
}

}  // namespace

void Click(const Unit& unit) { Use(Mouse::kClick, unit); }
void RightClick(const Unit& unit) { Use(Mouse::kRightClick, unit); }
void DoubleClick(const Unit& unit) { Use(Mouse::kDoubleClick, unit); }
void RightClick(const Window& window, int left, int top) {
  Use(Mouse::kRightClick, FrameOf(window)->surface(), {left, top});
}

void MoveMouse(const Window& window, int left, int top) {
  Frame* const frame = FrameOf(window);
  QTest::mouseMove(frame->windowHandle(), frame->surface()->mapTo(frame, QPoint(left, top)));
  QCoreApplication::processEvents();
}

void Drag(const Unit& unit, int right, int down) {
  QWidget* const widget = Seen(unit);
  if (!widget) return;
  QWindow* const window = widget->window()->windowHandle();
  // In the coordinates of the top-level window, since its native window receives the events and Qt
  // finds the widget from there.
  const QPoint from = widget->mapTo(widget->window(), widget->rect().center());
  const QPoint to = from + QPoint(right, down);
  QTest::mousePress(window, Qt::LeftButton, {}, from);
  // Two moves instead of one jump: what begins a drag at the first still gets another at the end
  // point.
  QTest::mouseMove(window, (from + to) / 2);
  QTest::mouseMove(window, to);
  QTest::mouseRelease(window, Qt::LeftButton, {}, to);
  QCoreApplication::processEvents();
}

void Type(const EditBox& box, TextView text) {
  if (QWidget* const widget = Seen(box)) Type(widget, text);
}

void TypeAnew(const EditBox& box, TextView text) {
  if (QWidget* const widget = Seen(box)) TypeAnew(widget, text);
}

void Press(const Window& window, TextView keys) {
  // Only the first combination counts: of "Ctrl+K, Ctrl+C" just Ctrl+K would be pressed.
  const QKeyCombination pressed = QKeySequence(QtText(keys))[0];
  QWindow* const frame = FrameOf(window)->windowHandle();
  BringToFront(frame);
  QTest::keyClick(frame, pressed.key(), pressed.keyboardModifiers());
  QCoreApplication::processEvents();
}

void ChooseItem(const DropList& list, TextView item) {
  if (auto* const box = static_cast<QComboBox*>(Seen(list))) ChooseItem(box, item);
}

void ClickRow(const ListView& list, int row) { UseRow(Mouse::kClick, list, row); }
void DoubleClickRow(const ListView& list, int row) { UseRow(Mouse::kDoubleClick, list, row); }

void TickRow(const ListView& list, int row) {
  if (auto* const view = static_cast<QTreeView*>(Seen(list))) TickRow(view, row);
}

void ClickTitle(const ListView& list, int column) {
  auto* const view = static_cast<QTreeView*>(Seen(list));
  if (!view) return;
  QHeaderView* const header = view->header();
  // Ten pixels right of the section's left edge is inside the title, but off the border that
  // resizes columns.
  Use(Mouse::kClick, header->viewport(),
      {header->sectionViewportPosition(column) + 10, header->height() / 2});
}

// An entry with nothing above it stands on the menu bar and is clicked there. For any other, the
// menu above is opened first by the same means, so the calls climb to the bar and the clicks then
// come down. A popup menu is not opened here, only waited for.
void ChooseEntry(const MenuEntry& entry) {
  const auto* const body = entry.body().get();
  const auto* const above = body->above();
  if (!above) {
    auto* const bar = static_cast<Frame*>(body->window->frame())->menuBar();
    return Use(Mouse::kClick, bar, bar->actionGeometry(body->action).center());
  }
  if (!above->menu->isVisible() && !above->described.popup) ChooseEntry(*above->entry);
  if (!WaitUntil([&] { return above->menu && above->menu->isVisible(); })) {
    ADD_FAILURE() << "The menu is not open.";
    return;
  }
  Use(Mouse::kClick, above->menu, above->menu->actionGeometry(body->action).center());
}

void DropFiles(const Unit& unit, const std::vector<Text>& files) {
  QMimeData data;
  QList<QUrl> addresses;
  for (const Text& file : files) {
    addresses << QUrl::fromLocalFile(QString::fromStdString(NativePath(file).string()));
  }
  data.setUrls(addresses);
  Drop(unit, data);
}

void DropText(const Unit& unit, TextView format, TextView text) {
  QMimeData data;
  data.setData(QtText(format), QtText(text).toUtf8());
  EXPECT_EQ(Drop(unit, data), Qt::CopyAction) << "The editor that it comes from loses it.";
}

void AskToClose(const Window& window) {
  QWindow* const frame = FrameOf(window)->windowHandle();
  const QWindow* const modal = QGuiApplication::modalWindow();
  // A window behind a modal one ignores its close button, so nothing happens here either. The
  // modal window itself and those that belong to it can still be closed.
  if (modal && modal != frame && !modal->isAncestorOf(frame)) return;
  frame->close();
  QCoreApplication::processEvents();
}

bool WaitUntil(const std::function<bool()>& condition, std::chrono::milliseconds most) {
  // A real loop: the embedded browser needs many turns for a page, and gets them at once.
  QEventLoop loop;
  QTimer look, end;
  QObject::connect(&look, &QTimer::timeout, &loop, [&] {
    if (condition()) loop.exit(1);
  });
  QObject::connect(&end, &QTimer::timeout, &loop, [&] { loop.exit(0); });
  look.start(5);
  end.start(most);
  // Asked once before the loop, so a condition that already holds costs no wait. After that it is
  // looked at every 5 ms on this thread; the loop ends with 1 when it holds and with 0 when the
  // time is over.
  return condition() || loop.exec() == 1;
}

// Returns at once. The timer looks every 10 ms and also fires inside the loop of the modal window.
// The window is held by reference and must live until the steps have run.
void WhenOpen(Window& window, std::function<void()> steps) {
  auto* const timer = new QTimer(qApp);
  QObject::connect(timer, &QTimer::timeout, timer, [&window, timer, steps = std::move(steps)] {
    if (!window.isOpen() || !FrameOf(window)->isVisible()) return;
    // Stopped before the steps, which handle events themselves: another tick in the middle of them
    // would start them again.
    timer->stop();
    BringToFront(FrameOf(window)->windowHandle());
    steps();
    QCoreApplication::processEvents();
    if (window.isOpen()) {
      ADD_FAILURE() << "The window is still open.";
      // Otherwise the call that opened the window would not return and the test would hang.
      window.Close();
    }
    // Not deleted on the spot, because the function that is running belongs to the timer's
    // connection.
    timer->deleteLater();
  });
  timer->start(10);
}

std::vector<Text> CaptionsWithoutRoom(const Window& window) {
  std::vector<Unit::Body*> units;
  for (Part* const part : static_cast<WindowBody&>(*window.body()).parts()) {
    auto* const unit = dynamic_cast<Unit::Body*>(part);
    if (unit && unit->widget && unit->widget->isVisible()) units.push_back(unit);
  }
  const auto described = [](Unit::Body* unit) {
    const Place& place = unit->state().place;
    return QRect(place.left, place.top, place.width, place.height);
  };
  std::vector<Text> found;
  for (Unit::Body* const unit : units) {
    const QRect real = unit->widget->geometry();
    const QWidget* const on = unit->widget->parentWidget();
    const auto* const button = qobject_cast<QPushButton*>(unit->widget);
    // The mnemonic's "&" takes no room. A button 80 pixels wide has 74 for its caption, so one of
    // 75 is reported.
    const bool narrowed =
        button && button->fontMetrics().size(Qt::TextShowMnemonic, button->text()).width() >
                      button->width() - 6;
    // Units that are described one upon the other are meant so.
    const bool grown = real != described(unit);
    // A unit described from 10 to 59 that has grown to 79 reaches into a neighbour at 70 and is
    // reported. Sharing a single pixel is let pass, and only units with the same parent are
    // compared, as their geometry counts from the same corner.
    const bool over = grown && std::any_of(units.begin(), units.end(), [&](Unit::Body* other) {
                        const QRect common = real & other->widget->geometry();
                        return other != unit && other->widget->parentWidget() == on &&
                               common.width() > 1 && common.height() > 1 &&
                               !described(other).intersects(described(unit));
                      });
    if (narrowed || over || (grown && real.right() > on->rect().right())) {
      found.push_back(unit->state().text);
    }
  }
  return found;
}

void SaveView(const Window& window, TextView path) {
  QCoreApplication::processEvents();
  // Qt chooses the format by the ending of the path, so it has to be ".png".
  FrameOf(window)->grab().save(QtText(path));
}

}  // namespace vantorel
