/*
 * Sends clicks to the native window, at a point mapped from the widget, so that Qt finds the
 * receiver itself, as it does for a real mouse. Typing builds on that: a click must first bring
 * the focus, then the text arrives as one input method event. The functions process events before
 * they return, so that what the input has queued can take effect.
 */
#include "tests/support/hands.h"

#include <QApplication>
#include <QTest>

#include "platform/qt_text.h"
#include "tests/support/ui.h"

namespace vantorel {
namespace {

bool TakesFocus(QWidget* box) {
  Use(Mouse::kClick, box, box->rect().center());
  return WaitUntil([&] { return box->hasFocus(); }, std::chrono::seconds(1));
}

void Commit(QWidget* box, TextView text) {
  QInputMethodEvent event;  // as Chinese characters are typed
  event.setCommitString(QtText(text).remove(u'\r'));
  QCoreApplication::sendEvent(box, &event);
  QCoreApplication::processEvents();
}

}  // namespace

// Whoever clicks or types has the window in front; desktops take a moment for that.
void BringToFront(QWindow* window) {
  const QWindow* const modal = QGuiApplication::modalWindow();
  // While another window is modal, this one can't become active, and the wait below would only
  // cost its full second.
  const bool blocked = modal && modal != window && !modal->isAncestorOf(window);
  if (blocked || window->isActive() || window->type() == Qt::Popup) return;
  window->requestActivate();
  WaitUntil([&] { return window->isActive(); }, std::chrono::seconds(1));
}

void Use(Mouse how, QWidget* widget, QPoint at) {
  QWidget* const top = widget->window();
  QWindow* const window = top->windowHandle();
  BringToFront(window);
  const QPoint point = widget->mapTo(top, at);
  if (how == Mouse::kDoubleClick) {
    QTest::mouseDClick(window, Qt::LeftButton, {}, point);
  } else {
    QTest::mouseClick(window, how == Mouse::kClick ? Qt::LeftButton : Qt::RightButton, {}, point);
  }
  QCoreApplication::processEvents();
}

void Type(QWidget* box, TextView text) {
  if (!TakesFocus(box)) return;
  // The click has put the cursor somewhere in the middle; the text belongs at the end.
  QTest::keyClick(box, Qt::Key_End, Qt::ControlModifier);
  Commit(box, text);
}

void TypeAnew(QWidget* box, TextView text) {
  if (!TakesFocus(box)) return;
  QTest::keyClick(box, Qt::Key_A, Qt::ControlModifier);
  QTest::keyClick(box, Qt::Key_Delete);
  if (!text.empty()) Commit(box, text);
}

void ChooseItem(QComboBox* box, TextView item) {
  Use(Mouse::kClick, box, box->rect().center());
  // A list that did not open, such as that of a disabled box, leaves the choice as it is.
  if (!box->view()->isVisible()) return;
  box->view()->setCurrentIndex(box->model()->index(box->findText(QtText(item)), 0));
  QTest::keyClick(box->view(), Qt::Key_Return);
  QCoreApplication::processEvents();
}

void TickRow(QTreeView* view, int row) {
  const QModelIndex index = view->model()->index(row, 0);
  // A row outside the viewport couldn't be hit by a click.
  view->scrollTo(index);
  QStyleOptionViewItem option;
  option.initFrom(view);
  option.rect = view->visualRect(index);
  // The style reserves room for the check mark only when the option says that there is one.
  option.features = QStyleOptionViewItem::HasCheckIndicator | QStyleOptionViewItem::HasDisplay;
  Use(Mouse::kClick, view->viewport(),
      view->style()->subElementRect(QStyle::SE_ItemViewItemCheckIndicator, &option, view).center());
}

}  // namespace vantorel
