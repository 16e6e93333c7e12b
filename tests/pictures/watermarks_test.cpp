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

TEST_F(Watermarks, ATextEndsWhereTheSettingsPutItWhateverItIsMadeOf) {
  Set("文字水印内容中", "a");
  Set("文字左右", "右边");
  Set("文字左边", "10");
  Set("文字上下", "底边");
  Set("文字顶边", "10");
  for (const TextView title : {"新款毛衣", "❤️新款毛衣❤️", "👍🏽亲子装",
                               "Große Größe 5m²", "New Arrival", "ILLI iPhone", "中\n国\n造"}) {
    const Place ink = Written(PictureOf(800, 400), title);
    EXPECT_NEAR(ink.left + ink.width, 788, 4) << title;
    EXPECT_NEAR(ink.top + ink.height, 384, 10) << title;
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
  Set("图片左右", "右边");
  Set("主图水印", "是");
  Set("开启图片水印", "是");
  const Bytes ofAlbum =
      FinishPicture(ReadFile(PictureOf(800, 600, kBlue)), AlbumWatermarks(), 1).bytes;
  const Pixels pixels(Picture::Decode(ofAlbum));
  EXPECT_TRUE(near(pixels.at(695, 450), kRed));
  EXPECT_TRUE(near(pixels.at(705, 450), kBlue));
}

TEST_F(Watermarks, ATextThatTheEdgeWouldCutIsMovedOrWrittenSmaller) {
  const struct {
    Text text, across;
    int width, height;  // of the picture, and of the ink
  } cases[] = {
      {"北欧风马克杯", "左边", 800, 44},
      {"北欧风马克杯简约陶瓷咖啡杯情侣对杯", "左边", 800, 44},
      {"北欧风马克杯简约陶瓷咖啡杯情侣对杯", "右边", 400, 22},
      {"北欧风马克杯简约陶瓷咖啡杯情侣对杯", "左边", 40, 2},
      {"WWWWWWWWWWWWWWWW", "右边", 800, 35},
  };
  for (const auto& [text, across, width, height] : cases) {
    Set("文字水印内容左", text);
    Set("文字左右", across);
    Set("文字左边", "10");
    const Place ink = Written(PictureOf(width + 20, 100));
    EXPECT_GT(ink.left, 0) << text << width;
    EXPECT_LT(ink.left + ink.width, width + 20) << text << width;
    EXPECT_NEAR(ink.height, height, 4) << text << width;
  }
}

TEST_F(Watermarks, NoEdgeCutsATextOrAMark) {
  Set("文字水印内容左", "jgpyfÉ");
  const auto written = [&](TextView across, TextView left, TextView down, TextView top,
                           int height = 300) {
    Set("文字左右", across);
    Set("文字左边", left);
    Set("文字上下", down);
    Set("文字顶边", top);
    return Written(PictureOf(400, height));
  };
  for (const TextView font : {"Noto Sans CJK SC", "Z003"}) {
    Set("字体", font);
    for (const TextView size : {"9", "36"}) {
      Set("字号", size);
      const Place whole = written("左边", "100", "顶边", "100");
      for (const TextView distance : {"0", "2", "1000"}) {
        for (const TextView across : {"左边", "右边"}) {
          for (const TextView down : {"顶边", "底边"}) {
            const Place ink = written(across, distance, down, distance);
            EXPECT_NEAR(ink.width, whole.width, 1) << font << size << across << down << distance;
            EXPECT_NEAR(ink.height, whole.height, 1) << font << size << across << down << distance;
          }
        }
      }
    }
  }
  EXPECT_LT(written("左边", "0", "底边", "-20").height, 40);  // as the user wants it

  Set("水印文件", PictureOf(60, 30, kBlack, "mark.jpg"));
  Set("图片左右", "右边");
  Set("图片上下", "底边");
  Set("左边", "350");
  Set("顶边", "350");
  const Text path = PictureOf(400, 300);
  AddPictureWatermark(path);
  EXPECT_EQ(Pixels(Picture::Read(path)).Dark(), (Place{0, 0, 60, 30}));
}

TEST_F(Watermarks, NumbersThatAreMissingOrCannotBeGiveWayToTheUsualOnes) {
  const Text own = folder.path("own.bmp");
  WriteFile(own, EncodeBmp(Canvas(60, 30, kRed).picture()));
  Set("水印模式", "a");
  const auto marked = [&](const std::vector<SettingValue>& numbers) {
    StoreSettings("下图水印", numbers);
    const Text path = PictureOf(300, 200);
    AddPictureWatermark(path);
    return ReadFile(path);
  };
  const struct {
    Text mark, quality, width, height, qualityInForce, widthInForce, heightInForce;
  } cases[] = {
      {own, "", "", "", "75", "60", "30"},
      {own, "0", "0", "x", "75", "60", "30"},
      {own, "150", "80", "", "100", "80", "30"},
      {"", "80", "", "", "80", "100", "50"},
      {folder.path("gone.png"), "1", "", "20", "1", "100", "20"},
  };
  for (const auto& [mark, quality, width, height, qualityNow, widthNow, heightNow] : cases) {
    Set("水印文件", mark);
    EXPECT_EQ(marked({{"图片品质", quality}, {"水印宽度", width}, {"水印高度", height}}),
              marked({{"图片品质", qualityNow}, {"水印宽度", widthNow}, {"水印高度", heightNow}}))
        << mark << quality;
  }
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
}

// What only begins as a picture of that size does.
Bytes AvifOf(int width, int height) {
  Text bytes(
      "\0\0\0\x10"
      "ftypavif\0\0\0\0\0\0\0\x20meta\0\0\0\x14ispe\0\0\0\0",
      36);
  for (const int side : {width, height}) {
    for (const int shift : {24, 16, 8, 0}) bytes += static_cast<char>(side >> shift);
  }
  return Bytes(bytes);
}

TEST_F(Watermarks, WhatMovesOrCannotBeReadStaysAsItCameAndIsToldWhereAStepWasWanted) {
  Set("开启文字水印", "是");
  Set("文字主图水印", "是");
  Set("文字水印内容左", "A");
  Set("启动水印图过滤", "是");
  Set("过滤水印宽", "300");
  const auto file = [](TextView name) { return ReadFile(PathText(TEST_DATA) + "/" + name); };
  const TextView marks = "文字主图水印";
  using enum LeftAlone;
  const struct {
    const char* name;
    Bytes picture;
    TextView marks;
    int widthLimit;
    LeftAlone leftAlone;
    bool changes;
  } cases[] = {
      {"gif", file("moving.gif"), marks, 0, kMoving},
      {"webp", file("moving.webp"), {}, 299, kMoving},
      {"png", file("moving.png"), marks, 100, kMoving},
      {"not wanted", file("moving.gif"), {}, 0, kNot},
      {"small enough", file("moving.gif"), {}, 300, kNot},
      {"one frame", file("still.gif"), marks, 0, kNot, true},
      {"avif", AvifOf(900, 600), marks, 0, kUnreadable},
      {"wide avif", AvifOf(900, 600), {}, 800, kUnreadable},
      {"narrow avif", AvifOf(299, 600), marks, 800, kNot},
  };
  for (const auto& [name, picture, textMarks, widthLimit, leftAlone, changes] : cases) {
    const FinishedPicture finished =
        FinishPicture(picture, {.textSwitch = textMarks, .widthLimit = widthLimit}, 1);
    EXPECT_EQ(finished.leftAlone, leftAlone) << name;
    EXPECT_EQ(finished.bytes != picture, changes) << name;
  }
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
