// How units are drawn: flat, softly rounded boxes in the colours of a look. What isn't drawn
// here (menus, rows, texts) is Qt's own and follows the same colours through the palette.
#pragma once

#include <QPalette>
#include <QProxyStyle>
#include <QStyleOption>

namespace vantorel {

struct LookColors {
  QColor window;  // behind everything
  QColor field;   // edit boxes, lists
  QColor button;
  QColor text;
  QColor faint;   // disabled texts, marks
  QColor line;    // borders
  QColor chosen;  // behind selected rows and texts
  QColor accent;  // what is ticked, filled, or the main button
  QColor onAccent;
};

QColor Mixed(const QColor& a, const QColor& b, qreal part);  // 0: a, 1: b
// The colour, or one like it that stands out enough from the ground.
QColor Readable(QColor color, const QColor& ground);
QPalette PaletteOf(const LookColors& colors);
// What has the focus is marked once the user goes around by keyboard.
inline bool IsReachedByKeyboard(const QStyleOption& option) {
  return option.state & QStyle::State_HasFocus && option.state & QStyle::State_KeyboardFocusChange;
}

class LookStyle : public QProxyStyle {
 public:
  LookStyle();

  void SetColors(const LookColors& colors) { colors_ = colors; }

  void drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter,
                     const QWidget* widget) const override;
  void drawControl(ControlElement element, const QStyleOption* option, QPainter* painter,
                   const QWidget* widget) const override;
  void drawComplexControl(ComplexControl control, const QStyleOptionComplex* option,
                          QPainter* painter, const QWidget* widget) const override;
  QRect subControlRect(ComplexControl control, const QStyleOptionComplex* option, SubControl part,
                       const QWidget* widget) const override;
  int pixelMetric(PixelMetric metric, const QStyleOption* option,
                  const QWidget* widget) const override;
  int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                QStyleHintReturn* more) const override;
  QIcon standardIcon(StandardPixmap icon, const QStyleOption* option,
                     const QWidget* widget) const override;

 private:
  // A box whose line is drawn inside its edge; an invalid colour leaves fill or line out.
  static void Box(QPainter* painter, const QRectF& rect, const QColor& fill, const QColor& line,
                  qreal radius = 4);
  void DrawButton(const QStyleOption* option, QPainter* painter) const;
  void DrawButtonLabel(const QStyleOptionButton& option, QPainter* painter) const;
  void DrawMark(const QStyleOption* option, QPainter* painter, bool round) const;
  void DrawGroup(const QStyleOptionGroupBox& option, QPainter* painter) const;
  void DrawDropList(const QStyleOptionComplex& option, QPainter* painter) const;
  QRect SliderRect(const QStyleOptionSlider& option, SubControl part) const;
  void DrawSlider(const QStyleOptionSlider& option, QPainter* painter) const;
  void DrawScrollBar(const QStyleOptionSlider& option, QPainter* painter,
                     const QWidget* widget) const;
  void DrawProgress(const QStyleOptionProgressBar& option, QPainter* painter) const;

  LookColors colors_;
};

}  // namespace vantorel
