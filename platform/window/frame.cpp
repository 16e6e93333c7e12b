#include "platform/window/frame.h"

#include <QCloseEvent>
#include <QGuiApplication>
#include <QScreen>
#include <QScrollBar>
#include <QWindow>
#include <utility>

#include "platform/window/unit_body.h"

namespace vantorel {
namespace {

// Some desktops keep only dialogs above their owner.
Qt::WindowFlags FlagsFor(Border border, bool owned) {
  Qt::WindowFlags flags = (owned ? Qt::Dialog : Qt::Window) | Qt::CustomizeWindowHint |
                          Qt::WindowTitleHint | Qt::WindowSystemMenuHint |
                          Qt::WindowMinimizeButtonHint | Qt::WindowCloseButtonHint;
  if (border == Border::kResizable) flags |= Qt::WindowMaximizeButtonHint;
  return flags;
}

class View : public QScrollArea {
 public:
  explicit View(QWidget* parent) : QScrollArea(parent) {
    setFrameShape(QFrame::NoFrame);
    setFocusPolicy(Qt::NoFocus);
  }

 protected:
  void keyPressEvent(QKeyEvent* event) override { event->ignore(); }  // they are the window's
};

}  // namespace

Frame::Frame(WindowBody* body, QWidget* owner)
    : QWidget(owner, FlagsFor(body->border, owner)),
      body_(body->window()),
      view_(new View(this)),
      surface_(new QWidget) {
  view_->setWidget(surface_);
  surface_->setAutoFillBackground(false);
  setAttribute(Qt::WA_Hover, bool(body->handle->onMouseMove));
}

QMenuBar* Frame::menuBar() {
  if (!menuBar_) {
    menuBar_ = new QMenuBar(this);
    menuBar_->setNativeMenuBar(false);
  }
  return menuBar_;
}

// With room for a scroll bar along the side that has to be cut.
QSize Frame::WholeFor(const QSize& inside) const {
  const QSize menu(0, menuHeight());
  const QSize most = screen()->availableGeometry().size() - kDecoration - menu;
  const int bar = view_->verticalScrollBar()->sizeHint().width();
  const QSize bars(least_.height() > most.height() ? bar : 0,
                   least_.width() > most.width() ? bar : 0);
  return inside.expandedTo(least_ + bars).boundedTo(most) + menu;
}

void Frame::ResizeInside(const QSize& size) {
  const bool fixed = body_->border == Border::kFixed;
  least_ = fixed ? size : QSize(body_->least.width, body_->least.height);
  if (fixed) {
    setFixedSize(WholeFor(size));
  } else {
    setMinimumSize(WholeFor(least_));
  }
  resize(WholeFor(size));
  Arrange();
}

void Frame::Arrange() {
  const int top = menuHeight();
  if (menuBar_) menuBar_->setGeometry(0, 0, width(), top);
  const int bar = view_->verticalScrollBar()->sizeHint().width();
  QSize room(width(), height() - top);
  view_->setGeometry({QPoint(0, top), room});
  // One bar may take the room that would have made the other one needless.
  const bool narrow = room.width() < least_.width();
  const bool upright = room.height() - (narrow ? bar : 0) < least_.height();
  const bool across = room.width() - (upright ? bar : 0) < least_.width();
  view_->setVerticalScrollBarPolicy(upright ? Qt::ScrollBarAlwaysOn : Qt::ScrollBarAlwaysOff);
  view_->setHorizontalScrollBarPolicy(across ? Qt::ScrollBarAlwaysOn : Qt::ScrollBarAlwaysOff);
  room -= QSize(upright ? bar : 0, across ? bar : 0);
  surface_->resize(room.expandedTo(least_));
}

void Frame::LetThroughModalWindow() {
  QWindow* const modal = QGuiApplication::modalWindow();
  QWindow* const window = windowHandle();
  if (!modal || !window || modal == window || window->isAncestorOf(modal)) return;
  window->setTransientParent(modal);
  // The desktop learns that only of a dialog, and could put any other window below the modal one.
  if (!window->isVisible()) window->setFlag(Qt::Dialog);
}

bool Frame::event(QEvent* event) {
  if (event->type() == QEvent::HoverMove && live() && body_->handle->onMouseMove) {
    const QPoint at =
        surface_->mapFrom(this, static_cast<QHoverEvent*>(event)->position().toPoint());
    body_->handle->onMouseMove(at.x(), at.y());
  }
  // Qt makes the window anew for the first page of a browser in it, and forgets its parent then.
  const bool madeAnew = event->type() == QEvent::WinIdChange && internalWinId();
  // A window that was only hidden for a while, as the main window is, stays behind a modal one.
  const bool firstShown = event->type() == QEvent::Show && !std::exchange(wasShown_, true);
  if (madeAnew || firstShown) LetThroughModalWindow();
  return QWidget::event(event);
}

void Frame::closeEvent(QCloseEvent* event) {
  event->ignore();
  if (live()) body_->AskToClose();
}

void Frame::resizeEvent(QResizeEvent*) {
  Arrange();
  if (live()) body_->Resized();
}

void Frame::moveEvent(QMoveEvent*) {
  if (live()) body_->Moved();
}

void Frame::changeEvent(QEvent* event) {
  QWidget::changeEvent(event);
  if (event->type() == QEvent::WindowStateChange && live()) body_->StateChanged();
}

void Frame::mousePressEvent(QMouseEvent* event) {
  // What a unit doesn't want comes here too.
  const bool own = childAt(event->position().toPoint()) == surface_;
  if (own && live() && event->button() == Qt::RightButton && body_->handle->onRightDown) {
    body_->handle->onRightDown();
  }
}

void Frame::keyPressEvent(QKeyEvent* event) {
  if (live() && body_->handle->onKeyDown && !body_->handle->onKeyDown(KeyOf(*event))) return;
  if (live() && body_->handle->closesOnEscape && event->matches(QKeySequence::Cancel)) {
    return body_->AskToClose();
  }
  QWidget::keyPressEvent(event);
}

}  // namespace vantorel
