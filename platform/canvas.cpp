#include <QGlyphRun>
#include <QPainter>
#include <QRawFont>
#include <QTextBoundaryFinder>
#include <QTextLayout>
#include <algorithm>
#include <cmath>

#include "platform/jpeg.h"
#include "platform/picture_data.h"
#include "platform/picture_facts.h"
#include "platform/qt_font.h"
#include "platform/qt_text.h"
#include "platform/stretch.h"

namespace vantorel {
namespace {

constexpr QRgb kOpaqueWhite = 0xFFFFFFFF;

// Two channels at a time; `above` is multiplied with its alpha already.
QRgb Over(QRgb above, QRgb below) {
  const uint rest = 255 - qAlpha(above);
  const auto faded = [rest](uint channels) {
    const uint product = channels * rest + 0x800080;
    return (product + (product >> 8 & 0xFF00FF)) >> 8 & 0xFF00FF;
  };
  return above + (faded(below & 0xFF00FF) | faded(below >> 8 & 0xFF00FF) << 8);
}

QImage WithoutWhite(const QImage& image) {
  QImage result = image.convertToFormat(QImage::Format_ARGB32_Premultiplied);
  for (int y = 0; y < result.height(); ++y) {
    auto* const line = reinterpret_cast<QRgb*>(result.scanLine(y));
    std::replace(line, line + result.width(), kOpaqueWhite, QRgb(0));
  }
  return result;
}

// Fonts pad their lines each in its own way. Places are reckoned with the box of the characters
// alone, so that a text at the lower edge stays on the picture with every font.
int BaselineOf(const QFont& font) { return qRound(font.pixelSize() * 0.88); }
int LineStepOf(const QFont& font) { return font.pixelSize() + 2; }

QStringList LinesOf(TextView text) {
  return QtText(text).remove(u'\r').replace(QChar::LineSeparator, u' ').split(u'\n');
}

// A line as it is both measured and drawn. Left alone, Qt takes signs from the text's own font
// where it has them: "❤️" would lose its red, and "1️⃣" its digit.
class DrawnLine {
 public:
  DrawnLine(const QString& text, const QFont& font) {
    constexpr QChar kInColor(0xFE0F);  // stands behind a sign that is meant as an emoji
    QTextCharFormat emoji;
    emoji.setFontFamilies(QStringList{QStringLiteral("Noto Color Emoji")} + font.families());
    QString shown;
    QList<QTextLayout::FormatRange> emojis;
    QTextBoundaryFinder signs(QTextBoundaryFinder::Grapheme, text);
    for (qsizetype begin = 0, end; (end = signs.toNextBoundary()) > 0; begin = end) {
      QString sign = text.sliced(begin, end - begin);
      if (sign.contains(kInColor)) {
        sign.remove(kInColor);  // it would keep the parts of an emoji from joining
        emojis.append({int(shown.size()), int(sign.size()), emoji});
      }
      shown += sign;
    }
    layout_.setText(shown);
    layout_.setFont(font);
    layout_.setFormats(emojis);
    layout_.beginLayout();
    line_ = layout_.createLine();
    layout_.endLayout();
  }

  int width() const { return line_.isValid() ? int(std::ceil(line_.naturalTextWidth())) : 0; }
  // From the beginning of the line and its baseline.
  QRect ink() const {
    if (!line_.isValid()) return {};
    QRectF ink;
    for (const QGlyphRun& run : layout_.glyphRuns()) {
      const QList<quint32> glyphs = run.glyphIndexes();
      const QList<QPointF> places = run.positions();
      for (qsizetype i = 0; i < glyphs.size(); ++i)
        ink |= run.rawFont().boundingRect(glyphs[i]).translated(places[i]);
    }
    return ink.translated(0, -line_.ascent()).toAlignedRect();
  }
  void Draw(QPainter& painter, int left, int baseline) const {
    if (line_.isValid()) layout_.draw(&painter, {qreal(left), baseline - line_.ascent()});
  }

 private:
  QTextLayout layout_;
  QTextLine line_;
};

}  // namespace

PictureSize MeasureText(TextView text, const Font& font) {
  const QFont qtFont = QtFont(font);
  PictureSize size{0, int(std::ceil(font.size * 1.3)) - LineStepOf(qtFont)};
  for (const QString& line : LinesOf(text)) {
    size.width = std::max(size.width, DrawnLine(line, qtFont).width());
    size.height += LineStepOf(qtFont);
  }
  return size;
}

Place InkOfText(TextView text, const Font& font) {
  const QFont qtFont = QtFont(font);
  QRect ink;
  int baseline = BaselineOf(qtFont);
  for (const QString& line : LinesOf(text)) {
    ink |= DrawnLine(line, qtFont).ink().translated(0, baseline);
    baseline += LineStepOf(qtFont);
  }
  return {ink.left(), ink.top(), ink.width(), ink.height()};
}

struct Canvas::Raster {
  QSize size;  // empty when that much can't be had
  QRgb background;
  QImage image;  // null while there is nothing but the background

  QImage& Pixels() {
    if (image.isNull() && !size.isEmpty()) {
      image = QImage(size, QImage::Format_RGB32);
      image.fill(background);
    }
    return image;
  }
};

Canvas::Canvas(int width, int height, Color background) : raster_(new Raster) {
  if (width > 0 && height > 0 && qint64(width) * height <= kMostPixels)
    raster_->size = {width, height};
  raster_->background = QtColor(background).rgb();
}
Canvas::~Canvas() = default;
Canvas::Canvas(Canvas&&) noexcept = default;
Canvas& Canvas::operator=(Canvas&&) noexcept = default;

int Canvas::width() const { return raster_->size.width(); }
int Canvas::height() const { return raster_->size.height(); }

void Canvas::Clear() { raster_->image = QImage(); }

void Canvas::Draw(const Picture& picture, const Place& place, Mix mix) {
  // Places come from what users type: they may lie anywhere.
  const int left = std::max(place.left, 0), top = std::max(place.top, 0);
  const int right = int(std::min<qint64>(width(), qint64(place.left) + place.width));
  const int bottom = int(std::min<qint64>(height(), qint64(place.top) + place.height));
  if (picture.empty() || left >= right || top >= bottom) return;
  QImage image = picture.data->image;
  if (mix == Mix::kWhiteIsTransparent) image = WithoutWhite(image);
  const QRect shown(left - place.left, top - place.top, right - left, bottom - top);
  const QImage part = Stretched(image, {place.width, place.height}, shown);
  if (part.isNull()) return;

  if (mix == Mix::kOpaque && !part.hasAlphaChannel() && part.size() == raster_->size) {
    raster_->image = part;
    return;
  }
  QImage& pixels = raster_->Pixels();
  for (int y = 0; y < part.height(); ++y) {
    const auto* from = reinterpret_cast<const QRgb*>(part.constScanLine(y));
    auto* const to = reinterpret_cast<QRgb*>(pixels.scanLine(top + y)) + left;
    std::transform(from, from + part.width(), to, to, [mix](QRgb above, QRgb below) {
      return mix == Mix::kAnd ? Over(above, kOpaqueWhite) & below : Over(above, below);
    });
  }
}

void Canvas::Write(TextView text, int left, int top, const Font& font, Color color) {
  QImage& pixels = raster_->Pixels();
  QFont qtFont = QtFont(font);
  // Painters end at 32,767, so this one gets a view of the picture. It begins a line higher than
  // the text, for accents.
  const int first = std::max(top - LineStepOf(qtFont), 0);
  const int count = std::min(height() - first, 32767);
  if (pixels.isNull() || count <= 0) return;
  QImage view(pixels.scanLine(first), width(), count, pixels.bytesPerLine(), pixels.format());
  QPainter painter(&view);
  qtFont.setStyleStrategy(QFont::NoSubpixelAntialias);
  painter.setPen(QtColor(color));
  int baseline = top - first + BaselineOf(qtFont);
  for (const QString& line : LinesOf(text)) {
    DrawnLine(line, qtFont).Draw(painter, left, baseline);
    baseline += LineStepOf(qtFont);
  }
}

Picture Canvas::picture() const { return PictureOfImage(raster_->Pixels()); }

}  // namespace vantorel
