#include "pictures/picture_files.h"

#include <gtest/gtest.h>

#include "platform/disk.h"
#include "platform/settings.h"
#include "tests/pictures/pixels.h"
#include "tests/support/test_folder.h"

namespace vantorel {
namespace {

TEST(PictureFiles, EveryAddressGivesAnEndingThatANameCanHave) {
  const struct {
    Text address, ending;
  } cases[] = {
      {"https://a.com/i/b.png", ".png"},
      {"https://a.com/i/b.JPG", ".JPG"},
      {"https://a.com/i/b.jpg_400x400.jpg_.webp", ".webp"},
      {"https://a.com/i/b.jpeg", ".jpeg"},
      {"https://a.com/i/b.jpg.dpg", ".jpg"},
      {"https://a.com/i/b.SS2", ".jpg"},
      {"https://a.com/i/b", ".jpg"},
      {"https://a.com/i/b.jpg?x=1", ".jpg"},
      {"https://a.com/i/b.png?from=http://c.com/d.html", ".png"},
      {"https://a.com/i/b.png_60x60q90", ".jpg"},
      {"https://mmbiz.com/mmbiz_png/b/640?wx_fmt=jpeg", ".png"},
      {"https://a.com/i?src=b.jpeg&w=1", ".jpg"},
      {"https://a.com/i?src=b.gif&w=1", ".gif"},
      {"https://a.com/v/b.mp4", ".mp4"},
      {"https://a.com/i/b.php", ".jpg"},
      {"https://a.com/i/b.ex:e", ".jpg"},
      {"https://a.com/i/b.\\..", ".jpg"},
      {"png", ".png"},
      {"b.png", ".jpg"},
      {"", ".jpg"},
  };
  for (const auto& [address, ending] : cases) {
    EXPECT_EQ(GetImageExtension(address), ending) << address;
  }
}

TEST(PictureFiles, SizesOfTheUsualKindsAreRead) {
  TestFolder folder;
  const auto copy = [&](TextView name, TextView content) {
    WriteFile(folder.path(name), content);
    return folder.path(name);
  };
  const Text data = PathText(TEST_DATA) + "/";
  const struct {
    Text path;
    int width, height;
  } cases[] = {
      {data + "progressive.jpg", 300, 32},
      {data + "wide.png", 70000, 2},
      {data + "still.gif", 300, 32},
      {data + "still.webp", 300, 32},
      {copy("error.jpg", "<html>404</html>"), 0, 0},
      {copy("cut.jpg", "\xFF\xD8\xFF\xE0"), 0, 0},
      {folder.path("none.jpg"), 0, 0},
  };
  for (const auto& [path, width, height] : cases) {
    const PictureSize size = GetImageSize(path);
    EXPECT_EQ(size.width, width) << path;
    EXPECT_EQ(size.height, height) << path;
  }
}

TEST(PictureFiles, ShrinksInPlaceToTheGivenWidthOrTheOneOfDescriptions) {
  TestFolder folder;
  g_settingsPath = folder.path("dorv_set.ini");
  const Text path = folder.path("图.png");
  const auto shrunk = [&](int width, int from = 1000, int fromHeight = 333) {
    WriteFile(path, EncodeBmp(Canvas(from, fromHeight).picture()));
    ResizeImageToWidth(path, width);
    const PictureSize size = GetImageSize(path);
    return std::pair(size.width, size.height);
  };
  EXPECT_EQ(shrunk(750), std::pair(750, 249));  // 249.75
  EXPECT_TRUE(ReadFile(path).raw().starts_with("\xFF\xD8\xFF"));
  EXPECT_EQ(shrunk(750, 1147, 1147), std::pair(750, 750));
  EXPECT_EQ(shrunk(0, 300, 200), std::pair(300, 200));
  StoreSetting("Vantorel", "nl26", "300");
  EXPECT_EQ(shrunk(0), std::pair(300, 99));
  StoreSetting("Vantorel", "nl26", "0");
  EXPECT_EQ(shrunk(0), std::pair(750, 249));

  const Bytes damaged = BytesOfText("no picture");
  WriteFile(path, damaged);
  ResizeImageToWidth(path, 100);
  EXPECT_EQ(ReadFile(path), damaged);
}

}  // namespace
}  // namespace vantorel
