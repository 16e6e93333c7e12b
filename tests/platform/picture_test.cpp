#include "platform/picture.h"

#include <gmock/gmock.h>

#include <QBuffer>
#include <random>
#include <thread>

#include "platform/disk.h"
#include "platform/picture_data.h"

namespace vantorel {
namespace {

constexpr QRgb kRed = 0xFFC8281E;

Picture Plain(int width, int height, QRgb color, QImage::Format format = QImage::Format_RGB32) {
  QImage image(width, height, QImage::Format_ARGB32);
  image.fill(color);
  return PictureOfImage(image.convertToFormat(format));
}

// Every pixel tells where it came from.
Picture Pattern(int width, int height) {
  QImage image(width, height, QImage::Format_RGB32);
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) image.setPixel(x, y, qRgb(x * 7, y * 5, (x / 8 + y / 8) * 40));
  return PictureOfImage(image);
}

Bytes Saved(const QImage& image, const char* format) {
  QBuffer buffer;
  EXPECT_TRUE(image.save(&buffer, format)) << format;
  return Bytes(buffer.data().toStdString());
}

QRgb PixelAt(const Picture& picture, int x, int y) { return ImageOfPicture(picture).pixel(x, y); }

int Distance(QRgb a, QRgb b) {
  return std::max({std::abs(qRed(a) - qRed(b)), std::abs(qGreen(a) - qGreen(b)),
                   std::abs(qBlue(a) - qBlue(b))});
}

std::vector<std::pair<Text, Bytes>> OneOfEachKind() {
  QImage image(24, 16, QImage::Format_RGB32);
  image.fill(kRed);
  std::string topDown(Saved(image, "bmp").raw());
  topDown.replace(22, 4, "\xF0\xFF\xFF\xFF");  // a height of -16
  return {{"PNG", Saved(image, "png")},
          {"PNG, 16 bits", Saved(image.convertToFormat(QImage::Format_RGBX64), "png")},
          {"PNG, palette", Saved(image.convertToFormat(QImage::Format_Indexed8), "png")},
          {"BMP", Saved(image, "bmp")},
          {"BMP, from the top down", Bytes(topDown)},
          {"TIFF", Saved(image, "tiff")},
          {"WebP", Saved(image, "webp")},
          {"JPEG", EncodeJpeg(PictureOfImage(image), {})},
          {"JPEG, CMYK", ReadFile(PathText(TEST_DATA "/cmyk.jpg"))},
          {"GIF", ReadFile(PathText(TEST_DATA "/still.gif"))}};
}

TEST(Picture, ReadsEveryKindThatShopsServe) {
  for (const auto& [kind, data] : OneOfEachKind()) {
    SCOPED_TRACE(kind);
    const PictureSize size = MeasurePicture(data);
    EXPECT_EQ(size.width, 24);
    EXPECT_EQ(size.height, 16);
    const Picture picture = Picture::Decode(data);
    ASSERT_EQ(picture.width(), 24);
    ASSERT_EQ(picture.height(), 16);
    EXPECT_LE(Distance(PixelAt(picture, 12, 8), kRed), 6);
  }
}

TEST(Picture, StandsUprightHoweverTheCameraWasHeld) {
  Canvas canvas(48, 32);
  canvas.Draw(Plain(8, 8, kRed), {0, 0, 16, 16});
  const Bytes plain = EncodeJpeg(canvas.picture(), {});
  const struct {
    char held;
    int width, height, redX, redY;
  } cases[] = {{1, 48, 32, 8, 8}, {2, 48, 32, 40, 8}, {3, 48, 32, 40, 24}, {4, 48, 32, 8, 24},
               {5, 32, 48, 8, 8}, {6, 32, 48, 24, 8}, {7, 32, 48, 24, 40}, {8, 32, 48, 8, 40}};
  for (const auto& [held, width, height, redX, redY] : cases) {
    SCOPED_TRACE(int(held));
    std::string exif(
        "\xFF\xE1\0\x22"
        "Exif\0\0"
        "MM\0*\0\0\0\x08\0\x01"
        "\x01\x12\0\x03\0\0\0\x01\0?\0\0\0\0\0\0",
        36);
    exif[exif.find('?')] = held;
    const Bytes photograph(std::string(plain.raw()).insert(2, exif));
    const PictureSize size = MeasurePicture(photograph);
    EXPECT_EQ(std::pair(size.width, size.height), std::pair(width, height));
    const Picture picture = Picture::Decode(photograph);
    ASSERT_EQ(std::pair(picture.width(), picture.height()), std::pair(width, height));
    EXPECT_LE(Distance(PixelAt(picture, redX, redY), kRed), 10);
  }
}

TEST(Picture, DamagedDataIsNoPictureAndDoesNoHarm) {
  const Picture picture = Pattern(200, 200);
  for (const Bytes& whole : {EncodeJpeg(picture, {}), Saved(ImageOfPicture(picture), "png")}) {
    ASSERT_FALSE(Picture::Decode(whole).empty());
    EXPECT_TRUE(Picture::Decode(Bytes(whole.data(), whole.size() * 3 / 4)).empty());
  }
  EXPECT_TRUE(Picture::Decode(BytesOfText("<html>404</html>")).empty());
  EXPECT_TRUE(Picture::Decode({}).empty());

  std::mt19937 random(1);
  for (const auto& [kind, data] : OneOfEachKind()) {
    for (int i = 0; i < 200; ++i) {
      std::string damaged(data.raw());
      for (int k = 0; k < 3; ++k) damaged[random() % damaged.size()] = char(random());
      if (i % 4 == 0) damaged.resize(random() % damaged.size());
      MeasurePicture(Bytes(damaged));
      Picture::Decode(Bytes(damaged));
    }
  }
}

TEST(Picture, AFewBytesCantAskForEndlessMemory) {
  std::string jpeg(EncodeJpeg(Plain(16, 16, kRed), {}).raw());
  const size_t frame = jpeg.find("\xFF\xC0");
  ASSERT_NE(frame, jpeg.npos);
  jpeg.replace(frame + 5, 4, "\xFF\x00\xFF\x00", 4);
  EXPECT_EQ(MeasurePicture(Bytes(jpeg)).width, 0xFF00);
  EXPECT_TRUE(Picture::Decode(Bytes(jpeg)).empty());

  QImage image(40000, 20000, QImage::Format_Mono);
  image.fill(0);
  EXPECT_TRUE(Picture::Decode(Saved(image, "png")).empty());

  Canvas canvas(1000000, 1000000);
  canvas.Draw(Plain(8, 8, kRed), {0, 0, 1000000, 1000000});
  EXPECT_TRUE(canvas.picture().empty());
  Canvas small(8, 8);
  small.Draw(Pattern(3000, 3000), {-2000000000, -5, 2147483647, 2000000000});
  EXPECT_EQ(small.picture().width(), 8);
}

TEST(Picture, JpegIsStoredAsAsked) {
  const Picture picture = Pattern(300, 200);
  const Bytes best = EncodeJpeg(picture, {.quality = 100});
  const Bytes small = EncodeJpeg(picture, {.quality = 30});
  EXPECT_LT(small.size() * 2, best.size());
  EXPECT_LT(EncodeJpeg(picture, {.quality = 30, .smoothing = 100}).size(), small.size());
  EXPECT_NE(best.raw().find("\xFF\xC0"), TextView::npos);  // baseline
  EXPECT_LE(Distance(PixelAt(Picture::Decode(best), 20, 20), PixelAt(picture, 20, 20)), 12);

  const QRgb grey = PixelAt(Picture::Decode(EncodeJpeg(picture, {.grey = true})), 20, 20);
  EXPECT_TRUE(qIsGray(grey));
  for (const int quality : {0, 101, -5}) {
    EXPECT_TRUE(EncodeJpeg(picture, {.quality = quality}).empty());
  }
  EXPECT_TRUE(EncodeJpeg(Picture(), {}).empty());
  // Transparent parts are white, not black.
  const Picture glass = Plain(16, 16, 0, QImage::Format_ARGB32);
  EXPECT_EQ(PixelAt(Picture::Decode(EncodeJpeg(glass, {})), 8, 8), 0xFFFFFFFF);
}

TEST(Canvas, MixesAMarkAsAsked) {
  QImage mark(2, 1, QImage::Format_RGB32);
  mark.setPixel(0, 0, 0xFFFFFFFF);
  mark.setPixel(1, 0, 0xFF0000FF);
  const QRgb below = 0xFF804020;
  const struct {
    Mix mix;
    QRgb white, blue;
  } cases[] = {{Mix::kOpaque, 0xFFFFFFFF, 0xFF0000FF},
               {Mix::kAnd, below, 0xFF000020},
               {Mix::kWhiteIsTransparent, below, 0xFF0000FF}};
  for (const auto& c : cases) {
    Canvas canvas(10, 10, 0x204080);
    canvas.Draw(PictureOfImage(mark), {4, 4, 2, 1}, c.mix);
    EXPECT_EQ(PixelAt(canvas.picture(), 4, 4), c.white);
    EXPECT_EQ(PixelAt(canvas.picture(), 5, 4), c.blue);
    EXPECT_EQ(PixelAt(canvas.picture(), 6, 4), below);
  }
  Canvas canvas(10, 10, kBlack);
  canvas.Draw(Plain(4, 4, 0x80FFFFFF, QImage::Format_ARGB32), {0, 0, 8, 8});
  EXPECT_LE(Distance(PixelAt(canvas.picture(), 4, 4), 0xFF808080), 1);
}

TEST(Canvas, PiecesOfAStretchedPictureFitTogether) {
  for (const Place whole : {Place{0, 0, 75, 120}, Place{0, 0, 300, 410}, Place{0, 0, 3, 2}}) {
    const Picture picture = Pattern(100, 160);
    Canvas all(whole.width, whole.height);
    all.Draw(picture, whole);
    for (int top = 0; top < whole.height; top += 50) {
      Canvas piece(whole.width, 50);
      piece.Draw(picture, {0, -top, whole.width, whole.height});
      const int height = std::min(50, whole.height - top);
      EXPECT_EQ(ImageOfPicture(piece.picture()).copy(0, 0, whole.width, height),
                ImageOfPicture(all.picture()).copy(0, top, whole.width, height));
    }
  }
  Canvas plain(31, 17, kBlack);
  plain.Draw(Plain(500, 400, kRed), {0, 0, 31, 17});
  EXPECT_EQ(ImageOfPicture(plain.picture()), ImageOfPicture(Plain(31, 17, kRed)));
}

// The smallest rectangle that holds every pixel which is not white.
QRect Ink(const Canvas& canvas) {
  const QImage image = ImageOfPicture(canvas.picture());
  QRect ink;
  for (int y = 0; y < image.height(); ++y)
    for (int x = 0; x < image.width(); ++x)
      if (image.pixel(x, y) != 0xFFFFFFFF) ink |= QRect(x, y, 1, 1);
  return ink;
}

TEST(Canvas, ATextStandsWhereItWasPut) {
  Canvas canvas(400, 40000);
  canvas.Write("国国", 50, 39000, {.size = 36}, 0x0000FF);
  // 36 points are 48 pixels.
  EXPECT_TRUE(QRect(48, 38998, 100, 52).contains(Ink(canvas))) << Ink(canvas).top();
  EXPECT_GT(Ink(canvas).width(), 80);
  EXPECT_GT(Ink(canvas).height(), 35);

  Canvas lines(400, 200);
  lines.Write("国\r\n国", 0, -10, {.name = "没有这种字体", .size = 36}, kBlack);
  EXPECT_NEAR(Ink(lines).bottom(), 38 + 50, 5);
  lines.Clear();
  EXPECT_TRUE(Ink(lines).isEmpty());
}

TEST(Canvas, ThreadsDontDisturbEachOther) {
  const Bytes source = EncodeJpeg(Pattern(400, 300), {.quality = 90});
  const auto process = [&](int number) {
    Canvas canvas(200, 150);
    canvas.Draw(Picture::Decode(source), {0, 0, 200, 150});
    canvas.Write("水印" + NumberText(number), 5, 5, {.size = 20}, kWhite);
    return EncodeJpeg(canvas.picture(), {.quality = 80});
  };
  std::vector<std::thread> threads;
  std::vector<Bytes> results(8);
  for (int i = 0; i < 8; ++i) {
    threads.emplace_back([&, i] {
      for (int k = 0; k < 10; ++k) results[i] = process(i);
    });
  }
  for (std::thread& thread : threads) thread.join();
  for (int i = 0; i < 8; ++i) EXPECT_EQ(results[i], process(i));
}

}  // namespace
}  // namespace vantorel
