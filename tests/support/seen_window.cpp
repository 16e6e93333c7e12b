/*
 * Finds widgets by what a user would read, then works them through the functions of hands.h. Seen
 * gathers the visible widgets of the window in reading order, and nearly everything else searches
 * that list: Box for text boxes, Press for captions, the others for menus, drop lists and rows.
 * Nothing is remembered between calls except the window itself, whose pointer turns null when the
 * window is deleted.
 */
#include "tests/support/seen_window.h"

#include <QAbstractButton>
#include <QApplication>
#include <QLineEdit>
#include <QMenu>
#include <QPlainTextEdit>
#include <QTextEdit>
#include <algorithm>

#include "platform/qt_text.h"
#include "platform/window/frame.h"
#include "tests/support/hands.h"
#include "tests/support/ui.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// Measured from the window's corner, so that widgets with different parents can be compared.
QRect PlaceOf(const QWidget* widget) {
  return {widget->mapTo(widget->window(), QPoint()), widget->size()};
}

// No value means "not a text box", which also holds for a null widget; an empty box gives an empty
// text. Box and Press tell text boxes from other widgets by this.
std::optional<Text> ContentOf(const QWidget* widget) {
  if (auto* const box = qobject_cast<const QLineEdit*>(widget)) return TextOfQt(box->text());
  if (qobject_cast<const QPlainTextEdit*>(widget) || qobject_cast<const QTextEdit*>(widget)) {
    return TextOfQt(widget->property("plainText").toString());
  }
  return std::nullopt;
}

// Without the mark of its key: "工具(&T)" is "工具".
Text CaptionOf(const QObject* thing) {
  if (!thing->property("text").isValid()) {
    return TextOfQt(thing->property("accessibleName").toString());  // a label
  }
  // The tab parts a menu entry from its shortcut: "保存(&S)\tCtrl+S" becomes "保存".
  return Trim(UpTo(UpTo(TextOfQt(thing->property("text").toString()), "(&"), "\t"));
}

// The entries from the bar down to the one with that caption.
std::vector<QAction*> WayTo(TextView caption, const QWidget* menu) {
  for (QAction* const action : menu->actions()) {
    if (!action->menu()) {
      if (CaptionOf(action) == caption) return {action};
    } else if (std::vector<QAction*> way = WayTo(caption, action->menu()); !way.empty()) {
      way.insert(way.begin(), action);
      return way;
    }
  }
  return {};
}

std::vector<Text> CellsOf(const QTreeView* list, int row) {
  std::vector<Text> cells;
  for (int column = 0; column < list->model()->columnCount(); ++column) {
    const Text cell = TextOfQt(list->model()->index(row, column).data().toString());
    if (list->columnWidth(column) > 0 && !cell.empty()) cells.push_back(cell);
  }
  return cells;
}

}  // namespace

std::vector<SeenWindow> SeenWindow::All() {
  std::vector<SeenWindow> all;
  for (QWidget* const top : QApplication::topLevelWidgets()) {
    if (dynamic_cast<Frame*>(top) && top->isVisible()) all.push_back(SeenWindow(top));
  }
  return all;
}

template <class Widget>
std::vector<Widget*> SeenWindow::Seen() const {
  std::vector<Widget*> seen;
  if (!frame_) return seen;
  for (Widget* const widget : frame_->findChildren<Widget*>()) {
    // Dialogs can be children of the frame too, but are windows of their own.
    if (widget->isVisible() && widget->window() == frame_) seen.push_back(widget);
  }
  // By the upper edge, then the left one: a widget at top 10, left 200 comes before one at top 11,
  // left 0.
  std::ranges::stable_sort(seen, {}, [](const QWidget* widget) {
    return std::pair(PlaceOf(widget).top(), PlaceOf(widget).left());
  });
  return seen;
}

QWidget* SeenWindow::Box(TextView name) const {
  std::vector<QWidget*> boxes = Seen<QWidget>();
  std::erase_if(boxes, [](const QWidget* widget) { return !ContentOf(widget); });
  if (name.starts_with('#')) {
    // "#1" is index 0. "#0" wraps around to a huge index and so finds nothing.
    const size_t index = IntegerOf(name.substr(1)) - 1;
    return index < boxes.size() ? boxes[index] : nullptr;
  }
  for (const QWidget* const label : Seen<QWidget>()) {
    if (label->accessibleName().isEmpty() || !Contains(CaptionOf(label), name)) continue;
    const QRect from = PlaceOf(label);
    // Drops the boxes that end above the middle of the label or to the left of its start.
    std::erase_if(boxes, [&](const QWidget* box) {
      return PlaceOf(box).bottom() < from.center().y() || PlaceOf(box).right() < from.left();
    });
    const auto nearest = std::ranges::min_element(boxes, {}, [&](const QWidget* box) {
      const QRect to = PlaceOf(box);
      const bool beside = to.top() <= from.center().y() && to.left() > from.left();
      // False sorts before true, so a box beside the label wins over any below it, however near:
      // one 300 pixels to the right beats one 30 pixels down. Distance decides only within the
      // same group.
      return std::pair(!beside, (to.topLeft() - from.topLeft()).manhattanLength());
    });
    // The first label that contains the name decides, even if no box is left for it.
    return nearest == boxes.end() ? nullptr : *nearest;
  }
  return nullptr;
}

Text SeenWindow::caption() const { return frame_ ? TextOfQt(frame_->windowTitle()) : Text(); }

bool SeenWindow::ChooseEntry(TextView caption) {
  for (QMenuBar* const bar : Seen<QMenuBar>()) {
    const std::vector<QAction*> way = WayTo(caption, bar);
    if (way.empty() || !way.back()->isEnabled()) continue;
    Use(Mouse::kClick, bar, bar->actionGeometry(way[0]).center());
    for (size_t i = 1; i < way.size(); ++i) {
      QMenu* const menu = way[i - 1]->menu();
      // The next entry can be clicked only once the menu that holds it is on the screen.
      if (!WaitUntil([&] { return menu->isVisible(); })) return false;
      Use(Mouse::kClick, menu, menu->actionGeometry(way[i]).center());
    }
    return true;
  }
  return false;
}

bool SeenWindow::Press(TextView caption) {
  std::vector<QWidget*> things = Seen<QWidget>();
  // Buttons come first, so that a plain label with the same caption doesn't take the click. Both
  // groups keep their reading order.
  std::ranges::stable_partition(
      things, [](QWidget* thing) { return qobject_cast<QAbstractButton*>(thing) != nullptr; });
  for (QWidget* const thing : things) {
    // A line edit has a "text" property as well, so without the first check its content could pass
    // for a caption.
    if (ContentOf(thing) || CaptionOf(thing) != caption || !thing->isEnabled()) continue;
    // A check box hears nothing to the right of its caption.
    Use(Mouse::kClick, thing, {8, thing->height() / 2});
    return true;
  }
  return false;
}

bool SeenWindow::TypeAnew(TextView box, TextView text) {
  QWidget* const widget = Box(box);
  if (!widget || !widget->isEnabled()) return false;
  vantorel::TypeAnew(widget, text);
  return true;
}

bool SeenWindow::ChooseItem(TextView item) {
  for (QComboBox* const list : Seen<QComboBox>()) {
    if (!list->isEnabled() || list->findText(QtText(item)) < 0) continue;
    vantorel::ChooseItem(list, item);
    return true;
  }
  return false;
}

bool SeenWindow::TickRow(TextView row) {
  for (QTreeView* const list : Seen<QTreeView>()) {
    for (int i = 0; list->isEnabled() && i < list->model()->rowCount(); ++i) {
      // A cell must equal the text as a whole, and cells in columns of no width don't count. The
      // first row that matches is ticked.
      if (row != "#" + NumberText(i + 1) && !std::ranges::count(CellsOf(list, i), Text(row)))
        continue;
      vantorel::TickRow(list, i);
      return true;
    }
  }
  return false;
}

void SeenWindow::AskToClose() {
  // Closing by the native window sends the close event, which the program may answer with a
  // question or a refusal.
  if (isOpen()) frame_->windowHandle()->close();
  QCoreApplication::processEvents();
}

std::optional<Text> SeenWindow::Content(TextView box) const { return ContentOf(Box(box)); }

Text SeenWindow::Rows() const {
  Text rows;
  for (const QTreeView* const list : Seen<QTreeView>()) {
    for (int i = 0; i < list->model()->rowCount(); ++i) {
      rows += Join(CellsOf(list, i), " | ") + "\n";
    }
  }
  return rows;
}

Text SeenWindow::AllTexts() const {
  Text texts = caption() + "\n";
  for (const QWidget* const widget : Seen<QWidget>()) {
    // A text box is told by its content even when that is empty. The two properties add the choice
    // of a drop list and the message of a status bar; widgets without them add nothing.
    const Text text = ContentOf(widget).value_or(CaptionOf(widget)) +
                      TextOfQt(widget->property("currentText").toString()) +
                      TextOfQt(widget->property("currentMessage").toString());
    if (!text.empty()) texts += text + "\n";
  }
  // Cells are not widgets, so the loop above misses them.
  return texts + Rows();
}

}  // namespace vantorel
