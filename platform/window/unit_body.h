// The real widget behind a Unit. A kind of unit is a State (what threads read and set), a
// widget, and a Show() that brings the one into the other:
//
//   struct CheckState : UnitState { bool checked = false; };
//   struct CheckBody : UnitOf<QCheckBox, CheckState> { ... };
//
// Widgets are made as Heard<...>, which tells the unit's handlers what the user does.
#pragma once

#include <QKeyEvent>
#include <QMouseEvent>
#include <QPointer>
#include <QWidget>
#include <optional>

#include "platform/window/clicks.h"
#include "platform/window/window_body.h"

class QMimeData;

namespace vantorel {

struct UnitState {
  Text text;
  Place place;
  bool visible = true, enabled = true;
  std::optional<Font> font;
  std::optional<Color> color, backColor;
  Text tip;
};

struct Unit::Body : Part {
  explicit Body(Container* on) : Part(on->body()->window()), on(on->body()) {}

  enum Change : unsigned {
    kText = 1,
    kPlace = 2,
    kVisible = 4,
    kEnabled = 8,
    kFont = 16,
    kColor = 32,
    kOwn = 64,
    kEverything = ~0u  // the widget is new
  };

  // Any thread.
  virtual UnitState& state() = 0;
  virtual void SetText(TextView text);
  // A step that needs the widget, after everything that was set before.
  void Do(std::function<void()> step);

  // Window thread.
  void Create() override;
  void Release() override;
  void LookChanged() override { ShowColor(); }
  void WindowGrew(const QSize& by) override;
  virtual Place describedPlace() const = 0;
  virtual QWidget* Make(QWidget* parent) = 0;
  virtual void Reset() = 0;
  void Show(unsigned what) override;
  virtual void ShowPlace(const Place& place) {
    widget->setGeometry(place.left, place.top, place.width, place.height);
  }

  // What the user did, told by Heard. True when a handler was there for it.
  virtual bool Pressed(QMouseEvent* event);
  bool DoubleClicked();
  bool Moved(QMouseEvent* event);
  void Released();
  bool KeyDown(QKeyEvent* event);  // false: swallowed
  void Focused(bool focused);
  bool ShowTip(QEvent* event);  // true: the event was one for the tip
  virtual Text Tip();
  void Clicked() {
    if (unit->onClick) unit->onClick();
  }
  virtual bool clickedByPress() const { return true; }
  void Drag(std::function<void()> released);

  const std::shared_ptr<Container::Body> on;
  Unit* unit = nullptr;
  Growth growth;
  QWidget* widget = nullptr;  // null while the window is not open

 private:
  void ShowEnabled(bool enabled);
  void ShowColor();

  bool gaveKeyboardBack_ = false;
  int firstTipLine_ = 0;
  QPoint pressedAt_;  // on the screen
  std::optional<QPoint> draggedFrom_;
  std::function<void()> dropped_;
};

template <class Widget, class State = UnitState>
struct UnitOf : Unit::Body {
  UnitOf(Container* on, State described)
      : Body(on), described(std::move(described)), now(this->described) {}

  UnitState& state() override { return now; }
  void Reset() override { now = described; }
  Place describedPlace() const override { return described.place; }
  Widget* real() const { return static_cast<Widget*>(widget); }

  const State described;
  State now;
};

template <class Widget>
class Heard : public Widget {
 public:
  template <class... A>
  explicit Heard(Unit::Body* body, A&&... arguments)
      : Widget(std::forward<A>(arguments)...),
        body_(std::static_pointer_cast<Unit::Body>(body->shared_from_this())) {
    this->setMouseTracking(bool(body->unit->onMouseMove));
  }

 protected:
  // After its window has closed a widget may live on for a moment, and is heard no more.
  bool live() const { return body_->widget == this; }

  bool event(QEvent* event) override {
    // Accelerators of the window go before the keys of an edit box, as "Ctrl+Y" does.
    if (event->type() == QEvent::ShortcutOverride && live() &&
        body_->window->IsAccelerator(*static_cast<QKeyEvent*>(event))) {
      event->ignore();
      return false;
    }
    return (live() && body_->ShowTip(event)) || Widget::event(event);
  }
  void mousePressEvent(QMouseEvent* event) override {
    Widget::mousePressEvent(event);
    // A second press soon after the first comes here as the second half of a double click.
    const bool first = event->type() == QEvent::MouseButtonPress;
    if (first && live() && body_->Pressed(event)) event->accept();
  }
  void mouseDoubleClickEvent(QMouseEvent* event) override {
    if (!WasClickedBefore()) {
      QMouseEvent press(QEvent::MouseButtonPress, event->position(), event->scenePosition(),
                        event->globalPosition(), event->button(), event->buttons(),
                        event->modifiers(), event->pointingDevice());
      press.setTimestamp(event->timestamp());
      mousePressEvent(&press);
      return event->setAccepted(press.isAccepted());
    }
    Widget::mouseDoubleClickEvent(event);
    if (live() && event->button() == Qt::LeftButton && body_->DoubleClicked()) event->accept();
  }
  void mouseMoveEvent(QMouseEvent* event) override {
    if (live() && body_->Moved(event)) return;
    // Qt still needs the widget when the window closes while the user drags a text out of it.
    const std::shared_ptr<void> hold = body_->window->HoldWidgets();
    Widget::mouseMoveEvent(event);
  }
  void mouseReleaseEvent(QMouseEvent* event) override {
    // A click may open a box, and the window close below it and take the widget along.
    const QPointer<QWidget> self(this);
    Widget::mouseReleaseEvent(event);
    if (self && live()) body_->Released();
  }
  void contextMenuEvent(QContextMenuEvent* event) override {
    if (live() && body_->unit->onRightDown) return;  // the program shows its own menu
    Widget::contextMenuEvent(event);
  }
  void keyPressEvent(QKeyEvent* event) override {
    if (!live() || body_->KeyDown(event)) Widget::keyPressEvent(event);
  }
  void focusInEvent(QFocusEvent* event) override {
    Widget::focusInEvent(event);
    if (live() && event->reason() != Qt::PopupFocusReason) body_->Focused(true);
  }
  void focusOutEvent(QFocusEvent* event) override {
    Widget::focusOutEvent(event);
    if (live() && event->reason() != Qt::PopupFocusReason) body_->Focused(false);
  }

 private:
  const std::shared_ptr<Unit::Body> body_;
};

// The wheel scrolls what lies around such a widget. It changes no value that it passes over, and
// doesn't take the keyboard there.
template <class Widget>
struct Unscrolled : Widget {
  explicit Unscrolled(QWidget* parent) : Widget(parent) { this->setFocusPolicy(Qt::StrongFocus); }

 protected:
  void wheelEvent(QWheelEvent* event) override { event->ignore(); }
};

// The body of a handle, as its own kind.
template <class B>
B& BodyOf(const Unit* unit) {
  return static_cast<B&>(*unit->body());
}

Key KeyOf(const QKeyEvent& event);
// The paths of what was copied or dragged from a file manager, also where it gives an address as a
// text.
std::vector<Text> FilesIn(const QMimeData& data);

}  // namespace vantorel
