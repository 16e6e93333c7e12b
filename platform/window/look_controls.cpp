// Units that consist of several parts: group boxes, drop-down lists, sliders and scroll bars.
#include <QPainter>
#include <QSlider>

#include "platform/window/look_style.h"

namespace vantorel {
namespace {

// The width kept free at the right of a drop-down list. The text field ends before it and the
// arrow stands in its middle, so the text does not run under the arrow.
constexpr int kArrowRoom = 18;

// Where a group's title stands on its frame.
constexpr int kTitleLeft = 8, kTitleMiddle = 7;

// Marks that would stand too close say nothing.
bool HasMarks(const QStyleOptionSlider& slider) {
  // There must be at least 5 pixels from mark to mark. On a width of 200 with a range of 100, an
  // interval of 5 gives 10 pixels and passes, while one of 2 gives 4 and does not. An interval of
  // zero is refused here, as the loop in DrawSlider would not move on with it.
  return slider.tickPosition != QSlider::NoTicks && slider.tickInterval > 0 &&
         slider.orientation == Qt::Horizontal &&
         slider.rect.width() * slider.tickInterval >= 5.0 * (slider.maximum - slider.minimum);
}

}  // namespace

void LookStyle::drawComplexControl(ComplexControl control, const QStyleOptionComplex* option,
                                   QPainter* painter, const QWidget* widget) const {
  // The cast gives null for an option of another kind, and such a call ends at the base style
  // below.
  const auto* const slider = qstyleoption_cast<const QStyleOptionSlider*>(option);
  const auto* const group = qstyleoption_cast<const QStyleOptionGroupBox*>(option);
  if (control == CC_GroupBox && group) return DrawGroup(*group, painter);
  if (control == CC_ComboBox) return DrawDropList(*option, painter);
  if (control == CC_Slider && slider) return DrawSlider(*slider, painter);
  if (control == CC_ScrollBar && slider) return DrawScrollBar(*slider, painter, widget);
  QProxyStyle::drawComplexControl(control, option, painter, widget);
}

// Qt uses these places to find what the mouse is on as well as for layout. DrawScrollBar and
// DrawSlider take theirs from the same sums, so that the handle is grabbed where it is seen.
QRect LookStyle::subControlRect(ComplexControl control, const QStyleOptionComplex* option,
                                SubControl part, const QWidget* widget) const {
  const QRect all = option->rect;
  if (control == CC_ComboBox && part == SC_ComboBoxEditField) {
    return all.adjusted(5, 1, -kArrowRoom, -1);
  }
  const auto* const bar = qstyleoption_cast<const QStyleOptionSlider*>(option);
  if (control == CC_Slider && bar) return SliderRect(*bar, part);
  if (control != CC_ScrollBar || !bar) {
    return QProxyStyle::subControlRect(control, option, part, widget);
  }
  // No arrows: the handle has the whole length.
  const bool across = bar->orientation == Qt::Horizontal;
  const int length = across ? all.width() : all.height();
  const int range = bar->maximum - bar->minimum;
  // On a bar shorter than the least handle, the handle is as long as the bar and not longer.
  const int least = qMin(length, pixelMetric(PM_ScrollBarSliderMin, option, widget));
  // The handle takes the share of the bar that a page has of the whole: on a length of 200, a page
  // of 100 and a range of 300 give 50. A range of 9900 would give 2, so the least size holds. The
  // product is made in 64 bits, as a long document could overflow an int.
  const int size =
      range <= 0
          ? length
          : qMax(least, int(qint64(length) * bar->pageStep / (qint64(range) + bar->pageStep)));
  // The handle's begin runs from 0 to length less size: in the first example, position 150 of 300
  // gives 75. The pieces are then 0 to 75, 75 to 125 and 125 to 200, without gap or overlap.
  const int at = sliderPositionFromValue(bar->minimum, bar->maximum, bar->sliderPosition,
                                         length - size, bar->upsideDown);
  const auto piece = [&](int begin, int end) {
    return across ? QRect(all.left() + begin, all.top(), end - begin, all.height())
                  : QRect(all.left(), all.top() + begin, all.width(), end - begin);
  };
  switch (part) {
    case SC_ScrollBarGroove: return all;
    case SC_ScrollBarSlider: return piece(at, at + size);
    case SC_ScrollBarSubPage: return piece(0, at);
    case SC_ScrollBarAddPage: return piece(at + size, length);
    // The arrow buttons get an empty place, so they cannot be hit.
    default: return {};
  }
}

QRect LookStyle::SliderRect(const QStyleOptionSlider& option, SubControl part) const {
  if (part != SC_SliderHandle) return option.rect;
  const bool across = option.orientation == Qt::Horizontal;
  const int size = pixelMetric(PM_SliderLength, &option, nullptr);
  // What the handle can travel, so that at the maximum its far edge meets the end of the slider.
  const int length = (across ? option.rect.width() : option.rect.height()) - size;
  const int at = sliderPositionFromValue(option.minimum, option.maximum, option.sliderPosition,
                                         length, option.upsideDown);
  const int beside = (across ? option.rect.height() : option.rect.width()) - size;
  // With marks the handle moves up to make room below it: at a height of 24 and a handle of 14, 10
  // are left over, and it begins at 2 instead of 5.
  const int middle = HasMarks(option) ? qMin(2, beside / 2) : beside / 2;
  return QRect(across ? at : middle, across ? middle : at, size, size);
}

void LookStyle::DrawGroup(const QStyleOptionGroupBox& option, QPainter* painter) const {
  // The frame begins lower by half the title's height, so that its upper line runs through the
  // middle of the title.
  Box(painter, QRectF(option.rect).adjusted(0, kTitleMiddle, 0, 0), {}, colors_.line, 6);
  // Blanks in front make room for a check box, and are as wide as the places expect.
  const QString text = option.text.trimmed();
  if (text.isEmpty()) return;
  // Counts the blanks in front, each a third of the font's height wide: three at a height of 15
  // move the title by 15.
  const int blanks = int(option.text.indexOf(text)) * option.fontMetrics.height() / 3;
  const int width = option.fontMetrics.size(Qt::TextShowMnemonic, text).width();
  const QRect title(kTitleLeft + blanks, 0, width + 8, 2 * kTitleMiddle + 1);
  // Covers the frame's line behind the title, so it has to come after Box and before the text.
  painter->fillRect(title, colors_.window);
  drawItemText(painter, title, Qt::AlignCenter | Qt::TextShowMnemonic, option.palette,
               option.state & State_Enabled, text, QPalette::WindowText);
}

void LookStyle::DrawDropList(const QStyleOptionComplex& option, QPainter* painter) const {
  const bool enabled = option.state & State_Enabled;
  const bool near = enabled && option.state & (State_HasFocus | State_MouseOver | State_On);
  Box(painter, option.rect, enabled ? colors_.field : colors_.window,
      near ? colors_.accent : colors_.line);
  painter->save();
  painter->setRenderHint(QPainter::Antialiasing);
  painter->setPen(QPen(enabled ? colors_.text : colors_.faint, 1.4, Qt::SolidLine, Qt::RoundCap,
                       Qt::RoundJoin));
  // The origin moves to the middle of the arrow's room, about which the points below are given.
  // The save and restore around it keep this from later drawing.
  painter->translate(option.rect.right() - kArrowRoom / 2.0, QRectF(option.rect).center().y());
  painter->drawPolyline(QPolygonF({{-3.5, -1.75}, {0, 1.75}, {3.5, -1.75}}));
  painter->restore();
}

void LookStyle::DrawSlider(const QStyleOptionSlider& option, QPainter* painter) const {
  const bool enabled = option.state & State_Enabled;
  const bool across = option.orientation == Qt::Horizontal;
  const QRectF handle = SliderRect(option, SC_SliderHandle);
  const QRectF all = option.rect;
  QRectF groove = across ? QRectF(all.left(), handle.center().y() - 2, all.width(), 4)
                         : QRectF(handle.center().x() - 2, all.top(), 4, all.height());
  const QColor accent = enabled ? colors_.accent : colors_.faint;
  Box(painter, groove, Mixed(colors_.window, colors_.text, 0.14), {}, 2);
  // The same groove is cut down to the part in the accent colour: from the left end to the handle,
  // or on an upright slider from the handle to the bottom.
  if (across) {
    groove.setRight(handle.center().x());
  } else {
    groove.setTop(handle.center().y());
  }
  Box(painter, groove, accent, {}, 2);
  const qreal size = handle.width();
  Box(painter, handle, enabled ? colors_.field : colors_.window, accent, size / 2);
  if (enabled && (option.activeSubControls & SC_SliderHandle || IsReachedByKeyboard(option))) {
    // A dot in the handle, 6 wide for a handle of 14. Qt limits the radius to half the width, so
    // it is round.
    Box(painter, handle.adjusted(4, 4, -4, -4), accent, {}, size / 2);
  }
  if (!HasMarks(option)) return;
  const int range = option.maximum - option.minimum;
  for (int value = option.minimum; value <= option.maximum; value += option.tickInterval) {
    // Marks stand where the middle of the handle comes to rest: with a width of 214, a handle of
    // 14 and a range of 100, value 50 is at 7 + 100 = 107.
    const qreal x = size / 2 + (all.width() - size) * (value - option.minimum) / range;
    painter->fillRect(QRectF(x - 0.5, handle.bottom() + 2, 1, 3), colors_.faint);
  }
}

void LookStyle::DrawScrollBar(const QStyleOptionSlider& option, QPainter* painter,
                              const QWidget* widget) const {
  // Beside a list or a text it looks like a part of that.
  const bool inside = widget && widget->parentWidget() &&
                      widget->parentWidget()->inherits("QAbstractScrollAreaScrollBarContainer");
  painter->fillRect(option.rect, inside ? colors_.field : colors_.window);
  // With nothing to scroll or when disabled, the bar stays an empty strip.
  if (!(option.state & State_Enabled) || option.maximum <= option.minimum) return;
  const bool near = option.activeSubControls & SC_ScrollBarSlider;
  // Three pixels are left free on each side, so a bar 12 wide shows a handle of 6.
  const QRectF handle = QRectF(subControlRect(CC_ScrollBar, &option, SC_ScrollBarSlider, nullptr))
                            .adjusted(3, 3, -3, -3);
  Box(painter, handle, Mixed(colors_.line, colors_.text, near ? 0.45 : 0.2), {},
      qMin(handle.width(), handle.height()) / 2);
}

}  // namespace vantorel
