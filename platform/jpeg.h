// JPEG as QImages of Format_RGB32. Only included inside platform/.
#pragma once

#include <QImage>
#include <QImageIOHandler>
#include <QSize>

#include "platform/picture.h"

namespace vantorel {

// 256 MB in memory, which is also where Qt's own readers stop.
inline constexpr qint64 kMostPixels = 64 << 20;

inline bool IsJpeg(const Bytes& data) { return data.raw().starts_with("\xFF\xD8\xFF"); }
// Empty for what is no JPEG or has no header.
QSize MeasureJpeg(const Bytes& data);
// What sets the picture upright. That of a thumbnail inside it doesn't count.
QImageIOHandler::Transformations TurnOfJpeg(const Bytes& data);
// Null when the data is damaged, cut short or too large.
QImage DecodeJpeg(const Bytes& data);
// Empty when it can't be stored.
Bytes EncodeJpegImage(const QImage& image, const JpegOptions& options);

}  // namespace vantorel
