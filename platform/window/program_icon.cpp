#include "platform/window/program_icon.h"

#include <QBuffer>
#include <QLinearGradient>
#include <QPainter>
#include <QPainterPath>

#include "platform/disk.h"
#include "platform/picture_data.h"
#include "platform/window.h"

namespace vantorel {

QImage DrawProgramIcon(int size) {
  QImage image(size, size, QImage::Format_ARGB32_Premultiplied);
  image.fill(Qt::transparent);
  QPainter painter(&image);
  painter.setRenderHint(QPainter::Antialiasing);
  painter.scale(size / 32.0, size / 32.0);

  // The handle reaches behind the bag. Small icons have no room for fine lines.
  const qreal line = size < 24 ? 3 : 2.4;
  painter.setPen(QPen(QColor(0x1D, 0x4F, 0xAF), line, Qt::SolidLine, Qt::RoundCap));
  painter.drawArc(QRectF(10.5, 2.5, 11, 15), 0, 180 * 16);

  QPainterPath bag;
  bag.moveTo(5, 9);
  bag.lineTo(27, 9);
  bag.lineTo(29, 27.5);
  bag.quadTo(29.2, 30.5, 26, 30.5);
  bag.lineTo(6, 30.5);
  bag.quadTo(2.8, 30.5, 3, 27.5);
  bag.closeSubpath();
  QLinearGradient blue(0, 9, 0, 31);
  blue.setColorAt(0, QColor(0x4C, 0x8D, 0xF6));
  blue.setColorAt(1, QColor(0x22, 0x5E, 0xD0));
  painter.setPen(QPen(QBrush(blue), 1.6, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
  painter.setBrush(blue);
  painter.drawPath(bag);

  painter.setPen(QPen(Qt::white, line + 0.4, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
  painter.setBrush(Qt::NoBrush);
  painter.drawLine(QPointF(16, 13), QPointF(16, 25));
  painter.drawPolyline(QPolygonF({{10.8, 20}, {16, 25.4}, {21.2, 20}}));
  return image;
}

QIcon ProgramQIcon() {
  QIcon icon;
  for (const int size : {16, 20, 24, 32, 48, 64, 128, 256}) {
    icon.addPixmap(QPixmap::fromImage(DrawProgramIcon(size)));
  }
  return icon;
}

bool WriteProgramIcon(TextView path) {
  QByteArray data;
  QBuffer file(&data);
  DrawProgramIcon(256).save(&file, "PNG");
  return WriteFile(path, Bytes(data.data(), size_t(data.size())));
}

Picture ProgramIcon(int size) { return PictureOfImage(DrawProgramIcon(size)); }

}  // namespace vantorel
