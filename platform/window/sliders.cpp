// Sliders, scroll bars and progress bars: a position within a range.
#include <QProgressBar>
#include <QScrollBar>
#include <QSlider>
#include <algorithm>

#include "platform/window/unit_body.h"

namespace vantorel {
namespace {

struct RangeState : UnitState {
  Range range;
  int position = 0;

  bool Move(int to) {
    return Assign(position, std::clamp(to, range.least, std::max(range.least, range.most)));
  }
};

struct SliderBody : UnitOf<QAbstractSlider, RangeState> {
  enum { kRange = kOwn, kPosition = kOwn * 2 };

  SliderBody(Container* on, const Place& place, const Range& range, int position, bool bar,
             bool upright)
      : UnitOf(on, {{.place = place}, range}), bar(bar), upright(upright) {
    now.Move(position);
    start = now.position;
  }

  QWidget* Make(QWidget* parent) override {
    const auto direction = upright ? Qt::Vertical : Qt::Horizontal;
    QAbstractSlider* slider = nullptr;
    if (bar) {
      slider = new Heard<QScrollBar>(this, direction, parent);
    } else {
      auto* const marked = new Heard<QSlider>(this, direction, parent);
      marked->setTickInterval(described.range.tick);
      if (described.range.tick > 0) marked->setTickPosition(QSlider::TicksBelow);
      slider = marked;
    }
    QObject::connect(slider, &QAbstractSlider::valueChanged, slider, [this](int position) {
      if (!widget) return;
      Take(kPosition, [&] { now.position = position; });
      if (const auto& handler = static_cast<Slider*>(unit)->onMove) handler();
    });
    return slider;
  }
  void Reset() override {
    now = described;
    now.position = start;
  }
  void Show(unsigned what) override {
    const RangeState state = Read([this] { return now; });
    const QSignalBlocker quiet(widget);
    if (what & kRange) {
      real()->setRange(state.range.least, state.range.most);
      real()->setSingleStep(state.range.line);
      real()->setPageStep(state.range.page);
    }
    if (what & (kRange | kPosition)) real()->setValue(state.position);
    Body::Show(what);
  }

  const bool bar, upright;
  int start = 0;
};

struct ProgressBody : UnitOf<QProgressBar, RangeState> {
  enum { kPosition = kOwn };

  ProgressBody(Container* on, const Place& place, int most)
      : UnitOf(on, {{.place = place}, {.most = most}}) {}

  QWidget* Make(QWidget* parent) override {
    auto* const bar = new Heard<QProgressBar>(this, parent);
    bar->setTextVisible(false);
    return bar;
  }
  void Show(unsigned what) override {
    if (what & kPosition) {
      const auto [most, position] =
          Read([this] { return std::pair(now.range.most, now.position); });
      real()->setRange(0, most);
      real()->setValue(position);
    }
    Body::Show(what);
  }
};

}  // namespace

Slider::Slider(Container* on, Place place, const Range& range, int position)
    : Unit(std::make_shared<SliderBody>(on, place, range, position, false, false)) {}
Slider::Slider(Container* on, Place place, const Range& range, bool bar, bool upright)
    : Unit(std::make_shared<SliderBody>(on, place, range, range.least, bar, upright)) {}

int Slider::position() const {
  const auto& body = BodyOf<SliderBody>(this);
  return body.Read([&] { return body.now.position; });
}
void Slider::SetPosition(int position) {
  auto& body = BodyOf<SliderBody>(this);
  body.Write(SliderBody::kPosition, [&] { return body.now.Move(position); });
}

ScrollBar::ScrollBar(Container* on, Place place, Direction direction, const Range& range)
    : Slider(on, place, range, true, direction == kVertical) {}
void ScrollBar::SetRange(const Range& range) {
  auto& body = BodyOf<SliderBody>(this);
  body.Write(SliderBody::kRange, [&] {
    body.now.range = range;
    body.now.Move(body.now.position);
    return true;
  });
}

ProgressBar::ProgressBar(Container* on, Place place, int most)
    : Unit(std::make_shared<ProgressBody>(on, place, most)) {}
int ProgressBar::position() const {
  const auto& body = BodyOf<ProgressBody>(this);
  return body.Read([&] { return body.now.position; });
}
void ProgressBar::SetPosition(int position) {
  auto& body = BodyOf<ProgressBody>(this);
  body.Write(ProgressBody::kPosition, [&] { return body.now.Move(position); });
}
void ProgressBar::Advance(int steps) {
  auto& body = BodyOf<ProgressBody>(this);
  body.Write(ProgressBody::kPosition, [&] { return body.now.Move(body.now.position + steps); });
}
int ProgressBar::maximum() const {
  const auto& body = BodyOf<ProgressBody>(this);
  return body.Read([&] { return body.now.range.most; });
}
void ProgressBar::SetMaximum(int most) {
  auto& body = BodyOf<ProgressBody>(this);
  body.Write(ProgressBody::kPosition, [&] {
    body.now.range.most = std::max(1, most);  // Qt takes 0 for "busy"
    body.now.Move(body.now.position);
    return true;
  });
}

}  // namespace vantorel
