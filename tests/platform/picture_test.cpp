/*
 * Tests pictures from their bytes to their pixels and back: measuring, decoding, drawing on a
 * canvas, writing text and encoding as JPEG. Most inputs are made on the spot with Qt, then saved,
 * and sometimes changed byte by byte to get heads that Qt would not write. Results are read back
 * through ImageOfPicture and compared by pixel, with some tolerance where a format loses detail or
 * text is drawn. Input that can't be used is expected to give an empty picture or empty bytes.
 */
#include "platform/picture.h"

#include <gmock/gmock.h>
#include <lcms2.h>

#include <QBuffer>
#include <QColorSpace>
#include <random>
#include <thread>

#include "platform/disk.h"
#include "platform/picture_data.h"
#include "platform/picture_facts.h"

namespace vantorel {
namespace {

// Red 200, green 40, blue 30. Three different values show when channels are swapped.
constexpr QRgb kRed = 0xFFC8281E;

// Filled as ARGB first, where the color is the pixel's value as it stands, and only then
// converted. Transparency survives only if the format asked for has it.
Picture Plain(int width, int height, QRgb color, QImage::Format format = QImage::Format_RGB32) {
  QImage image(width, height, QImage::Format_ARGB32);
  image.fill(color);
  return PictureOfImage(image.convertToFormat(format));
}

// Every pixel tells where it came from.
Picture Pattern(int width, int height) {
  // qRgb keeps the low 8 bits of each channel, so the values start again: x = 37 gives 259, which
  // is stored as 3.
  QImage image(width, height, QImage::Format_RGB32);
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) image.setPixel(x, y, qRgb(x * 7, y * 5, (x / 8 + y / 8) * 40));
  return PictureOfImage(image);
}

Bytes Saved(const QImage& image, const char* format, int quality = -1) {
  QBuffer buffer;
  EXPECT_TRUE(image.save(&buffer, format, quality)) << format;
  return Bytes(buffer.data().toStdString());
}

QRgb PixelAt(const Picture& picture, int x, int y) { return ImageOfPicture(picture).pixel(x, y); }

// The largest difference in one channel. Transparency does not count, so colors may be given
// without it.
int Distance(QRgb a, QRgb b) {
  return std::max({std::abs(qRed(a) - qRed(b)), std::abs(qGreen(a) - qGreen(b)),
                   std::abs(qBlue(a) - qBlue(b))});
}

std::vector<std::pair<Text, Bytes>> OneOfEachKind() {
  QImage image(24, 16, QImage::Format_RGB32);
  image.fill(kRed);
  std::string topDown(Saved(image, "bmp").raw());
  // A BMP has its height at byte 22, little end first. A negative one means that the rows run from
  // the top down. As the picture has one color, the order of its rows need not be changed with it.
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
    // Some of these formats lose a little, so the color need not be exact.
    EXPECT_LE(Distance(PixelAt(picture, 12, 8), kRed), 6);
  }
}

TEST(Picture, StandsUprightHoweverTheCameraWasHeld) {
  Canvas canvas(48, 32);
  // Red fills the upper left 16 by 16 pixels, with its middle at 8, 8. Where that point turns up
  // tells how the picture was turned.
  canvas.Draw(Plain(8, 8, kRed), {0, 0, 16, 16});
  const Bytes plain = EncodeJpeg(canvas.picture(), {});
  // With 6 the picture is turned clockwise: 48 by 32 becomes 32 by 48, and the red middle moves to
  // 32 - 8 = 24, 8. With 3 it is upside down, and the middle is at 48 - 8 = 40, 32 - 8 = 24.
  const struct {
    char held;
    int width, height, redX, redY;
  } cases[] = {{1, 48, 32, 8, 8}, {2, 48, 32, 40, 8}, {3, 48, 32, 40, 24}, {4, 48, 32, 8, 24},
               {5, 32, 48, 8, 8}, {6, 32, 48, 24, 8}, {7, 32, 48, 24, 40}, {8, 32, 48, 8, 40}};
  for (const auto& [held, width, height, redX, redY] : cases) {
    SCOPED_TRACE(int(held));
    // The block has 36 bytes: the marker's two and the 0x22 = 34 that its length states. The
    // question mark holds the place of the orientation and occurs only once.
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

// Patches of 20 pixels.
QImage ManyColors() {
  QImage image(120, 120, QImage::Format_RGB32);
  for (int y = 0; y < 120; ++y)
    for (int x = 0; x < 120; ++x)
      image.setPixel(x, y, qRgb(80 + x / 20 * 25, 80 + y / 20 * 25, 80 + (x + y) / 20 * 12));
  image.setColorSpace(QColorSpace::SRgb);
  return image;
}

// Looks at one point in each patch, 10, 30, 50 and so on in both directions, which makes 36 points
// for ManyColors. Pixel 0, 0 is not among them.
int GreatestDistance(const QImage& a, const QImage& b) {
  int greatest = 0;
  for (int y = 10; y < a.height(); y += 20)
    for (int x = 10; x < a.width(); x += 20)
      greatest = std::max(greatest, Distance(a.pixel(x, y), b.pixel(x, y)));
  return greatest;
}

// With a gamma of 1.8.
QByteArray GreyProfile() {
  cmsToneCurve* const curve = cmsBuildGamma(nullptr, 1.8);
  const cmsHPROFILE profile = cmsCreateGrayProfile(cmsD50_xyY(), curve);
  cmsUInt32Number size = 0;
  // Without a buffer the call only tells the size. The second call then fills the data.
  cmsSaveProfileToMem(profile, nullptr, &size);
  QByteArray data(size, 0);
  cmsSaveProfileToMem(profile, data.data(), &size);
  cmsCloseProfile(profile);
  cmsFreeToneCurve(curve);
  return data;
}

TEST(Picture, HasTheColorsThatItsProfileMeans) {
  QImage original = ManyColors();
  for (const auto space : {QColorSpace::AdobeRgb, QColorSpace::DisplayP3}) {
    const QImage wide = original.convertedToColorSpace(space);
    // Makes sure that the stored numbers differ clearly from the original's. A decoder that
    // ignored the profile would then miss the limit of 8 below.
    ASSERT_GT(GreatestDistance(wide, original), 20);
    QImage glass = wide.convertToFormat(QImage::Format_ARGB32);
    // One transparent corner, which GreatestDistance does not look at, shows whether transparency
    // survives the change of colors.
    glass.setPixel(0, 0, 0);
    for (const auto& [kind, image, format] :
         {std::tuple("PNG", wide, "png"),
          {"PNG, 16 bits", wide.convertToFormat(QImage::Format_RGBX64), "png"},
          {"PNG, palette", wide.convertToFormat(QImage::Format_Indexed8), "png"},
          {"PNG, transparent", glass, "png"},
          {"TIFF", wide, "tiff"},
          {"WebP", wide, "webp"},
          {"JPEG", wide, "jpeg"}}) {
      const QImage shown = ImageOfPicture(Picture::Decode(Saved(image, format, 100)));
      EXPECT_LE(GreatestDistance(shown, original), 8) << kind;
      EXPECT_EQ(qAlpha(shown.pixel(0, 0)), image == glass ? 0 : 255) << kind;
    }
  }

  QImage grey = original.convertToFormat(QImage::Format_Grayscale8);
  grey.setColorSpace(QColorSpace::fromIccProfile(GreyProfile()));
  const QRgb lighter = PixelAt(Picture::Decode(Saved(grey, "png")), 10, 10);
  EXPECT_TRUE(qIsGray(lighter));
  // At a gamma of 1.8 a number stands for more light than in sRGB, so the same grey needs a higher
  // number once converted.
  EXPECT_GT(qGray(lighter), qGray(grey.pixel(10, 10)) + 10);

  const Picture printed = Picture::Decode(ReadFile(PathText(TEST_DATA "/cmyk_with_profile.jpg")));
  // Three points in a row across the picture, each in another ink.
  const std::pair<int, QRgb> inks[] = {{4, 0x00AEEF}, {12, 0xEC008C}, {20, 0x231F20}};
  for (const auto& [x, color] : inks) EXPECT_LE(Distance(PixelAt(printed, x, 8), color), 6) << x;
}

TEST(Picture, StaysAsItIsWithAProfileOfSrgbOrADamagedOne) {
  QImage image = ManyColors();
  const Bytes withProfile[] = {Saved(image, "jpeg"), Saved(image, "png")};
  // Takes the profile away and leaves the pixels alone, so both kinds must decode to the same
  // picture.
  image.setColorSpace({});
  const Bytes without[] = {Saved(image, "jpeg"), Saved(image, "png")};
  // Encoding again turns the whole picture into bytes that can be compared at once.
  const auto pixels = [](const Bytes& data) { return EncodeJpeg(Picture::Decode(data), {}); };
  for (const int i : {0, 1}) EXPECT_EQ(pixels(withProfile[i]), pixels(without[i]));

  // What programs that know no profiles write into a PNG.
  constexpr TextView kGamma("\0\0\0\4gAMA\0\0\xB1\x8F\x0B\xFC\x61\x05", 16);
  // The chunk goes behind the signature and the first chunk, 8 + 25 bytes. Its gamma is 0xB18F =
  // 45455, about 1 / 2.2, which must count as sRGB.
  EXPECT_EQ(pixels(Bytes(std::string(without[1].raw()).insert(33, kGamma))), pixels(without[1]));

  image.setColorSpace(QColorSpace::AdobeRgb);
  std::string damaged(Saved(image, "jpeg").raw());
  // These letters mark a valid ICC profile. Overwriting them with as many others spoils the
  // profile but keeps all lengths right, so the JPEG itself stays whole. Its numbers must then be
  // shown unconverted.
  damaged.replace(damaged.find("acsp"), 4, "????");
  EXPECT_EQ(pixels(Bytes(damaged)), pixels(without[0]));
}

TEST(Picture, DamagedDataIsNoPictureAndDoesNoHarm) {
  const Picture picture = Pattern(200, 200);
  for (const Bytes& whole : {EncodeJpeg(picture, {}), Saved(ImageOfPicture(picture), "png")}) {
    ASSERT_FALSE(Picture::Decode(whole).empty());
    // With a quarter missing there would still be rows to show, but half a picture counts as none.
    EXPECT_TRUE(Picture::Decode(Bytes(whole.data(), whole.size() * 3 / 4)).empty());
  }
  EXPECT_TRUE(Picture::Decode(BytesOfText("<html>404</html>")).empty());
  EXPECT_TRUE(Picture::Decode({}).empty());

  // A fixed seed gives the same damage on every run, so a failure can be repeated.
  std::mt19937 random(1);
  for (const auto& [kind, data] : OneOfEachKind()) {
    for (int i = 0; i < 200; ++i) {
      std::string damaged(data.raw());
      for (int k = 0; k < 3; ++k) damaged[random() % damaged.size()] = char(random());
      // Every fourth one is cut as well, to a length from 0 up to one byte less than before.
      if (i % 4 == 0) damaged.resize(random() % damaged.size());
      // The results are not looked at, since slight damage may still leave a picture. What counts
      // is that both calls come back.
      MeasurePicture(Bytes(damaged));
      Picture::Decode(Bytes(damaged));
    }
  }
}

TEST(Picture, AFewBytesCantAskForEndlessMemory) {
  std::string jpeg(EncodeJpeg(Plain(16, 16, kRed), {}).raw());
  const size_t frame = jpeg.find("\xFF\xC0");
  ASSERT_NE(frame, jpeg.npos);
  // Behind the frame's marker come two bytes of length and one of precision, then height and width
  // with two bytes each. Both become 0xFF00 = 65280, over 4 billion pixels in a file that stays
  // tiny.
  jpeg.replace(frame + 5, 4, "\xFF\x00\xFF\x00", 4);
  EXPECT_EQ(MeasurePicture(Bytes(jpeg)).width, 0xFF00);
  EXPECT_TRUE(Picture::Decode(Bytes(jpeg)).empty());

  // 800 million pixels of one bit each pack into very little, but at 4 bytes a pixel they would
  // need 3.2 GB.
  QImage image(40000, 20000, QImage::Format_Mono);
  image.fill(0);
  EXPECT_TRUE(Picture::Decode(Saved(image, "png")).empty());

  Canvas canvas(1000000, 1000000);
  canvas.Draw(Plain(8, 8, kRed), {0, 0, 1000000, 1000000});
  EXPECT_TRUE(canvas.picture().empty());
  Canvas small(8, 8);
  // The place reaches close to the limits of int. Scaling the whole picture to it would take some
  // 4 * 10^18 pixels, though only 8 by 8 of them are on the canvas.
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
  // Only 1 to 100 is a quality. Others are refused, not moved to the nearest limit.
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
  // With kAnd the bits of both colors are combined: white leaves what is below, and 0000FF with
  // 804020 gives 000020.
  const struct {
    Mix mix;
    QRgb white, blue;
  } cases[] = {{Mix::kOpaque, 0xFFFFFFFF, 0xFF0000FF},
               {Mix::kAnd, below, 0xFF000020},
               {Mix::kWhiteIsTransparent, below, 0xFF0000FF}};
  for (const auto& c : cases) {
    // A canvas takes its color with red in the lowest byte, the other way round than QRgb:
    // 0x204080 here is 804020 there.
    Canvas canvas(10, 10, 0x204080);
    canvas.Draw(PictureOfImage(mark), {4, 4, 2, 1}, c.mix);
    EXPECT_EQ(PixelAt(canvas.picture(), 4, 4), c.white);
    EXPECT_EQ(PixelAt(canvas.picture(), 5, 4), c.blue);
    EXPECT_EQ(PixelAt(canvas.picture(), 6, 4), below);
  }
  Canvas canvas(10, 10, kBlack);
  canvas.Draw(Plain(4, 4, 0x80FFFFFF, QImage::Format_ARGB32), {0, 0, 8, 8});
  // 0x80 is about half, so white over black gives a middle grey of 0x80.
  EXPECT_LE(Distance(PixelAt(canvas.picture(), 4, 4), 0xFF808080), 1);
}

TEST(Canvas, PiecesOfAStretchedPictureFitTogether) {
  // One place is smaller than the picture, one larger and one tiny, so that scaling down and up
  // are both covered.
  for (const Place whole : {Place{0, 0, 75, 120}, Place{0, 0, 300, 410}, Place{0, 0, 3, 2}}) {
    const Picture picture = Pattern(100, 160);
    Canvas all(whole.width, whole.height);
    all.Draw(picture, whole);
    for (int top = 0; top < whole.height; top += 50) {
      Canvas piece(whole.width, 50);
      // Moving the place up by top makes the piece show the rows from top on. It must choose the
      // same source pixels as the whole canvas, or seams would be seen between pieces.
      piece.Draw(picture, {0, -top, whole.width, whole.height});
      // The last piece may reach past the end: at a height of 410 the piece from 400 has only 10
      // rows to compare.
      const int height = std::min(50, whole.height - top);
      EXPECT_EQ(ImageOfPicture(piece.picture()).copy(0, 0, whole.width, height),
                ImageOfPicture(all.picture()).copy(0, top, whole.width, height));
    }
  }
  Canvas plain(31, 17, kBlack);
  plain.Draw(Plain(500, 400, kRed), {0, 0, 31, 17});
  // No black of the canvas may shine through at the edges, although the sizes do not divide
  // evenly.
  EXPECT_EQ(ImageOfPicture(plain.picture()), ImageOfPicture(Plain(31, 17, kRed)));
}

// The smallest rectangle that holds every pixel which is not white.
QRect Ink(const Canvas& canvas) {
  // Expects a canvas with a white ground. If nothing was drawn, the rectangle stays empty.
  const QImage image = ImageOfPicture(canvas.picture());
  QRect ink;
  for (int y = 0; y < image.height(); ++y)
    for (int x = 0; x < image.width(); ++x)
      if (image.pixel(x, y) != 0xFFFFFFFF) ink |= QRect(x, y, 1, 1);
  return ink;
}

TEST(Canvas, ATextStandsWhereItWasPut) {
  // So high that a text far down shows whether its position is kept.
  Canvas canvas(400, 40000);
  canvas.Write("国国", 50, 39000, {.size = 36}, 0x0000FF);
  // 36 points are 48 pixels.
  EXPECT_TRUE(QRect(48, 38998, 100, 52).contains(Ink(canvas))) << Ink(canvas).top();
  // Two signs of 48 pixels are 96 wide, less the room at their edges.
  EXPECT_GT(Ink(canvas).width(), 80);
  EXPECT_GT(Ink(canvas).height(), 35);

  Canvas lines(400, 200);
  // The first line starts above the canvas and is cut at its top, ending near 48 - 10 = 38. The
  // second ends about 50 further down. A font that does not exist must not keep the text from
  // being drawn.
  lines.Write("国\r\n国", 0, -10, {.name = "没有这种字体", .size = 36}, kBlack);
  EXPECT_NEAR(Ink(lines).bottom(), 38 + 50, 5);
  lines.Clear();
  EXPECT_TRUE(Ink(lines).isEmpty());
}

TEST(Canvas, ATextTakesTheRoomThatWasMeasured) {
  const Font font{.size = 36};
  // Signs made of several code points, accents that stand alone, a tab, wide digits and line
  // breaks: here counting letters would give a wrong width.
  for (const Text text :
       {"新款毛衣", "❤️新款毛衣❤️", "👨‍👩‍👧亲子装🇨🇳", "Größe 5m²",
        "éle\u0300ve", "한국어", "A\t毛衣", "１️⃣ 1️⃣", "一\n二三四\n五"}) {
    Canvas canvas(800, 300);
    canvas.Write(text, 100, 100, font, kBlack);
    const QRect ink = Ink(canvas);
    const PictureSize size = MeasureText(text, font);
    EXPECT_NEAR(ink.right(), 100 + size.width, 8) << text;
    EXPECT_NEAR(ink.bottom(), 100 + size.height, 12) << text;
  }
  // Two signs of 48 pixels each.
  EXPECT_EQ(MeasureText("新款", font).width, 96);
}

TEST(Canvas, WhatIsDrawnOfATextIsKnownAndNothingOfItIsCut) {
  for (const TextView name : {"Noto Sans CJK SC", "Z003"}) {
    for (const int size : {8, 36}) {
      for (const TextView text : {"新款毛衣", "jgpyf", "ÉÀẾ"}) {
        const Font font{.name = Text(name), .size = size};
        Canvas canvas(400, 200);
        // With 100 pixels of room on each side, strokes that reach beyond the text's own box are
        // not cut by the canvas.
        canvas.Write(text, 100, 100, font, kBlack);
        const Place ink = InkOfText(text, font);
        // The ink is given relative to the point where the text is put, so that point is added.
        const QRect known(100 + ink.left, 100 + ink.top, ink.width, ink.height);
        const QRect drawn = Ink(canvas);
        EXPECT_TRUE(known.contains(drawn)) << name << size << text;
        // Together with the check above, the known ink may be at most 2 pixels too large on each
        // side and never too small.
        EXPECT_TRUE(drawn.contains(known.adjusted(2, 2, -2, -2))) << name << size << text;
      }
    }
  }
}

TEST(Canvas, EmojisKeepTheirColors) {
  const auto red = [](TextView text) {
    Canvas canvas(60, 60);
    // Red is in the lowest byte, so 0xFF0000 is blue. Any red at 24, 24, the middle of a sign of
    // 48 pixels, comes from the emoji itself.
    canvas.Write(text, 0, 0, {.size = 36}, 0xFF0000);
    return qRed(PixelAt(canvas.picture(), 24, 24));
  };
  EXPECT_GT(red("❤️"), 200);
  EXPECT_EQ(red("❤"), 0);  // a plain sign has the text's color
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
  // Has its full size before the threads start. Each writes to its own element, so no lock is
  // needed.
  std::vector<Bytes> results(8);
  for (int i = 0; i < 8; ++i) {
    threads.emplace_back([&, i] {
      for (int k = 0; k < 10; ++k) results[i] = process(i);
    });
  }
  for (std::thread& thread : threads) thread.join();
  // The same work done again by one thread alone must give the same bytes.
  for (int i = 0; i < 8; ++i) EXPECT_EQ(results[i], process(i));
}

}  // namespace
}  // namespace vantorel
