/*
 * Draws the look of the program's widgets on top of Qt's Fusion style. Qt calls the draw functions
 * with an element and an option; the elements known here go to a helper such as DrawButton or
 * DrawMark, and the rest go on to the base style. The option's state flags choose among the few
 * colours in colors_, Mixed makes the shades between them, and Box draws the faces and frames.
 * PaletteOf puts the same colours into a palette, so that what the base style draws fits in.
 */
#include "platform/window/look_style.h"

#include <QPainter>
#include <QPainterPath>
#include <cmath>

namespace vantorel {
namespace {

// The one action that a window is about has a button of its size.
bool IsMainButton(const QStyleOption* option) { return option->rect.height() >= 44; }

// As brightness is seen, 0 to 1.
qreal Luminance(const QColor& color) {
  // Takes the screen's brightness curve out of a channel before the channels are weighed. A value
  // of 0.5 gives just about 0.21 of the light, and without this step middle greys would count as
  // far too bright.
  const auto part = [](qreal value) {
    return value <= 0.04045 ? value / 12.92 : std::pow((value + 0.055) / 1.055, 2.4);
  };
  return 0.2126 * part(color.redF()) + 0.7152 * part(color.greenF()) + 0.0722 * part(color.blueF());
}

}  // namespace

// Moves a colour towards white or black until it stands out from the ground. One that already does
// comes back as it was. After ten steps it ends even if the contrast is not reached, with about a
// fifth of the way to white or black still left.
QColor Readable(QColor color, const QColor& ground) {
  constexpr qreal kContrast = 4.5;
  const qreal behind = Luminance(ground);
  // About where white and black stand out equally: at 0.18, white gives 1.05 / 0.23 and black 0.23
  // / 0.05, both near 4.6. So the chosen direction can reach kContrast on either side.
  const QColor away = behind < 0.18 ? Qt::white : Qt::black;
  for (int step = 0; step < 10; ++step) {
    const qreal before = Luminance(color);
    // The brighter of the two goes on top, so the test works for light on dark and for dark on
    // light.
    if ((qMax(before, behind) + 0.05) / (qMin(before, behind) + 0.05) >= kContrast) break;
    color = Mixed(color, away, 0.15);
  }
  return color;
}

// A part of 0 gives a and 1 gives b; 0.15 of the way from 0.2 to 1 is 0.32. Transparency is not
// carried over, and the result is opaque.
QColor Mixed(const QColor& a, const QColor& b, qreal part) {
  const auto mix = [&](qreal x, qreal y) { return float(x + (y - x) * part); };
  return QColor::fromRgbF(mix(a.redF(), b.redF()), mix(a.greenF(), b.greenF()),
                          mix(a.blueF(), b.blueF()));
}

QPalette PaletteOf(const LookColors& colors) {
  // This constructor works out each role from two colours, and the calls below replace those that
  // matter here. Chosen text keeps the normal text colour, so colors.chosen has to be a ground on
  // which that can be read.
  QPalette palette(colors.button, colors.window);
  const auto set = [&](std::initializer_list<QPalette::ColorRole> roles, const QColor& color) {
    for (const QPalette::ColorRole role : roles) palette.setColor(role, color);
  };
  set({QPalette::WindowText, QPalette::Text, QPalette::ButtonText, QPalette::HighlightedText,
       QPalette::ToolTipText},
      colors.text);
  set({QPalette::Base, QPalette::ToolTipBase}, colors.field);
  set({QPalette::AlternateBase}, Mixed(colors.field, colors.window, 0.5));
  set({QPalette::Highlight}, colors.chosen);
  set({QPalette::Link, QPalette::LinkVisited}, colors.accent);
  set({QPalette::Mid, QPalette::Dark}, colors.line);
  set({QPalette::PlaceholderText}, colors.faint);
  // Has to follow the calls of set, which write to the disabled group as well and would undo this.
  for (const auto role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText}) {
    palette.setColor(QPalette::Disabled, role, colors.faint);
  }
  return palette;
}

// An invalid colour means no fill or no line, which is what callers ask for with {}. The painter
// is given back as it came.
void LookStyle::Box(QPainter* painter, const QRectF& rect, const QColor& fill, const QColor& line,
                    qreal radius) {
  painter->save();
  painter->setRenderHint(QPainter::Antialiasing);
  painter->setPen(line.isValid() ? QPen(line, 1) : QPen(Qt::NoPen));
  painter->setBrush(fill.isValid() ? QBrush(fill) : QBrush(Qt::NoBrush));
  // A line of 1 is drawn half to each side of its path. Moved in by half a pixel, it fills exactly
  // the outermost pixels and stays sharp and inside the rectangle.
  const qreal inset = line.isValid() ? 0.5 : 0;
  painter->drawRoundedRect(rect.adjusted(inset, inset, -inset, -inset), radius, radius);
  painter->restore();
}

LookStyle::LookStyle() : QProxyStyle(QStringLiteral("fusion")) {}

void LookStyle::drawPrimitive(PrimitiveElement element, const QStyleOption* option,
                              QPainter* painter, const QWidget* widget) const {
  const bool enabled = option->state & State_Enabled;
  const bool focused = option->state & State_HasFocus;
  switch (element) {
    case PE_PanelButtonCommand: return DrawButton(option, painter);
    case PE_IndicatorCheckBox:
    case PE_IndicatorItemViewItemCheck: return DrawMark(option, painter, false);
    case PE_IndicatorRadioButton: return DrawMark(option, painter, true);
    case PE_PanelLineEdit: {
      // One that stands inside another unit has no frame of its own.
      const auto* const frame = qstyleoption_cast<const QStyleOptionFrame*>(option);
      if (frame && frame->lineWidth <= 0) {
        // One pixel on each side stays unpainted, so that the frame of the unit around it is not
        // covered.
        return painter->fillRect(option->rect.adjusted(1, 1, -1, -1), colors_.field);
      }
      [[fallthrough]];
    }
    case PE_Frame:
      return Box(painter, option->rect, enabled ? colors_.field : colors_.window,
                 focused ? colors_.accent : colors_.line);
    case PE_PanelMenu:
    case PE_PanelTipLabel: return Box(painter, option->rect, colors_.field, colors_.line, 0);
    case PE_FrameMenu: return;       // its panel has the line
    case PE_FrameFocusRect: return;  // the colour of its line shows what has the focus
    default: QProxyStyle::drawPrimitive(element, option, painter, widget);
  }
}

void LookStyle::DrawButton(const QStyleOption* option, QPainter* painter) const {
  // Null when the option is of another kind; the button then counts as not flat.
  const auto* const button = qstyleoption_cast<const QStyleOptionButton*>(option);
  const bool flat = button && button->features & QStyleOptionButton::Flat;
  const bool enabled = option->state & State_Enabled;
  const bool main = enabled && IsMainButton(option);
  QColor fill = main ? colors_.accent : flat ? colors_.chosen : colors_.button;
  // An invalid colour here makes Box leave the line out.
  QColor line = main || flat ? QColor() : colors_.line;
  if (!enabled) fill = Mixed(colors_.button, colors_.window, 0.6);
  // Pressed is asked before hovered, since a button pressed with the mouse usually has both flags.
  if (enabled && option->state & State_Sunken) {
    fill = Mixed(fill, colors_.text, 0.16);
  } else if (enabled && option->state & State_MouseOver) {
    // The main button is already in the accent colour, so mixing in more of it would change
    // nothing; it goes towards the field colour instead.
    fill = main ? Mixed(fill, colors_.field, 0.12) : Mixed(fill, colors_.accent, 0.08);
    if (line.isValid()) line = Mixed(colors_.line, colors_.accent, 0.6);
  }
  // Comes last, so that keyboard focus shows even on main and flat buttons, which have no line
  // otherwise.
  if (IsReachedByKeyboard(*option)) line = main ? colors_.text : colors_.accent;
  Box(painter, option->rect, fill, line, main ? 6 : 4);
}

// A caption that is wider than its button is narrowed, not cut.
void LookStyle::DrawButtonLabel(const QStyleOptionButton& option, QPainter* painter) const {
  const bool enabled = option.state & State_Enabled;
  painter->save();
  // Asks the same question as DrawButton, and both must get the same height, or light letters
  // could land on a light face.
  painter->setPen(enabled && IsMainButton(&option)
                      ? colors_.onAccent
                      : option.palette.color(enabled ? QPalette::Active : QPalette::Disabled,
                                             QPalette::ButtonText));
  const int room = option.rect.width() - 6;
  const int needed = option.fontMetrics.size(Qt::TextShowMnemonic, option.text).width();
  painter->translate(QRectF(option.rect).center());
  // With room for 94 and a caption of 188 the letters get half their width and keep their height.
  // Without room there is no scaling, as a factor of zero or less would squash or mirror the text.
  if (needed > room && room > 0) painter->scale(qreal(room) / needed, 1);
  // Lies around the origin, which is now the button's middle, and is twice as wide as the text, so
  // rounding cuts nothing off.
  const QRect rect(-needed, -option.rect.height() / 2, 2 * needed, option.rect.height());
  painter->drawText(rect, Qt::AlignCenter | Qt::TextShowMnemonic, option.text);
  painter->restore();
}

// The box of a check box or a row, or the circle of a radio box.
void LookStyle::DrawMark(const QStyleOption* option, QPainter* painter, bool round) const {
  const bool enabled = option->state & State_Enabled;
  const bool on = option->state & State_On;
  // The mark is a square of the shorter side in the middle of its place, so it is not stretched in
  // a wide cell.
  const qreal size = qMin(option->rect.width(), option->rect.height());
  QRectF rect(0, 0, size, size);
  rect.moveCenter(QRectF(option->rect).center());
  const QColor accent = enabled ? colors_.accent : colors_.faint;
  const bool reached = IsReachedByKeyboard(*option);
  const bool near = enabled && (reached || option->state & State_MouseOver);
  Box(painter, rect,
      on        ? accent
      : enabled ? colors_.field
                : colors_.window,
      on && reached ? colors_.text
      : on || near  ? accent
                    : Mixed(colors_.line, colors_.text, 0.25),
      round ? size / 2 : 3);
  if (!on) return;
  painter->save();
  painter->setRenderHint(QPainter::Antialiasing);
  if (round) {
    painter->setPen(Qt::NoPen);
    painter->setBrush(colors_.onAccent);
    painter->drawEllipse(rect.center(), size * 0.2, size * 0.2);
  } else {
    // Line width and points are parts of the size, so the tick keeps its form: at 14 the line is
    // 1.75 wide.
    painter->setPen(QPen(colors_.onAccent, size / 8, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    painter->translate(rect.topLeft());
    painter->drawPolyline(QPolygonF(
        {{size * 0.25, size * 0.52}, {size * 0.43, size * 0.7}, {size * 0.76, size * 0.32}}));
  }
  painter->restore();
}

void LookStyle::drawControl(ControlElement element, const QStyleOption* option, QPainter* painter,
                            const QWidget* widget) const {
  switch (element) {
    case CE_PushButtonBevel: return DrawButton(option, painter);  // flat ones have a face too
    case CE_PushButtonLabel:
      if (const auto* button = qstyleoption_cast<const QStyleOptionButton*>(option)) {
        // The option is const, so its rectangle is changed in a copy.
        QStyleOptionButton label = *button;
        // As high as the face, or a button just high enough for the main action gets dark letters.
        if (widget) label.rect.setRect(label.rect.left(), 0, label.rect.width(), widget->height());
        return DrawButtonLabel(label, painter);
      }
      break;
    case CE_ProgressBar:
      if (const auto* bar = qstyleoption_cast<const QStyleOptionProgressBar*>(option)) {
        return DrawProgress(*bar, painter);
      }
      break;
    case CE_HeaderSection:
    case CE_HeaderEmptyArea:
      painter->fillRect(option->rect, colors_.window);
      // Leaves the lowest row of pixels, which makes the line under the header.
      painter->fillRect(option->rect.adjusted(0, option->rect.height() - 1, 0, 0), colors_.line);
      if (element == CE_HeaderSection) {
        // The line between two titles is the last pixel column, shortened by 5 at top and bottom.
        painter->fillRect(option->rect.adjusted(option->rect.width() - 1, 5, 0, -5), colors_.line);
      }
      return;
    case CE_MenuBarEmptyArea: painter->fillRect(option->rect, colors_.window); return;
    case CE_MenuBarItem: {
      const auto* const item = qstyleoption_cast<const QStyleOptionMenuItem*>(option);
      painter->fillRect(option->rect, colors_.window);
      if (option->state & State_Selected) Box(painter, option->rect, colors_.chosen, {});
      drawItemText(painter, option->rect, Qt::AlignCenter | Qt::TextShowMnemonic, option->palette,
                   option->state & State_Enabled, item ? item->text : QString(),
                   QPalette::WindowText);
      return;
    }
    case CE_MenuItem:
      if (const auto* item = qstyleoption_cast<const QStyleOptionMenuItem*>(option)) {
        if (item->menuItemType == QStyleOptionMenuItem::Separator) {
          const QRect line(6, item->rect.center().y(), item->rect.width() - 12, 1);
          return painter->fillRect(line, colors_.line);
        }
        QStyleOptionMenuItem plain = *item;
        if (plain.state & State_Selected) {
          Box(painter, option->rect.adjusted(3, 1, -3, -1), colors_.chosen, {});
        }
        // The base style must not see the item as selected, or it would paint its own highlight
        // over the box just drawn. The copy differs in nothing else.
        plain.state &= ~State_Selected;
        return QProxyStyle::drawControl(element, &plain, painter, widget);
      }
      break;
    default: break;
  }
  QProxyStyle::drawControl(element, option, painter, widget);
}

void LookStyle::DrawProgress(const QStyleOptionProgressBar& option, QPainter* painter) const {
  const QRectF rect = option.rect;
  const qreal radius = qMin(rect.height() / 2, 4.0);
  Box(painter, rect, Mixed(colors_.window, colors_.text, 0.1), {}, radius);
  const int range = option.maximum - option.minimum;
  // Just the groove is drawn for a bar without a range, for one at its minimum and for one that
  // was reset, whose progress lies below the minimum.
  if (range <= 0 || option.progress <= option.minimum) return;
  // A progress of 30 in 0 to 120 is 0.25, so 50 of a width of 200 are filled.
  const qreal part = qreal(option.progress - option.minimum) / range;
  QPainterPath groove;
  groove.addRoundedRect(rect, radius, radius);
  painter->save();
  // A fill of a few pixels cannot follow the groove's rounded end by itself and would stick out at
  // the corners, so it is cut to the groove's shape.
  painter->setClipPath(groove);
  Box(painter, QRectF(rect.topLeft(), QSizeF(rect.width() * part, rect.height())), colors_.accent,
      {}, radius);
  painter->restore();
}

// The drawing code relies on some of these: subControlRect takes the least handle of a scroll bar
// from here, and SliderRect the size of a slider's handle.
int LookStyle::pixelMetric(PixelMetric metric, const QStyleOption* option,
                           const QWidget* widget) const {
  switch (metric) {
    case PM_DefaultFrameWidth: return 2;  // room for the rounded corners around what is inside
    case PM_IndicatorWidth:
    case PM_IndicatorHeight:
    case PM_ExclusiveIndicatorWidth:
    case PM_ExclusiveIndicatorHeight: return 14;
    case PM_CheckBoxLabelSpacing:
    case PM_RadioButtonLabelSpacing: return 4;
    case PM_ScrollBarExtent: return 12;
    case PM_ScrollBarSliderMin: return 28;
    case PM_SliderLength:
    case PM_SliderThickness:
    case PM_SliderControlThickness: return 14;
    case PM_ButtonShiftHorizontal:
    // The caption stays in place while the button is pressed; the darker or lighter fill from
    // DrawButton shows the press.
    case PM_ButtonShiftVertical: return 0;
    default: return QProxyStyle::pixelMetric(metric, option, widget);
  }
}

int LookStyle::styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                         QStyleHintReturn* more) const {
  switch (hint) {
    case SH_ComboBox_Popup: return 0;  // a list below the box
    case SH_EtchDisabledText: return 0;
    default: return QProxyStyle::styleHint(hint, option, widget, more);
  }
}

// What stands beside the text of a message box.
QIcon LookStyle::standardIcon(StandardPixmap icon, const QStyleOption* option,
                              const QWidget* widget) const {
  const QString sign = icon == SP_MessageBoxInformation ? QStringLiteral("i")
                       : icon == SP_MessageBoxQuestion  ? QStringLiteral("?")
                                                        : QString();
  // Warnings, errors and the other icons come from the base style.
  if (sign.isEmpty()) return QProxyStyle::standardIcon(icon, option, widget);
  constexpr int kSize = 128;  // for every screen
  QPixmap drawn(kSize, kSize);
  // A new pixmap has undefined content, and the corners outside the circle are not painted later.
  drawn.fill(Qt::transparent);
  QPainter painter(&drawn);
  // The radius is larger than half of the 112 pixels that are left, so Qt limits it and the box
  // becomes a circle.
  Box(&painter, drawn.rect().adjusted(8, 8, -8, -8), colors_.accent, {}, kSize);
  QFont font;
  // This makes letters of 80 pixels, which fit inside the circle of 112.
  font.setPixelSize(kSize * 5 / 8);
  font.setBold(true);
  painter.setFont(font);
  painter.setPen(colors_.onAccent);
  painter.drawText(drawn.rect(), Qt::AlignCenter, sign);
  return drawn;
}

}  // namespace vantorel
