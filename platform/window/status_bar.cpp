#include <QPainter>

#include "platform/qt_text.h"
#include "platform/window/unit_body.h"

namespace vantorel {
namespace {

class StatusWidget : public QWidget {
 public:
  using QWidget::QWidget;

  std::vector<StatusPart> parts;
  bool isCutOff = false;

 protected:
  void paintEvent(QPaintEvent*) override {
    isCutOff = false;
    constexpr int kMargin = 8;
    QPainter painter(this);
    int left = 0;
    for (const StatusPart& part : parts) {
      const int room = part.width > 0 ? part.width : width() - left;
      const QRect area(left + kMargin, 1, room - 2 * kMargin, height() - 1);
      painter.setPen(palette().color(QPalette::WindowText));
      const QString text = QtText(part.text),
                    shown = fontMetrics().elidedText(text, Qt::ElideRight, area.width());
      isCutOff |= shown != text;
      painter.drawText(area, Qt::AlignVCenter | Qt::TextSingleLine, shown);
      painter.setPen(palette().color(QPalette::Mid));
      if (left > 0) painter.drawLine(left, 5, left, height() - 5);
      left += room;
    }
    painter.drawLine(0, 0, width(), 0);
  }
};

struct StatusState : UnitState {
  std::vector<StatusPart> parts;

  bool has(int index) const { return index >= 0 && index < int(parts.size()); }
};

struct StatusBody : UnitOf<StatusWidget, StatusState> {
  using UnitOf::UnitOf;
  QWidget* Make(QWidget* parent) override { return new Heard<StatusWidget>(this, parent); }
  void SetText(TextView text) override { SetPart(0, text); }
  void SetPart(int index, TextView text) {
    Write(kText, [&] {
      if (index == 0) now.text = text;
      return now.has(index) && Assign(now.parts[size_t(index)].text, Text(text));
    });
  }
  Text Tip() override {
    if (!real()->isCutOff || !unit->tip().empty()) return unit->tip();
    return TextOfQt(real()->accessibleName());
  }
  void Show(unsigned what) override {
    real()->parts = Read([this] { return now.parts; });
    QStringList texts;
    for (const StatusPart& part : real()->parts) texts << QtText(part.text);
    real()->setAccessibleName(texts.join(u'\n'));  // a screen reader misses what is only painted
    real()->update();
    Body::Show(what);
  }
};

StatusState Described(Container* window, std::vector<StatusPart> parts) {
  const Place inside = window->body()->window()->described.place;
  const Place place{0, inside.height - StatusBar::kHeight, inside.width, StatusBar::kHeight};
  return {{.text = parts.empty() ? Text() : parts.front().text, .place = place}, std::move(parts)};
}

}  // namespace

StatusBar::StatusBar(Container* window, std::vector<StatusPart> parts)
    : Unit(std::make_shared<StatusBody>(window, Described(window, std::move(parts)))) {
  body_->growth = kMovesDown | kWidens;
}

Text StatusBar::part(int index) const {
  const auto& body = BodyOf<StatusBody>(this);
  return body.Read(
      [&] { return body.now.has(index) ? body.now.parts[size_t(index)].text : Text(); });
}

void StatusBar::SetPart(int index, TextView text) { BodyOf<StatusBody>(this).SetPart(index, text); }

}  // namespace vantorel
