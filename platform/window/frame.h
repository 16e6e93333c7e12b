// The top-level widget of a window: the menu bar above the surface that units stand on, which
// scrolls where the screen is too small for it.
#pragma once

#include <QMenuBar>
#include <QScrollArea>
#include <QWidget>

#include "platform/window/window_body.h"

namespace vantorel {

class Frame : public QWidget {
 public:
  // What a desktop puts around a window. It tells the real size only when the window is shown.
  static constexpr QSize kDecoration{8, 32};

  Frame(WindowBody* body, QWidget* owner);

  QMenuBar* menuBar();  // made when it is first asked for
  QWidget* surface() const { return surface_; }
  // Of the surface; the frame is larger by the menu bar.
  void ResizeInside(const QSize& size);
  void Arrange();
  // What opens while a modal window is open belongs to the work that is done there (a login,
  // a check), so it is not blocked with the others.
  void LetThroughModalWindow();

 protected:
  bool event(QEvent* event) override;
  void closeEvent(QCloseEvent* event) override;
  void resizeEvent(QResizeEvent* event) override;
  void moveEvent(QMoveEvent* event) override;
  void changeEvent(QEvent* event) override;
  void mousePressEvent(QMouseEvent* event) override;
  void keyPressEvent(QKeyEvent* event) override;

 private:
  bool live() const { return body_->frame() == this; }
  int menuHeight() const { return menuBar_ ? menuBar_->sizeHint().height() : 0; }
  QSize WholeFor(const QSize& inside) const;

  const std::shared_ptr<WindowBody> body_;
  QMenuBar* menuBar_ = nullptr;
  QScrollArea* const view_;
  QWidget* const surface_;
  QSize least_;  // of the surface
  bool wasShown_ = false;
};

}  // namespace vantorel
