#include "platform/window/clicks.h"

#include <QApplication>
#include <QMouseEvent>
#include <QPointer>
#include <QStyleHints>
#include <QWidget>
#include <QWindow>
#include <optional>

namespace vantorel {
namespace {

struct Press {
  QPointer<QWidget> on;
  Qt::MouseButton button;
  QPoint at;  // on the screen
  quint64 time;

  bool IsFollowedBy(const Press& next) const {
    const QStyleHints& hints = *QGuiApplication::styleHints();
    const QPoint way = next.at - at;
    return button == next.button && next.time - time < quint64(hints.mouseDoubleClickInterval()) &&
           qMax(qAbs(way.x()), qAbs(way.y())) <= hints.mouseDoubleClickDistance();
  }
};

bool g_clickedBefore = false;

// Hears what the desktop tells a window, before a widget gets it and the keyboard with it.
class ClickFilter : public QObject {
 public:
  using QObject::QObject;

 protected:
  bool eventFilter(QObject* on, QEvent* event) override {
    if (!on->isWindowType() || !event->spontaneous()) return false;
    if (event->type() == QEvent::MouseButtonDblClick) return isStray_;  // behind its own press
    if (event->type() != QEvent::MouseButtonPress) return false;
    const auto& mouse = *static_cast<QMouseEvent*>(event);
    const QPoint at = mouse.globalPosition().toPoint();
    const std::optional<Press> last = std::exchange(last_, std::nullopt);
    isStray_ = g_clickedBefore = false;

    QWidget* top = QApplication::activePopupWidget();
    if (!top) top = QWidget::find(static_cast<QWindow*>(on)->winId());
    // Beside a menu it only closes that.
    if (!top || !top->rect().contains(top->mapFromGlobal(at))) return false;
    QWidget* const inside = top->childAt(top->mapFromGlobal(at));
    last_ = {inside ? inside : top, mouse.button(), at, mouse.timestamp()};
    if (!last || !last->IsFollowedBy(*last_)) return false;
    g_clickedBefore = last->on == last_->on;
    isStray_ = !g_clickedBefore;
    if (isStray_) last_ = last;  // or nobody who clicks on and on would ever be heard again
    return isStray_;
  }

 private:
  std::optional<Press> last_;
  bool isStray_ = false;
};

}  // namespace

void WatchClicks(QApplication* application) {
  application->installEventFilter(new ClickFilter(application));
}

bool WasClickedBefore() { return g_clickedBefore; }

}  // namespace vantorel
