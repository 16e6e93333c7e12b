#include "pictures/finishing.h"

#include <gtest/gtest.h>

#include "platform/disk.h"
#include "platform/settings.h"
#include "tests/pictures/pixels.h"
#include "tests/support/test_folder.h"

namespace vantorel {
namespace {

TEST(Finishing, ItsLookTellsApartWhateverChangesAPicture) {
  const TestFolder folder;
  g_settingsPath = folder.path("dorv_set.ini");
  const auto set = [](TextView key, TextView value) { StoreSetting("下图水印", key, value); };
  const Text mark = folder.path("mark.bmp");
  const auto store = [&](Color color) {
    WriteFile(mark, EncodeBmp(Canvas(60, 30, color).picture()));
  };
  store(0x0000FF);
  Finishing finishing{
      .textSwitch = "文字主图水印", .markSwitch = "主图水印", .title = "毛衣", .middleNumber = 3};
  EXPECT_EQ(LookOf(finishing), "");
  finishing.widthLimit = 800;
  EXPECT_NE(LookOf(finishing), "");

  for (const TextView key : {"开启文字水印", "文字主图水印", "开启图片水印", "主图水印"}) {
    set(key, "是");
  }
  set("文字水印内容左", "A");
  set("水印文件", mark);
  Text last = LookOf(finishing);
  const auto changes = [&] { return std::exchange(last, LookOf(finishing)) != last; };
  const std::pair<TextView, TextView> looks[] = {{"文字水印内容左", "B"},  {"文字水印内容右", "C"},
                                                 {"文字水印内容中", "a"},  {"字体", "宋体"},
                                                 {"字号", "20"},           {"颜色", "255"},
                                                 {"文字左右", "右边"},     {"文字左边", "7"},
                                                 {"文字上下", "底边"},     {"文字顶边", "7"},
                                                 {"水印宽度", "80"},       {"水印高度", "80"},
                                                 {"图片左右", "右边"},     {"左边", "7"},
                                                 {"图片上下", "底边"},     {"顶边", "7"},
                                                 {"水印模式", "b"},        {"图片品质", "80"},
                                                 {"启动水印图过滤", "是"}, {"过滤水印宽", "9"}};
  for (const auto& [key, value] : looks) {
    set(key, value);
    EXPECT_TRUE(changes()) << key;
    EXPECT_FALSE(changes()) << key;
  }
  finishing.middleNumber = 4;
  EXPECT_FALSE(changes());  // the title is shown
  finishing.title = "裤子";
  EXPECT_TRUE(changes());
  set("文字水印内容中", "b");
  EXPECT_TRUE(changes());
  finishing.title = "毛衣";
  EXPECT_FALSE(changes());
  finishing.middleNumber = 5;
  EXPECT_TRUE(changes());

  store(kBlack);
  EXPECT_TRUE(changes());
  const Text copy = folder.path("copy.bmp");
  WriteFile(copy, ReadFile(mark));
  set("水印文件", copy);
  EXPECT_FALSE(changes());

  set("启动水印图过滤", "否");
  EXPECT_TRUE(changes());
  set("过滤水印宽", "10");
  EXPECT_FALSE(changes());
  set("开启图片水印", "否");
  EXPECT_TRUE(changes());
  set("左边", "8");
  EXPECT_FALSE(changes());
}

}  // namespace
}  // namespace vantorel
