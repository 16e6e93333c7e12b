#include "pictures/stitching.h"

#include <gmock/gmock.h>

#include <numeric>

#include "platform/disk.h"
#include "tests/pictures/pixels.h"
#include "tests/support/test_folder.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using testing::ElementsAre;

TEST(Stitching, SlicesAddUpToTheWhole) {
  EXPECT_THAT(EqualSlices(1010, 500), ElementsAre(500, 500, 10));
  EXPECT_THAT(EqualSlices(1000, 500), ElementsAre(500, 500));
  EXPECT_THAT(RandomSlices(40, 50, 200), ElementsAre(40));
  for (int i = 0; i < 200; ++i) {
    const std::vector<int> slices = RandomSlices(300, 50, 200);
    EXPECT_EQ(std::accumulate(slices.begin(), slices.end(), 0), 300);
    for (const int slice : slices) {
      EXPECT_GE(slice, 50);
      EXPECT_LT(slice, slice == slices.back() ? 250 : 201);
    }
  }
}

class LongPictures : public testing::Test {
 protected:
  LongPictures() {
    const struct {
      Text name;
      int height;
      Color color;
    } parts[] = {{"红.bmp", 300, 0x0000FF}, {"绿.bmp", 200, 0x00FF00}};
    int top = 0;
    for (const auto& [name, height, color] : parts) {
      WriteFile(folder.path(name), EncodeBmp(Canvas(60, height / 2, color).picture()));
      picture.parts.push_back({folder.path(name), {0, top, 120, height}});
      top += height;
    }
    picture.parts.push_back({folder.path("none.jpg"), {0, top, 120, 40}});
    picture.width = 120;
    picture.height = top + 40;
    files = {.stem = folder.path("out\\20240305080709-3"),
             .digits = 2,
             .jpeg = {.quality = 95},
             .pageWidth = "120",
             .pageHeight = "540"};
    CreateFolder(folder.path("out"));
  }

  TestFolder folder;
  LongPicture picture;
  LongPictureFiles files;
};

TEST_F(LongPictures, AreSavedAsSlicesWithAPageThatShowsThem) {
  const LongPictureFaults faults = SaveLongPicture(picture, {250, 250, 40}, files);
  ASSERT_EQ(faults.files, 0);
  EXPECT_EQ(faults.parts, 1);  // none.jpg
  EXPECT_THAT(ListFiles(folder.path("out")),
              ElementsAre("20240305080709-3.html", "20240305080709-3_01.jpg",
                          "20240305080709-3_02.jpg", "20240305080709-3_03.jpg"));
  const Picture second = Picture::Read(files.stem + "_02.jpg");
  EXPECT_EQ(second.width(), 120);
  EXPECT_EQ(second.height(), 250);
  const Pixels pixels(second);
  EXPECT_GT(pixels.at(60, 40) & 0xFF, 240u);                                       // still red
  EXPECT_GT(pixels.at(60, 60) >> 8 & 0xFF, 240u);                                  // green
  EXPECT_GT(Pixels(Picture::Read(files.stem + "_03.jpg")).at(60, 20), 0xF0F0F0u);  // nothing

  const Text page = TextOfBytes(ReadFile(files.stem + ".html"));
  EXPECT_THAT(
      Pieces(page, "<img src=\"", "\" "),
      ElementsAre("20240305080709-3_01.jpg", "20240305080709-3_02.jpg", "20240305080709-3_03.jpg"));
  EXPECT_TRUE(Contains(page, "width=\"120\" height=\"540\" border=\"0\""));
  EXPECT_TRUE(Contains(page, "<title>Corvasse长图拼接切图</title>\r\n"));
}

TEST_F(LongPictures, AreSavedInOnePieceAndSayWhatFailed) {
  EXPECT_EQ(SaveLongPicture(picture, {}, files).files, 0);
  EXPECT_THAT(ListFiles(folder.path("out")), ElementsAre("20240305080709-3.jpg"));
  EXPECT_EQ(Picture::Read(files.stem + ".jpg").height(), 540);
  files.stem = folder.path("gone\\1");
  EXPECT_EQ(SaveLongPicture(picture, {}, files).files, 1);
  EXPECT_EQ(SaveLongPicture(picture, {500, 40}, files).files, 3);
}

}  // namespace
}  // namespace vantorel
