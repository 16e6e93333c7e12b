#include "platform/picture.h"

#include <zlib.h>

#include <QBuffer>
#include <QColorSpace>
#include <QImageReader>
#include <QtEndian>
#include <algorithm>
#include <climits>
#include <cmath>
#include <cstdlib>
#ifdef __GLIBC__
#include <malloc.h>
#endif

#include "platform/disk.h"
#include "platform/jpeg.h"
#include "platform/picture_data.h"
#include "platform/picture_facts.h"
#include "platform/srgb.h"

namespace vantorel {
namespace {

#ifdef __GLIBC__
// Left alone, each picture's megabytes go back to the system and are fetched anew for the next
// one, which costs more than stretching it and makes threads wait for each other. What is kept is
// for all threads: each would keep as much for itself, and a long batch hold twice the memory.
[[maybe_unused]] const bool g_keepsFreedMemory = mallopt(M_MMAP_THRESHOLD, 32 << 20) &&
                                                 mallopt(M_TRIM_THRESHOLD, 64 << 20) &&
                                                 mallopt(M_ARENA_MAX, 2);
#endif

// The format by the first bytes: Qt would also try its readers for drawings and documents,
// which are no pictures and may fetch more files.
QByteArray FormatOf(TextView data) {
  const struct {
    TextView begin;
    const char* format;
  } formats[] = {{"\xFF\xD8\xFF", "jpeg"},
                 {"\x89PNG", "png"},
                 {"GIF8", "gif"},
                 {"BM", "bmp"},
                 {TextView("II*\0", 4), "tiff"},
                 {TextView("MM\0*", 4), "tiff"},
                 {"RIFF", "webp"}};
  for (const auto& known : formats)
    if (data.starts_with(known.begin)) return known.format;
  return {};
}

// Gives the size, the turn or the picture, as `ask` says.
template <class Ask>
auto AskReader(const Bytes& data, Ask ask) -> decltype(ask(std::declval<QImageReader&>())) {
  const QByteArray format = FormatOf(data.raw());
  if (format.isEmpty()) return {};
  QByteArray content = QByteArray::fromRawData(data.data(), qsizetype(data.size()));
  QBuffer buffer(&content);
  QImageReader reader(&buffer, format);
  reader.setAutoDetectImageFormat(false);
  return ask(reader);
}

// Bitmaps that are stored from the top down have a height below zero.
QSize SizeIn(const QImageReader& reader) {
  const QSize size = reader.size();
  return {size.width(), std::abs(std::max(size.height(), -INT_MAX))};
}

// Phones store what their camera saw, and beside it how they were held.
QImageIOHandler::Transformations TurnOf(const Bytes& data) {
  if (IsJpeg(data)) return TurnOfJpeg(data);
  return AskReader(data, [](QImageReader& reader) { return reader.transformation(); });
}

QImage Upright(QImage image, QImageIOHandler::Transformations turn) {
  image = std::move(image).mirrored(turn & QImageIOHandler::TransformationMirror,
                                    turn & QImageIOHandler::TransformationFlip);
  const bool lies = turn & QImageIOHandler::TransformationRotate90;
  return lies ? image.transformed(QTransform().rotate(90)) : image;
}

// HEIC and AVIF can't be decoded, but name the sizes of all pictures in them: the largest one, its
// tiles and thumbnails.
QSize MeasureBoxes(const Bytes& data) {
  if (data.raw().substr(0, 8).find("ftyp") != 4) return {};
  const TextView head = data.raw().substr(0, data.raw().find("mdat"));
  QSize largest(0, 0);
  constexpr size_t kLength = 16;  // its name, flags, width and height
  for (size_t at = head.find("ispe"); at < head.size() && head.size() - at >= kLength;
       at = head.find("ispe", at + kLength)) {
    const QSize size(qFromBigEndian<qint32>(&head[at + 8]), qFromBigEndian<qint32>(&head[at + 12]));
    largest = largest.expandedTo(size);
  }
  return largest;
}

// What stands in a PNG in front of its pixels.
TextView ChunkOfPng(TextView png, TextView type) {
  for (size_t at = 8; at + 12 <= png.size();) {
    const size_t size = qFromBigEndian<quint32>(&png[at]);
    const TextView found = png.substr(at + 4, 4);
    if (found == "IDAT") break;
    if (found == type) return png.substr(at + 8, size);
    at += 12 + size;
  }
  return {};
}

// Qt shows the first frame of a moving PNG and knows of no other.
int FramesOfPng(TextView png) {
  const TextView animation = ChunkOfPng(png, "acTL");
  return animation.size() < 4 ? 1 : qFromBigEndian<qint32>(animation.data());
}

// Qt drops those that it can't use itself.
QByteArray ProfileOfPng(TextView png) {
  const TextView chunk = ChunkOfPng(png, "iCCP");
  const size_t begin = chunk.find('\0') + 2;  // behind its name and the way that it is packed
  if (begin >= chunk.size()) return {};
  QByteArray profile(4 << 20, Qt::Uninitialized);  // no real one is as large
  uLongf size = uLongf(profile.size());
  const int result =
      uncompress(reinterpret_cast<Bytef*>(profile.data()), &size,
                 reinterpret_cast<const Bytef*>(&chunk[begin]), uLong(chunk.size() - begin));
  return result == Z_OK ? profile.first(qsizetype(size)) : QByteArray();
}

QByteArray ProfileOf(const QImage& image, TextView data) {
  const QColorSpace colors = image.colorSpace();
  if (FormatOf(data) == "png") {
    if (const QByteArray profile = ProfileOfPng(data); !profile.isEmpty()) return profile;
    // Older programs tell of sRGB by a gamma that only comes near to its curve: 0.45455 or 0.45.
    const bool isNear = std::abs(colors.gamma() * 0.45455F - 1) < 0.05F;
    const QColorSpace srgb(QColorSpace::SRgb);
    if (isNear && colors.withTransferFunction(srgb.transferFunction()) == srgb) return {};
  }
  return colors.iccProfile();
}

}  // namespace

Picture::Picture() = default;
Picture::~Picture() = default;
Picture::Picture(const Picture&) = default;
Picture& Picture::operator=(const Picture&) = default;

bool Picture::empty() const { return !data; }
int Picture::width() const { return data ? data->image.width() : 0; }
int Picture::height() const { return data ? data->image.height() : 0; }

Picture Picture::Decode(const Bytes& data) {
  const auto read = [&data](QImageReader& reader) {
    const QSize size = SizeIn(reader);
    if (qint64(size.width()) * size.height() > kMostPixels) return QImage();
    QImage image = reader.read();
    ConvertToSrgb(image, ProfileOf(image, data.raw()));
    return image;
  };
  return PictureOfImage(
      Upright(IsJpeg(data) ? DecodeJpeg(data) : AskReader(data, read), TurnOf(data)));
}

Picture Picture::Read(TextView path) { return Decode(ReadFile(path)); }

Picture PictureOfImage(QImage image) {
  image.convertTo(image.hasAlphaChannel() ? QImage::Format_ARGB32_Premultiplied
                                          : QImage::Format_RGB32);
  Picture picture;
  if (!image.isNull()) picture.data = std::make_shared<Picture::Data>(std::move(image));
  return picture;
}

QImage ImageOfPicture(const Picture& picture) {
  return picture.data ? picture.data->image : QImage();
}

PictureSize MeasurePicture(const Bytes& data) {
  QSize size = IsJpeg(data) ? MeasureJpeg(data) : AskReader(data, SizeIn);
  if (size.isEmpty()) size = MeasureBoxes(data);
  if (TurnOf(data) & QImageIOHandler::TransformationRotate90) size.transpose();
  return size.isEmpty() ? PictureSize() : PictureSize{size.width(), size.height()};
}

bool IsMoving(const Bytes& data) {
  const QByteArray format = FormatOf(data.raw());
  if (format == "png") return FramesOfPng(data.raw()) > 1;
  if (format != "gif" && format != "webp") return false;  // the pages of a TIFF don't move
  return AskReader(data, [](QImageReader& reader) { return reader.imageCount(); }) > 1;
}

Bytes EncodeJpeg(const Picture& picture, const JpegOptions& options) {
  if (picture.empty() || options.quality < 1 || options.quality > 100) return {};
  Canvas canvas(picture.width(), picture.height());  // JPEG has no transparent parts
  canvas.Draw(picture, {0, 0, picture.width(), picture.height()});
  return EncodeJpegImage(ImageOfPicture(canvas.picture()), options);
}

}  // namespace vantorel
