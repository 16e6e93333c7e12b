// Push buttons, check boxes and radio boxes.
#include <QApplication>
#include <QCheckBox>
#include <QGroupBox>
#include <QPushButton>
#include <QRadioButton>
#include <algorithm>
#include <utility>

#include "platform/qt_text.h"
#include "platform/window/unit_body.h"

namespace vantorel {
namespace {

// One that needs more room than its place has grows to the right.
void PlaceWithCaption(QWidget* widget, const Place& place) {
  const QSize needed = widget->sizeHint();
  widget->setGeometry(place.left, place.top, qMax(place.width, needed.width()), place.height);
}

class PushButton : public QPushButton {
 public:
  using QPushButton::QPushButton;

  void SetChanged() { changed_ = true; }

 protected:
  // A double click on "立即下载" means what the button said, not "停止", which it says by then. One
  // on "访问" doesn't hide the page that it has shown. Where nothing has changed, as on a button
  // that moves a row up, each press counts.
  void mousePressEvent(QMouseEvent* event) override {
    const auto before = std::exchange(pressedAt_, event->timestamp());
    const bool isOneOfSeveral =
        before && event->timestamp() - *before < quint64(QApplication::doubleClickInterval());
    if (isOneOfSeveral && (changed_ || SeenBeside() != seenBeside_)) return;
    changed_ = false;
    seenBeside_ = SeenBeside();
    QPushButton::mousePressEvent(event);
  }
  // Enter presses it as the blank does.
  void keyPressEvent(QKeyEvent* event) override {
    const bool enter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    if (enter && !event->isAutoRepeat()) return click();
    QPushButton::keyPressEvent(event);
  }

 private:
  qsizetype SeenBeside() const {
    const QObjectList& all = parentWidget()->children();
    return std::count_if(all.begin(), all.end(), [](const QObject* one) {
      return one->isWidgetType() && !static_cast<const QWidget*>(one)->isHidden();
    });
  }

  std::optional<quint64> pressedAt_;
  // Since then:
  bool changed_ = false;      // its caption, or whether it can be pressed
  qsizetype seenBeside_ = 0;  // how many units could be seen
};

struct ButtonBody : UnitOf<PushButton> {
  ButtonBody(Container* on, const Place& place, TextView caption, Look look)
      : UnitOf(on, {.text = caption, .place = place}), look(look) {}

  QWidget* Make(QWidget* parent) override {
    auto* const button = new Heard<PushButton>(this, parent);
    button->setFlat(look == Look::kFlat);
    QObject::connect(button, &QPushButton::clicked, button, [this] {
      if (widget) Clicked();
    });
    return button;
  }
  bool clickedByPress() const override { return false; }
  void Show(unsigned what) override {
    if (what & kText) real()->setText(QtText(Read([this] { return now.text; })));
    if (what & (kText | kEnabled)) real()->SetChanged();
    Body::Show(what);
  }

  const Look look;
};

struct CheckState : UnitState {
  bool checked = false;
};

template <class Widget>
struct CheckBody : UnitOf<Widget, CheckState> {
  using Base = UnitOf<Widget, CheckState>;
  enum { kChecked = Unit::Body::kOwn };

  CheckBody(Container* on, const Place& place, TextView caption, bool checked)
      : Base(on, {{.text = caption, .place = place}, checked}) {}

  QWidget* Make(QWidget* parent) override {
    auto* const box = new Heard<Widget>(this, parent);
    QObject::connect(box, &Widget::toggled, box, [this](bool checked) {
      this->Take(kChecked, [&] { this->now.checked = checked; });
    });
    QObject::connect(box, &Widget::clicked, box, [this] {
      if (this->widget) this->Clicked();
    });
    return box;
  }
  bool clickedByPress() const override { return false; }
  void ShowPlace(const Place& place) override {
    PlaceWithCaption(this->widget, place);
    // On the upper line of a group, which must not run through the caption.
    const bool onGroup = qobject_cast<QGroupBox*>(this->widget->parentWidget());
    this->widget->setBackgroundRole(QPalette::Window);
    this->widget->setAutoFillBackground(onGroup && place.top <= 0);
  }
  void Show(unsigned what) override {
    const CheckState now = this->Read([this] { return this->now; });
    if (what & Base::kText) this->real()->setText(QtText(now.text));
    if (what & kChecked) {
      const QSignalBlocker quiet(this->real());
      // One of several radio boxes can't be cleared while they exclude each other.
      const bool exclusive = this->real()->autoExclusive();
      this->real()->setAutoExclusive(exclusive && now.checked);
      this->real()->setChecked(now.checked);
      this->real()->setAutoExclusive(exclusive);
    }
    Unit::Body::Show(what);
  }

  bool checked() const {
    return this->Read([this] { return this->now.checked; });
  }
  void SetChecked(bool checked) {
    this->Write(kChecked, [&] { return Assign(this->now.checked, checked); });
  }
};

using CheckBoxBody = CheckBody<QCheckBox>;
using RadioBoxBody = CheckBody<QRadioButton>;

}  // namespace

Button::Button(Container* on, Place place, TextView caption, Look look)
    : Unit(std::make_shared<ButtonBody>(on, place, caption, look)) {}

CheckBox::CheckBox(Container* on, Place place, TextView caption, bool checked)
    : Unit(std::make_shared<CheckBoxBody>(on, place, caption, checked)) {}
bool CheckBox::checked() const { return BodyOf<CheckBoxBody>(this).checked(); }
void CheckBox::SetChecked(bool checked) { BodyOf<CheckBoxBody>(this).SetChecked(checked); }

RadioBox::RadioBox(Container* on, Place place, TextView caption, bool checked)
    : Unit(std::make_shared<RadioBoxBody>(on, place, caption, checked)) {}
bool RadioBox::checked() const { return BodyOf<RadioBoxBody>(this).checked(); }
void RadioBox::SetChecked(bool checked) {
  const auto& body = BodyOf<RadioBoxBody>(this);
  if (checked) {
    for (Part* part : body.window->parts()) {
      auto* const other = dynamic_cast<RadioBoxBody*>(part);
      if (other && other != &body && other->on == body.on) other->SetChecked(false);
    }
  }
  BodyOf<RadioBoxBody>(this).SetChecked(checked);
}

}  // namespace vantorel
