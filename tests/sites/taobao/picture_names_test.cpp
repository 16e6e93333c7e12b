#include "batch/picture_names.h"

#include "tests/support/batch/started_batch.h"

namespace vantorel {
namespace {

class PictureNames : public StartedBatch {};

TEST_F(PictureNames, FollowTheSettings) {
  const PictureTitles titles{.idOrDate = "123", .title = "红裙", .folder = "1_红裙"};
  const struct {
    Text settings, name;
  } kRows[] = {
      {"", "5.jpg"},
      {"tt1a=是", "123_5.jpg"},
      {"tt1b=是\r\ntt2=a", "5_红裙.jpg"},
      {"tt1c=是", "1_红裙_5.jpg"},
      {"tt1b=是\r\nxx19=是", "主图_红裙_5.jpg"},
      {"tt1d=是\r\nxx19=是\r\ntt2=a", "5_主图.jpg"},  // tells the kind already
      {"tt1b=是\r\n智能分类保存=否", "O1a.png"},
      {"tt1d=是\r\n智能分类保存=否\r\nxx19=是", "主图_O1a.png"},
  };
  for (const auto& row : kRows) {
    Open(row.settings);
    EXPECT_EQ(PictureFileName(titles, Kind::kMain, "http://a.com/i1/O1a.png", 5, ".jpg"), row.name)
        << row.settings;
  }
}

TEST_F(PictureNames, OfAddressesStayPicturesInTheirFolder) {
  EXPECT_EQ(OwnPictureName("http://a.com/1.jpg/..\\x:y.exe"), "xy.exe.jpg");
  EXPECT_EQ(OwnPictureName("http://a.com/tfs/TB1"), "TB1.jpg");
}

}  // namespace
}  // namespace vantorel
