#include <QFontMetrics>
#include <QPainter>
#include <QTextLayout>

#include "platform/qt_text.h"
#include "platform/window/unit_body.h"

namespace vantorel {
namespace {

// Places are made for fonts whose lines are hardly higher than their characters; those that
// are installed have far more air between the lines.
int LineHeight(const QFont& font) { return qRound(font.pixelSize() * 1.25); }

QStringList Wrapped(const QString& line, const QFont& font, int width) {
  QStringList lines;
  QTextLayout layout(line, font);
  layout.beginLayout();
  for (QTextLine part = layout.createLine(); part.isValid(); part = layout.createLine()) {
    part.setLineWidth(width);
    lines << line.mid(part.textStart(), part.textLength());
  }
  layout.endLayout();
  return lines.isEmpty() ? QStringList{line} : lines;
}

// A text for that many lines, of which all but the last one may end early, at a word.
QString Elided(const QString& text, const QFont& font, const Place& place) {
  const int lines = qMax(1, place.height / LineHeight(font));
  const int lostAtWords = (lines - 1) * place.width / 10;
  return QFontMetrics(font).elidedText(text, Qt::ElideRight, lines * place.width - lostAtWords - 1);
}

class LabelWidget : public QWidget {
 public:
  // A link is a label that can be clicked.
  LabelWidget(QWidget* parent, Align align, bool link)
      : QWidget(parent), align_(align), link_(link) {
    if (link) setCursor(Qt::PointingHandCursor);
  }

  // Nothing is cut off: a text that is longer than its place is wrapped when the place has
  // room for more lines, else the label grows to the side that is free.
  void SetText(const QString& text, const Place& place) {
    const int lineHeight = LineHeight(font());
    const QFontMetrics metrics(font());
    lines_ = text.split(u'\n');
    if (place.height >= 2 * lineHeight) {
      QStringList wrapped;
      for (const QString& line : lines_) wrapped << Wrapped(line, font(), place.width);
      lines_ = wrapped;
    }
    room_ = place.height;
    int width = place.width;
    for (const QString& line : lines_) width = qMax(width, metrics.horizontalAdvance(line) + 1);
    const int height = qMax(place.height, int(lines_.size()) * lineHeight);
    int left = place.left;
    if (align_ == Align::kCentre) left -= (width - place.width) / 2;
    if (align_ == Align::kRight) left -= width - place.width;
    setGeometry(left, place.top, width, height);
    update();
  }

 protected:
  void paintEvent(QPaintEvent*) override {
    QPainter painter(this);
    const bool colored = testAttribute(Qt::WA_SetPalette);
    if (link_ && isEnabled() && !colored) painter.setPen(palette().color(QPalette::Link));
    const int lineHeight = LineHeight(font());
    const int align = align_ == Align::kLeft     ? Qt::AlignLeft
                      : align_ == Align::kCentre ? Qt::AlignHCenter
                                                 : Qt::AlignRight;
    // One line stands in the middle, as beside an edit box; more begin at the top.
    int top = lines_.size() == 1 && height() < 3 * lineHeight ? (room_ - lineHeight) / 2 : 0;
    for (const QString& line : lines_) {
      painter.drawText(QRect(0, top, width(), lineHeight),
                       align | Qt::AlignVCenter | Qt::TextDontClip | Qt::TextSingleLine, line);
      top += lineHeight;
    }
  }

 private:
  const Align align_;
  const bool link_;
  QStringList lines_;
  int room_ = 0;  // its height before it grew
};

struct LabelBody : UnitOf<LabelWidget> {
  LabelBody(Container* on, const Place& place, TextView text, Align align, Overflow overflow)
      : UnitOf(on, {.text = text, .place = place}), align(align), overflow(overflow) {}

  QWidget* Make(QWidget* parent) override {
    return new Heard<LabelWidget>(this, parent, align, bool(unit->onClick));
  }
  void ShowPlace(const Place& place) override {
    const QString whole = QtText(unit->text()).remove(u'\r');
    const QString shown =
        overflow == Overflow::kElided ? Elided(whole, real()->font(), place) : whole;
    elided = shown != whole;
    real()->SetText(shown, place);
    real()->setAccessibleName(whole);  // it paints its text itself, which a screen reader misses
  }
  Text Tip() override { return elided && unit->tip().empty() ? unit->text() : unit->tip(); }

  const Align align;
  const Overflow overflow;
  bool elided = false;
};

}  // namespace

Label::Label(Container* on, Place place, TextView text, Align align)
    : Unit(std::make_shared<LabelBody>(on, place, text, align, Overflow::kGrows)) {}
Label::Label(Container* on, Place place, TextView text, Overflow overflow)
    : Unit(std::make_shared<LabelBody>(on, place, text, Align::kLeft, overflow)) {}

}  // namespace vantorel
