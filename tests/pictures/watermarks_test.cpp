#include <gtest/gtest.h>

#include <thread>

#include "pictures/finishing.h"
#include "pictures/picture_edit.h"
#include "pictures/picture_files.h"
#include "platform/disk.h"
#include "platform/settings.h"
#include "tests/pictures/pixels.h"
#include "tests/support/test_folder.h"

namespace vantorel {
namespace {

constexpr Color kRed = 0x0000FF;

void AddTextWatermark(TextView path, TextView middle) {
  PictureEdit edit(path);
  edit.AddText(middle);
  edit.Store();
}

void AddPictureWatermark(TextView path) {
  PictureEdit edit(path);
  edit.AddMark();
  edit.Store();
}

class Watermarks : public testing::Test {
 protected:
  Watermarks() {
    g_settingsPath = folder.path("dorv_set.ini");
    Set("图片品质", "100");
  }
  void Set(TextView key, TextView value) { StoreSetting("下图水印", key, value); }

  Text PictureOf(int width, int height, Color color = kWhite, TextView name = "1.jpg") {
    const Text path = folder.path(name);
    WriteFile(path, EncodeJpeg(Canvas(width, height, color).picture(), {.quality = 95}));
    return path;
  }
  Place Written(TextView path, TextView middle = {}) {
    AddTextWatermark(path, middle);
    return Pixels(Picture::Read(path)).Dark();
  }

  TestFolder folder;
};

TEST_F(Watermarks, TextStandsWhereTheSettingsPutIt) {
  Set("字号", "36");
  Set("文字水印内容左", "中国制造");
  const struct {
    Text across, left, down, top;
    int width, height, x, y;
  } cases[] = {
      {"左边", "100", "顶边", "200", 800, 400, 200, 200},
      {"右边", "10", "底边", "10", 750, 500, 548, 443},
      {"右边", "0", "底边", "0", 400, 300, 208, 253},
      {"左边", "200", "顶边", "350", 300, 200, 108, 153},  // whole, as on the preview
  };
  for (const auto& [across, left, down, top, width, height, x, y] : cases) {
    Set("文字左右", across);
    Set("文字左边", left);
    Set("文字上下", down);
    Set("文字顶边", top);
    const Place ink = Written(PictureOf(width, height));
    // Four characters of 48 pixels, each with some air around its strokes.
    EXPECT_NEAR(ink.left, x + 3, 4) << across << left;
    EXPECT_NEAR(ink.top, y + 6, 9) << down << top;
    EXPECT_NEAR(ink.width, 187, 7);
    EXPECT_LE(ink.top + ink.height, height);
  }
}

TEST_F(Watermarks, TextHasItsColor) {
  Set("文字水印内容左", "■");
  for (const Color color : {kWhite, 0xFF0000u, 0x00C000u}) {
    Set("颜色", NumberText(color));
    const Text path = PictureOf(100, 100, kBlack);
    AddTextWatermark(path, "");
    const Color written = Pixels(Picture::Read(path)).at(24, 24);
    for (const int shift : {0, 8, 16}) {
      EXPECT_NEAR(int(written >> shift & 0xFF), int(color >> shift & 0xFF), 8) << color;
    }
  }
}

TEST_F(Watermarks, TheMiddleTextIsTheLastNameOfAPathUnlessItIsLeftOut) {
  Set("文字水印内容左", "A");
  Set("文字水印内容右", "Z");
  const auto width = [&](TextView kind, TextView middle) {
    Set("文字水印内容中", kind);
    return Written(PictureOf(800, 100), middle).width;
  };
  const int none = width("c", "B");
  EXPECT_GT(none, 0);
  EXPECT_EQ(width("", "B"), none);
  EXPECT_GT(width("a", "B"), none);
  EXPECT_EQ(width("a", "D:\\下图\\B\\"), width("a", "B"));
  EXPECT_EQ(width("b", "D:\\下图\\B"), width("b", "B"));
  Set("字号", "abc");
  const int usual = width("a", "B");
  Set("字号", "36");
  EXPECT_EQ(width("a", "B"), usual);
}

TEST_F(Watermarks, TheMarkStandsWhereTheSettingsPutItInItsStyle) {
  const Text mark = folder.path("mark.bmp");
  Canvas canvas(50, 20, kRed);
  canvas.Draw(Canvas(25, 20).picture(), {0, 0, 25, 20});  // white left, red right
  WriteFile(mark, EncodeBmp(canvas.picture()));
  Set("水印文件", mark);
  Set("水印宽度", "200");
  Set("水印高度", "100");
  Set("左边", "100");
  Set("顶边", "100");

  constexpr Color kBlue = 0xC08040;
  const struct {
    Text across, down, style;
    int x, y;
    Color left, right;
  } cases[] = {
      {"左边", "顶边", "a", 250, 150, kWhite, kRed},
      {"左边", "顶边", "b", 250, 150, kBlue, kBlue & kRed},
      {"左边", "顶边", "c", 250, 150, kBlue, kRed},
      {"右边", "底边", "a", 500, 400, kWhite, kRed},
  };
  const auto near = [](Color a, Color b) {
    for (int shift = 0; shift < 24; shift += 8) {
      if (std::abs(int(a >> shift & 0xFF) - int(b >> shift & 0xFF)) > 12) return false;
    }
    return true;
  };
  for (const auto& [across, down, style, x, y, left, right] : cases) {
    Set("图片左右", across);
    Set("图片上下", down);
    Set("水印模式", style);
    const Text path = PictureOf(800, 600, kBlue);
    AddPictureWatermark(path);
    const Pixels pixels(Picture::Read(path));
    EXPECT_TRUE(near(pixels.at(x + 50, y + 50), left)) << style;
    EXPECT_TRUE(near(pixels.at(x + 150, y + 50), right)) << style;
    EXPECT_TRUE(near(pixels.at(x + 195, y + 95), right)) << style;
    EXPECT_TRUE(near(pixels.at(x + 205, y + 50), kBlue)) << style;
    EXPECT_TRUE(near(pixels.at(x + 150, y + 105), kBlue)) << style;
  }

  // At the right and lower edge of the preview, and on a picture half as large.
  Set("图片左右", "左边");
  Set("图片上下", "顶边");
  Set("左边", "200");
  Set("顶边", "300");
  const Text small = PictureOf(300, 200, kBlue);
  AddPictureWatermark(small);
  EXPECT_TRUE(near(Pixels(Picture::Read(small)).at(295, 195), kRed));

  Set("图片上下", "底边");
  Set("左边", "100");
  Set("顶边", "100");
  Set("图片左右", "右边");  // 800 - (100 + 50), by the width of the file
  Set("主图水印", "是");
  Set("开启图片水印", "是");
  const Bytes ofAlbum =
      FinishPicture(ReadFile(PictureOf(800, 600, kBlue)), AlbumWatermarks(), 1).bytes;
  EXPECT_TRUE(near(Pixels(Picture::Decode(ofAlbum)).at(790, 450), kRed));
}

TEST_F(Watermarks, PicturesThatGetNoneStayAsTheyWere) {
  Set("文字水印内容左", "A");
  const auto changes = [](TextView path) {
    const Bytes before = ReadFile(path);
    AddTextWatermark(path, "");
    const bool text = ReadFile(path) != before;
    AddPictureWatermark(path);
    EXPECT_EQ(ReadFile(path) != before, text);
    return text;
  };
  Set("启动水印图过滤", "是");
  Set("过滤水印宽", "400");
  Set("过滤水印高", "50");
  EXPECT_FALSE(changes(PictureOf(400, 40)));
  EXPECT_FALSE(changes(PictureOf(399, 60)));
  EXPECT_TRUE(changes(PictureOf(400, 50)));
  Set("启动水印图过滤", "否");
  EXPECT_TRUE(changes(PictureOf(3, 1)));

  const Text damaged = folder.path("damaged.jpg");
  WriteFile(damaged, TextView("<html>"));
  EXPECT_FALSE(changes(damaged));
  Set("图片品质", "101");
  EXPECT_FALSE(changes(PictureOf(400, 400)));
  Set("图片品质", "");
  EXPECT_FALSE(changes(PictureOf(400, 400)));
}

TEST_F(Watermarks, ManyAtOnceAreTheSameAsOneAfterAnother) {
  Set("文字水印内容中", "a");
  Set("水印宽度", "100");
  Set("水印高度", "50");
  const auto process = [&](int number) {
    const Text path = PictureOf(300 + number, 200, kWhite, NumberText(number) + ".tbi");
    PictureEdit edit(path);
    edit.AddText("编号" + NumberText(number));
    edit.AddMark();
    edit.ShrinkTo(250);
    EXPECT_TRUE(edit.Store());
    return ReadFile(path);
  };
  std::vector<Bytes> alone, together(16);
  for (int i = 0; i < 16; ++i) alone.push_back(process(i));
  std::vector<std::jthread> threads;
  for (int i = 0; i < 16; ++i) threads.emplace_back([&, i] { together[i] = process(i); });
  threads.clear();
  EXPECT_EQ(alone, together);
  EXPECT_EQ(GetImageSize(folder.path("0.tbi")).width, 250);
}

}  // namespace
}  // namespace vantorel
