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

// EXIF data, first about the photograph and then about its thumbnail. 0: not a word on how it was
// held.
std::string Exif(bool isLittle, char photograph, char thumbnail) {
  // Writes a number in the chosen byte order. 0x112 in two bytes becomes 12 01 if little and 01 12
  // if not.
  const auto number = [isLittle](unsigned value, int bytes) {
    std::string text;
    for (int i = 0; i < bytes; ++i) text += char(value >> 8 * (isLittle ? i : bytes - 1 - i));
    return text;
  };
  // The head takes 8 bytes, and its last number says that the first list begins at byte 8, right
  // behind it.
  std::string data = (isLittle ? "II" : "MM") + number(42, 2) + number(8, 4);
  for (const char held : {photograph, thumbnail}) {
    constexpr int kWidth = 0x100, kOrientation = 0x112, kShort = 3;
    // One list is a count of 1 and a single entry of 12 bytes: tag, type, number of values, the
    // value and two bytes of padding. Without an orientation the entry gives a width of 7, so the
    // list is never empty.
    data += number(1, 2) + number(held ? kOrientation : kWidth, 2) + number(kShort, 2) +
            number(1, 4) + number(held ? held : 7, 2) + number(0, 2);
    // After the first entry data has 22 bytes, so the next list begins at 26, behind these 4.
    // After the second it has 40, and 0 ends the chain.
    data += number(data.size() < 30 ? data.size() + 4 : 0, 4);  // where the next list begins
  }
  // The length is given because the text holds zero bytes, at which it would otherwise end.
  return std::string("Exif\0\0", 6) + data;
}

TEST(Picture, IsTurnedByItsOwnExifDataAlone) {
  const std::string plain = Saved("jpeg", qRgb(200, 40, 30));
  const std::string xmp("http://ns.adobe.com/xap/1.0/\0<x:xmpmeta/>", 42);
  std::string nowhere = Exif(true, 6, 0);
  // Byte 12 is the third of the offset's four, as 6 bytes of name and 4 of head come before it.
  // The offset 8 becomes 0x780008.
  nowhere[12] = 'x';  // the list would begin far away
  const struct {
    const char* name;
    std::vector<std::string> blocks;
    bool isTurned;
  } cases[] = {{"thumbnail", {Exif(true, 0, 6)}, false},
               {"thumbnail, other byte order", {Exif(false, 0, 8)}, false},
               {"upright with another thumbnail", {Exif(true, 1, 6)}, false},
               {"photograph", {Exif(true, 6, 1)}, true},
               {"photograph, other byte order", {Exif(false, 8, 0)}, true},
               {"behind another block", {xmp, Exif(true, 6, 0)}, true},
               {"another block alone", {xmp}, false},
               {"no such turn", {Exif(true, 9, 6)}, false},
               {"cut short", {Exif(true, 6, 0).substr(0, 20)}, false},
               {"damaged", {nowhere}, false}};
  for (const auto& [name, blocks, isTurned] : cases) {
    std::string head;
    for (const std::string& block : blocks) {
      // A JPEG block's length counts its own two bytes but not the marker. The high byte is fixed
      // at 0, so a block may have at most 253 bytes. The EXIF data here has 50, which gives 52.
      head += std::string("\xFF\xE1\0", 3) + char(block.size() + 2) + block;
    }
    // Position 2 is right behind the marker that starts every JPEG.
    const Bytes photograph(std::string(plain).insert(2, head));
    EXPECT_EQ(MeasurePicture(photograph).width, isTurned ? 32 : 48) << name;
    EXPECT_EQ(Picture::Decode(photograph).width(), isTurned ? 32 : 48) << name;
  }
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
  // The length leaves out the 4 letters of the type, but the checksum covers them.
  return bytes(content.size() - 4) + content + bytes(crc32(0, begin, content.size()));
}

// A PNG stores its gamma times 100000. 55556 is 1 / 1.8: a grey of 30 is then about 0.021 of full
// light, which sRGB writes as 40. Values near 45455 leave the 30 alone if the primaries are those
// of sRGB or not given. With the other primaries, whose green differs, the same gamma is taken at
// its word and gives 24 or 23.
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
    // 33 bytes are the signature of 8 and the first chunk of 25, so the new chunks stand before
    // the pixels.
    const Picture picture = Picture::Decode(Bytes(std::string(plain).insert(33, head)));
    EXPECT_NEAR(qGray(ImageOfPicture(picture).pixel(9, 9)), shown, 1)
        << gamma << !primaries.empty();
  }
}

}  // namespace
}  // namespace vantorel
