// The top-level widget of a window: the menu bar above the surface that units stand on.
#pragma once

#include <QMenuBar>
#include <QWidget>

#include "platform/window/window_body.h"

namespace vantorel {

class Frame : public QWidget {
 public:
  Frame(WindowBody* body, QWidget* owner);

  QMenuBar* menuBar();  // made when it is first asked for
  QWidget* surface() const { return surface_; }
  // Of the surface; the frame is larger by the menu bar.
  void ResizeInside(const QSize& size);
  void Arrange();

 protected:
  void closeEvent(QCloseEvent* event) override;
  void resizeEvent(QResizeEvent* event) override;
  void moveEvent(QMoveEvent* event) override;
  void changeEvent(QEvent* event) override;
  void mousePressEvent(QMouseEvent* event) override;
  void keyPressEvent(QKeyEvent* event) override;

 private:
  bool live() const { return body_->frame() == this; }

  const std::shared_ptr<WindowBody> body_;
  QMenuBar* menuBar_ = nullptr;
  QWidget* const surface_;
};

}  // namespace vantorel
