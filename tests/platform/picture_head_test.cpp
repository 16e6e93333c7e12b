// What the head of a picture's file says on how its pixels are meant.
#include <gtest/gtest.h>
#include <zlib.h>

#include <QBuffer>
#include <QtEndian>

#include "platform/picture.h"
#include "platform/picture_data.h"

namespace vantorel {
namespace {

std::string Saved(const char* format, QRgb color) {
  QImage image(48, 32, QImage::Format_RGB32);
  image.fill(color);
  QBuffer buffer;
  EXPECT_TRUE(image.save(&buffer, format));
  return buffer.data().toStdString();
}

// A part of a PNG's head.
std::string Chunk(const std::string& type, std::initializer_list<quint32> numbers) {
  const auto bytes = [](quint32 number) {
    number = qToBigEndian(number);
    return std::string(reinterpret_cast<const char*>(&number), sizeof(number));
  };
  std::string content = type;
  for (const quint32 number : numbers) content += bytes(number);
  const auto* const begin = reinterpret_cast<const Bytef*>(content.data());
  return bytes(content.size() - 4) + content + bytes(crc32(0, begin, content.size()));
}

TEST(Picture, AGammaNearThatOfSrgbMeansSrgb) {
  const std::string plain = Saved("png", qRgb(30, 30, 30));
  const std::string srgb = Chunk("cHRM", {31270, 32900, 64000, 33000, 30000, 60000, 15000, 6000});
  const std::string adobe = Chunk("cHRM", {31270, 32900, 64000, 33000, 21000, 71000, 15000, 6000});
  const struct {
    quint32 gamma;
    std::string primaries;
    int shown;
  } cases[] = {{45455, {}, 30}, {45000, {}, 30},  {45000, srgb, 30},  {47000, srgb, 30},
               {55556, {}, 40}, {100000, {}, 95}, {45470, adobe, 24}, {45000, adobe, 23}};
  for (const auto& [gamma, primaries, shown] : cases) {
    const std::string head = Chunk("gAMA", {gamma}) + primaries;
    const Picture picture = Picture::Decode(Bytes(std::string(plain).insert(33, head)));
    EXPECT_NEAR(qGray(ImageOfPicture(picture).pixel(9, 9)), shown, 1)
        << gamma << !primaries.empty();
  }
}

}  // namespace
}  // namespace vantorel
