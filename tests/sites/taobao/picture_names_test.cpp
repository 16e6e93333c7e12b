#include "item/picture_names.h"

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

TEST_F(PictureNames, OfSkusTellTheirValue) {
  const PictureTitles titles{.idOrDate = "123", .title = "红裙", .folder = ""};
  const struct {
    Text settings, value, name;
  } kRows[] = {
      {"tt1a=是", "白色", "123_白色_3.jpg"},
      {"tt1b=是\r\ntt2=a", "白色", "3_红裙_白色.jpg"},
      {"tt1c=是", "白色", "白色_3.jpg"},  // the folder's name stays out of file names
      {"tt1a=是\r\nxx41=是", "白色", "123_白色.jpg"},
      {"tt1d=是\r\nxx19=是\r\ntt2=a", "白色", "3_属性图_白色.jpg"},
      {"tt1a=是\r\nxx19=是\r\ntt2=a", "白色", "属性图_3_123_白色.jpg"},
      {"xx41=是\r\nxx19=是", "白色", "属性图_白色.jpg"},
      {"", "", "_3.jpg"},
      {"xx41=是", "", "_3.jpg"},  // never the bare ending
      {"智能分类保存=否\r\nxx19=是", "白色", "O1a.png"},
  };
  for (const auto& row : kRows) {
    Open(row.settings);
    const Text address = row.name == "O1a.png" ? "http://a.com/O1a.png" : "http://a.com/O1a.jpg";
    EXPECT_EQ(SkuPictureFileName(titles, address, row.value, 3), row.name) << row.settings;
  }
}

TEST_F(PictureNames, OfDescriptionsTellThePosition) {
  const PictureTitles titles{.idOrDate = "123", .title = "细节图解", .folder = "1_红裙"};
  const struct {
    Text settings;
    int position;
    Text name;
  } kRows[] = {
      {"", 1, "A0.jpg"},
      {"", 20, "B9.jpg"},
      {"", 270, "[9.jpg"},
      {"", 271, "AA0.jpg"},
      {"", 540, "BA9.jpg"},
      {"tt1a=是", 11, "123_B0_7.jpg"},
      {"tt1a=是\r\ntt2=a\r\nxx19=是", 11, "细节图_7_123_B0.jpg"},
      {"tt1b=是\r\nxx19=是", 1, "细节图解_A0_7.jpg"},  // tells the kind already
      {"tt1a=是\r\nxx28=是", 11, "111_红裙.jpg"},
      {"tt1d=是\r\nxx28=是", 2, "细节图_21_红裙.jpg"},
      {"智能分类保存=否\r\nxx19=是", 2, "细节图_O1.jpg"},
  };
  for (const auto& row : kRows) {
    Open(row.settings);
    EXPECT_EQ(DetailPictureFileName(titles, "http://a.com/O1.jpg", row.position, 7), row.name)
        << row.settings;
  }
}

TEST_F(PictureNames, ForPhonesTellTheItem) {
  const struct {
    Text settings, name;
  } kRows[] = {
      {"导出CSV数据包=否", "7.jpg"},
      {"导出CSV数据包=是", "789012_7.jpg"},
      {"导出CSV数据包=是\r\ntt1c=是", "7.jpg"},
      {"导出CSV数据包=是\r\ntt1b=是\r\nxx19=是", "手机详情页_红裙_7.jpg"},
      {"智能分类保存=否", "003_523456789012.jpg"},
  };
  for (const auto& row : kRows) {
    Open(row.settings);
    const Text name =
        MobilePictureFileName({.title = "红裙"}, "http://a.com/1.jpg", "523456789012", "003", 7);
    EXPECT_EQ(name, row.name) << row.settings;
  }
}

TEST_F(PictureNames, OfAddressesStayPicturesInTheirFolder) {
  EXPECT_EQ(OwnPictureName("http://a.com/1.jpg/..\\x:y.exe"), "xy.exe.jpg");
  EXPECT_EQ(OwnPictureName("http://a.com/tfs/TB1"), "TB1.jpg");
}

}  // namespace
}  // namespace vantorel
