// The tip of a unit. One that has more lines than fit on a screen shows a part of them.
#include <QHelpEvent>
#include <QScreen>
#include <QToolTip>
#include <QWheelEvent>

#include "platform/qt_text.h"
#include "platform/window/unit_body.h"

namespace vantorel {
namespace {

constexpr int kLinesAtOnce = 16;
constexpr int kLinesOfWheelStep = 8;
constexpr int kShownMilliseconds = 120'000;  // unless the mouse leaves

// Tips are HTML to Qt, and their lines may be outside text.
QString HtmlOf(const QStringList& lines, const QScreen& screen) {
  const QFontMetrics metrics(QToolTip::font());
  const int width = screen.availableGeometry().width() * 9 / 10;
  QStringList shown;
  for (const QString& line : lines) {
    shown << metrics.elidedText(line, Qt::ElideMiddle, width).toHtmlEscaped();
  }
  return QStringLiteral("<p style='white-space:pre'>") + shown.join(u'\n') + QStringLiteral("</p>");
}

}  // namespace

Text Unit::tip() const {
  return body_->Read([&] { return body_->state().tip; });
}
void Unit::SetTip(TextView tip) {
  body_->Write(0, [&] { return Assign(body_->state().tip, Text(tip)); });
}

Text Unit::Body::Tip() { return unit->tip(); }

bool Unit::Body::ShowTip(QEvent* event) {
  const bool wheel = event->type() == QEvent::Wheel;
  if (!wheel && event->type() != QEvent::ToolTip) return false;
  const QStringList lines = QtText(Tip()).remove(u'\r').split(u'\n', Qt::SkipEmptyParts);
  const int hidden = qMax(0, int(lines.size()) - kLinesAtOnce);
  if (lines.isEmpty() || (wheel && hidden == 0)) return false;

  QPoint mouse;
  if (wheel) {
    const auto* const turned = static_cast<QWheelEvent*>(event);
    firstTipLine_ -=
        turned->angleDelta().y() * kLinesOfWheelStep / QWheelEvent::DefaultDeltasPerStep;
    mouse = turned->globalPosition().toPoint();
  } else {
    mouse = static_cast<QHelpEvent*>(event)->globalPos();
  }
  firstTipLine_ = qBound(0, firstTipLine_, hidden);
  QStringList shown = lines.mid(firstTipLine_, kLinesAtOnce);
  if (hidden > 0) {
    shown << QtText("（第%1至%2行，共%3行，滚动鼠标滚轮查看其余）")
                 .arg(firstTipLine_ + 1)
                 .arg(firstTipLine_ + kLinesAtOnce)
                 .arg(lines.size());
  }
  QToolTip::showText(mouse, HtmlOf(shown, *widget->screen()), widget, {}, kShownMilliseconds);
  event->accept();
  return true;
}

}  // namespace vantorel
