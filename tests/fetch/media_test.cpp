#include "fetch/media.h"

#include <gtest/gtest.h>

#include <QBuffer>
#include <QImage>
#include <random>

#include "tests/fetch/samples.h"

namespace vantorel {
namespace {

using namespace std::string_literals;
using namespace samples;

std::string Encoded(const char* format) {
  QImage image(24, 24, QImage::Format_RGB32);
  image.fill(Qt::red);
  QBuffer buffer;
  EXPECT_TRUE(image.save(&buffer, format)) << format;
  return buffer.data().toStdString();
}

std::string JpegWithThumbnail() {
  const std::string exif = "Exif\0\0"s + Jpeg(8, 8);
  const size_t size = exif.size() + 2;
  return "\xFF\xD8\xFF\xE1"s + char(size >> 8) + char(size) + exif + Jpeg().substr(2);
}

std::vector<std::pair<const char*, std::string>> Pictures() {
  return {{"JPEG", Jpeg()},
          {"JPEG with a thumbnail", JpegWithThumbnail()},
          {"PNG", Encoded("PNG")},
          {"BMP", Encoded("BMP")},
          {"ICO", Encoded("ICO")},
          {"TIFF", Encoded("TIFF")},
          {"WebP", Encoded("WEBP")},
          {"GIF", "GIF89a\1\0\1\0\x80\0\0;;;;;;!\xF9\4\1\0\0\0\0,\0\0\0\0\1\0\1\0\0\2\2;;\0;"s},
          {"AVIF", Box("ftyp", "avif0000") + Box("meta", "items") + Box("mdat", "pixels")}};
}

bool IsVideo(const std::string& file) {
  return IsWholeVideo(file.size(), [&](int64_t at, size_t size) { return file.substr(at, size); });
}

TEST(Media, APictureIsWholeFromItsLastByteOn) {
  for (const auto& [format, file] : Pictures()) {
    EXPECT_TRUE(IsWholePicture(Bytes(file))) << format;
    EXPECT_TRUE(IsWholePicture(Bytes(file + "<!-- served in 3 ms -->\0\0"s))) << format;
    EXPECT_FALSE(IsVideo(file)) << format;
    for (size_t size = 0; size < file.size(); ++size) {
      ASSERT_FALSE(IsWholePicture(Bytes(file.substr(0, size)))) << format << " cut at " << size;
    }
  }
}

TEST(Media, DamagedLengthsNeitherHangNorLeadOutsideTheFile) {
  std::mt19937 random(1);
  for (const auto& [format, whole] : Pictures()) {
    for (int round = 0; round < 2000; ++round) {
      std::string file = whole;
      for (int i = 0; i < 3; ++i) file[random() % file.size()] = "\0\1\x08\xFF"[random() % 4];
      IsWholePicture(Bytes(file));
      IsVideo(file);
    }
  }
}

TEST(Media, OnlyADocumentThatIsOneSvgIsAPicture) {
  const std::string logo = "<svg xmlns='http://www.w3.org/2000/svg'><svg x='1'></svg></svg>";
  const std::pair<std::string, bool> cases[] = {
      {logo, true},
      {"<?xml version='1.0'?>\n<!-- drawn -->\n<!DOCTYPE svg [<!ENTITY a 'b'>]>" + logo + "\n",
       true},
      {logo.substr(0, logo.size() - 6), false},
      {"<html><body>" + logo + "Not found</body></html>", false},
      {logo + "<h1>Not found</h1>" + logo, false},
      {"<svg><path/></svg>", false},
      {"<html>\0Not found"s, false},
      {"BMW dealers are closed today, please come again tomorrow morning.", false}};
  for (const auto& [file, isPicture] : cases)
    EXPECT_EQ(IsWholePicture(Bytes(file)), isPicture) << file;
}

TEST(Media, ACutVideoIsNone) {
  const std::string indexLast = Box("ftyp", "isom0000") + Box("mdat", "frames") + Box("moov", "ix");
  for (const std::string& file :
       {Mp4(), indexLast, Flv(), "\x1A\x45\xDF\xA3\x82hd\x18\x53\x80\x67\x86movies"s,
        "RIFF\x10\0\0\0AVI twelve bytes"s, "FWS\x09\x10\0\0\0shapes.."s}) {
    EXPECT_TRUE(IsVideo(file)) << file.substr(0, 20);
    for (const size_t lost : {size_t{1}, size_t{5}, file.size() / 2 + 3}) {
      EXPECT_FALSE(IsVideo(file.substr(0, file.size() - lost))) << file.substr(0, 20) << lost;
    }
  }
}

// A reply of some megabytes unpacks to that many.
TEST(Media, AVideoOfEmptyPartsIsNotReadToItsEnd) {
  const std::string flv = "FLV\x01\x05\0\0\0\x09\0\0\0\0"s;
  for (const std::string& head : {Box("ftyp", "isom0000"), flv}) {
    const std::string part = head == flv ? "\x09" + std::string(14, '\0') : Box("free", "");
    int reads = 0;
    const auto read = [&](int64_t at, size_t size) {
      ++reads;
      std::string file = at < int64_t(head.size()) ? head.substr(at) : std::string();
      while (file.size() < size) file += part;
      return file.substr(0, size);
    };
    EXPECT_FALSE(IsWholeVideo(head.size() + part.size() * (int64_t{1} << 28), read));
    EXPECT_LT(reads, 2'000'000);
  }
}

TEST(Media, AFileAlwaysHasANameAndAHarmlessEnding) {
  const std::pair<Text, Text> cases[] = {{"红色.PNG", "红色.PNG"},    {"CON.jpg", "_CON.jpg"},
                                         {"nul.a.gif", "_nul.a.gif"}, {"???.png", "_.png"},
                                         {"...jpg", "_.jpg"},         {"", "_.jpg"},
                                         {"..\\..\\a.gif", "a.gif"},  {"a.exe", "a.exe.jpg"},
                                         {"a.js", "a.js.jpg"},        {"a.tbi", "a.tbi"}};
  for (const auto& [outside, name] : cases) EXPECT_EQ(MediaFileName(outside), name);
  EXPECT_EQ(MediaFileName("a.js", Endings::kTextsToo), "a.js");
  EXPECT_EQ(MediaFileName("a.bat", Endings::kVideo), "a.bat.mp4");
  EXPECT_TRUE(MediaFileName(Text(999, 'a') + ".webp").ends_with("a.webp"));
}

}  // namespace
}  // namespace vantorel
