#include "platform/window/frame.h"

#include <QCloseEvent>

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

}  // namespace

Frame::Frame(WindowBody* body, QWidget* owner)
    : QWidget(owner, FlagsFor(body->border, owner)),
      body_(body->window()),
      surface_(new QWidget(this)) {}

QMenuBar* Frame::menuBar() {
  if (!menuBar_) {
    menuBar_ = new QMenuBar(this);
    menuBar_->setNativeMenuBar(false);
  }
  return menuBar_;
}

void Frame::ResizeInside(const QSize& size) {
  const QSize whole = size + QSize(0, menuBar_ ? menuBar_->sizeHint().height() : 0);
  if (body_->border == Border::kFixed) setFixedSize(whole);
  resize(whole);
  Arrange();
}

void Frame::Arrange() {
  const int top = menuBar_ ? menuBar_->sizeHint().height() : 0;
  if (menuBar_) menuBar_->setGeometry(0, 0, width(), top);
  surface_->setGeometry(0, top, width(), height() - top);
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
  if (live() && event->button() == Qt::RightButton && body_->handle->onRightDown) {
    body_->handle->onRightDown();
  }
}

void Frame::keyPressEvent(QKeyEvent* event) {
  if (!live() || !body_->handle->onKeyDown || body_->handle->onKeyDown(KeyOf(*event))) {
    QWidget::keyPressEvent(event);
  }
}

}  // namespace vantorel
