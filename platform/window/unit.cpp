#include <QApplication>

#include "platform/application.h"
#include "platform/qt_font.h"
#include "platform/window/look_style.h"
#include "platform/window/unit_body.h"

namespace vantorel {

Unit::Unit(std::shared_ptr<Body> body) : body_(std::move(body)) {
  body_->unit = this;
  body_->window->Add(body_.get());
}

Unit::~Unit() { body_->window->Remove(body_.get()); }

Text Unit::text() const {
  return body_->Read([&] { return body_->state().text; });
}
void Unit::SetText(TextView text) { body_->SetText(text); }

bool Unit::visible() const {
  return body_->Read([&] { return body_->state().visible; });
}
void Unit::SetVisible(bool visible) {
  body_->Write(Body::kVisible, [&] { return Assign(body_->state().visible, visible); });
}

bool Unit::enabled() const {
  return body_->Read([&] { return body_->state().enabled; });
}
void Unit::SetEnabled(bool enabled) {
  body_->Write(Body::kEnabled, [&] { return Assign(body_->state().enabled, enabled); });
}

Place Unit::place() const {
  return body_->Read([&] { return body_->state().place; });
}
void Unit::SetPlace(const Place& place) {
  body_->Write(Body::kPlace, [&] { return Assign(body_->state().place, place); });
}
void Unit::MoveTo(int left, int top) {
  body_->Write(Body::kPlace, [&] {
    Place& place = body_->state().place;
    return Assign(place, Place{left, top, place.width, place.height});
  });
}
void Unit::Resize(int width, int height) {
  body_->Write(Body::kPlace, [&] {
    Place& place = body_->state().place;
    return Assign(place, Place{place.left, place.top, width, height});
  });
}

void Unit::SetFont(const Font& font) {
  body_->Write(Body::kFont, [&] {
    body_->state().font = font;
    return true;
  });
}
void Unit::SetTextColor(Color color) {
  body_->Write(Body::kColor, [&] { return Assign(body_->state().color, color); });
}

void Unit::SetBackColor(Color color) {
  body_->Write(Body::kColor, [&] { return Assign(body_->state().backColor, color); });
}

void Unit::Focus() {
  body_->Do([body = body_.get()] { body->widget->setFocus(); });
}
void Unit::LeaveOutOfTabs() {
  body_->Do([body = body_.get()] { body->widget->setFocusPolicy(Qt::ClickFocus); });
}
void Unit::DragWithMouse(std::function<void()> released) {
  body_->Do([body = body_.get(), released = std::move(released)] { body->Drag(released); });
}

void Unit::Body::Do(std::function<void()> step) {
  auto now = [self = std::static_pointer_cast<Body>(shared_from_this()), step = std::move(step)] {
    self->ShowNow();
    if (self->widget) step();
  };
  if (OnWindowThread()) return now();
  PostToWindowThread(std::move(now));
}

void Unit::Body::SetText(TextView text) {
  Write(kText, [&] { return Assign(state().text, Text(text)); });
}

void Unit::Body::Create() {
  widget = Make(on->surface());
  Show(kEverything);
}

void Unit::Body::Release() {
  widget = nullptr;
  draggedFrom_.reset();
  Forget([this] { Reset(); });
}

void Unit::Body::Show(unsigned what) {
  if (!widget) return;
  const auto [place, visible, enabled, font] = Read([this] {
    const UnitState& now = state();
    return std::tuple(now.place, now.visible, now.enabled, now.font);
  });
  if (what & kFont && font) widget->setFont(QtFont(*font));
  if (what & kColor) ShowColor();
  if (what & (kPlace | kFont | kText)) ShowPlace(place);
  if (what & kEnabled) ShowEnabled(enabled);
  if (what & kVisible) widget->setVisible(visible);
}

void Unit::Body::WindowGrew(const QSize& by) {
  if (growth == Growth{}) return;
  const Place from = describedPlace();
  unit->SetPlace({from.left + by.width() * growth.left / 100,
                  from.top + by.height() * growth.top / 100,
                  qMax(0, from.width + by.width() * growth.width / 100),
                  qMax(0, from.height + by.height() * growth.height / 100)});
}

// What the user types next isn't meant for the unit that Qt would pass the keyboard on to.
void Unit::Body::ShowEnabled(bool enabled) {
  if (!enabled && widget->window()->focusWidget() == widget) {
    widget->clearFocus();
    gaveKeyboardBack_ = true;
  }
  widget->setEnabled(enabled);
  if (!enabled || !std::exchange(gaveKeyboardBack_, false)) return;
  if (!widget->window()->focusWidget()) widget->setFocus();
}

void Unit::Body::ShowColor() {
  const auto [color, back] = Read([this] { return std::pair(state().color, state().backColor); });
  if (!widget || (!color && !back)) return;
  QPalette palette = QApplication::palette();
  if (back) palette.setColor(QPalette::Base, QtColor(*back));
  if (color) {
    // On a picture or a ground of its own it is meant exactly; elsewhere it must be readable in
    // every look.
    const QColor shown = on->isPicture() || back
                             ? QtColor(*color)
                             : Readable(QtColor(*color), palette.window().color());
    for (const auto role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText}) {
      palette.setColor(QPalette::Active, role, shown);
      palette.setColor(QPalette::Inactive, role, shown);
    }
  }
  widget->setPalette(palette);
}

bool Unit::Body::Pressed(QMouseEvent* event) {
  if (event->button() == Qt::RightButton) {
    if (!unit->onRightDown) return false;
    unit->onRightDown();
    return true;
  }
  if (event->button() != Qt::LeftButton) return false;
  pressedAt_ = event->globalPosition().toPoint();
  const bool click = clickedByPress() && unit->onClick;
  if (unit->onMouseDown) unit->onMouseDown();
  if (click) unit->onClick();
  return click || unit->onMouseDown;
}

bool Unit::Body::DoubleClicked() {
  if (unit->onDoubleClick) unit->onDoubleClick();
  return bool(unit->onDoubleClick);
}

bool Unit::Body::Moved(QMouseEvent* event) {
  const bool isDragged = draggedFrom_.has_value();
  if (isDragged) {
    // The mouse stays on what the unit stands on, or nothing would be left to drag it back.
    const QWidget* const room = widget->parentWidget();
    const QPoint mouse = room->mapFromGlobal(event->globalPosition().toPoint());
    const QPoint to =
        *draggedFrom_ - room->mapFromGlobal(pressedAt_) +
        QPoint(qBound(0, mouse.x(), room->width() - 1), qBound(0, mouse.y(), room->height() - 1));
    widget->move(to);
    Take(kPlace, [&] {
      state().place.left = to.x();
      state().place.top = to.y();
    });
  }
  if (unit->onMouseMove) unit->onMouseMove();
  return isDragged;
}

void Unit::Body::Drag(std::function<void()> released) {
  draggedFrom_ = widget->pos();
  dropped_ = std::move(released);
}

void Unit::Body::Released() {
  if (!draggedFrom_) return;
  draggedFrom_.reset();
  if (const auto dropped = std::exchange(dropped_, nullptr)) dropped();
}

bool Unit::Body::KeyDown(QKeyEvent* event) {
  return !unit->onKeyDown || unit->onKeyDown(KeyOf(*event));
}

void Unit::Body::Focused(bool focused) {
  const auto& handler = focused ? unit->onFocus : unit->onLeave;
  if (handler) handler();
}

Key KeyOf(const QKeyEvent& event) {
  static const std::pair<int, int> kCodes[] = {
      {Qt::Key_Backspace, 8}, {Qt::Key_Tab, 9},       {Qt::Key_Return, 13}, {Qt::Key_Enter, 13},
      {Qt::Key_Shift, 16},    {Qt::Key_Control, 17},  {Qt::Key_Alt, 18},    {Qt::Key_Escape, 27},
      {Qt::Key_PageUp, 33},   {Qt::Key_PageDown, 34}, {Qt::Key_End, 35},    {Qt::Key_Home, 36},
      {Qt::Key_Left, 37},     {Qt::Key_Up, 38},       {Qt::Key_Right, 39},  {Qt::Key_Down, 40},
      {Qt::Key_Insert, 45},   {Qt::Key_Delete, 46}};
  Key key;
  key.code = event.key() < 128 ? event.key() : 0;  // blank, digits and letters as they are
  if (event.key() >= Qt::Key_F1 && event.key() <= Qt::Key_F24) {
    key.code = 112 + event.key() - Qt::Key_F1;
  }
  for (const auto& [qt, code] : kCodes) {
    if (event.key() == qt) key.code = code;
  }
  key.ctrl = event.modifiers() & Qt::ControlModifier;
  key.shift = event.modifiers() & Qt::ShiftModifier;
  key.alt = event.modifiers() & Qt::AltModifier;
  return key;
}

}  // namespace vantorel
