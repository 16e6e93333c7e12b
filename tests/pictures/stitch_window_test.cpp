#include "pictures/stitch_window.h"

#include <gmock/gmock.h>

#include "pictures/picture_files.h"
#include "pictures/stitch_picture_window.h"
#include "platform/dialogs.h"
#include "platform/disk.h"
#include "platform/settings.h"
#include "tests/pictures/pixels.h"
#include "tests/support/test_folder.h"
#include "tests/support/ui.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using testing::ElementsAre;

class StitchWindow : public testing::Test {
 protected:
  StitchWindow() {
    g_settingsPath = folder.path("dorv_set.ini");
    StoreSetting("长图设置", "saveurl", folder.path("out"));
    StoreSetting("长图设置", "x2", "是");
    CreateFolder(folder.path("out"));
    AnswerQuestionsWith([this](const Question& question) {
      asked.push_back(question.text);
      return question.kind == Question::kOpenFiles ? chosen : std::vector<Text>{"否"};
    });
    window.Open();
  }
  void Add(TextView name, int width, int height) {
    chosen.push_back(folder.path(name));
    WriteFile(chosen.back(), EncodeBmp(Canvas(width, height, kBlack).picture()));
  }
  std::vector<Text> Column(int column) const {
    std::vector<Text> cells;
    for (int row = 0; row < window.超级列表框1.rowCount(); ++row) {
      cells.push_back(window.超级列表框1.cell(row, column));
    }
    return cells;
  }

  TestFolder folder;
  std::vector<Text> chosen, asked;
  ImageStitchWindow& window = TheWindow<ImageStitchWindow>();
};

TEST_F(StitchWindow, JoinsOrdersAndSavesPictures) {
  Add("大.bmp", 1500, 1000);
  Add("小.bmp", 300, 200);
  chosen.push_back(folder.path("坏.jpg"));
  WriteFile(chosen.back(), TextView("<html>"));
  Click(window.按钮2);
  EXPECT_THAT(Column(ImageStitchWindow::kName), ElementsAre("大.bmp", "小.bmp", "坏.jpg"));
  EXPECT_THAT(Column(ImageStitchWindow::kWidth), ElementsAre("750", "750", "0"));
  EXPECT_THAT(Column(ImageStitchWindow::kHeight), ElementsAre("500", "500", "0"));
  EXPECT_EQ(window.编辑框2.text(), "1000");
  EXPECT_EQ(window.编辑框4.text(), "500");

  ClickRow(window.超级列表框1, 0);
  Click(window.按钮6);  // the first stays where it is
  Click(window.按钮7);
  EXPECT_THAT(Column(ImageStitchWindow::kName), ElementsAre("小.bmp", "大.bmp", "坏.jpg"));
  EXPECT_EQ(window.超级列表框1.current(), 1);

  auto& single = TheWindow<StitchPictureSettingsWindow>();
  WhenOpen(single, [&] {
    TypeAnew(single.编辑框4, "10");
    Click(single.按钮1);
  });
  DoubleClickRow(window.超级列表框1, 1);
  EXPECT_EQ(window.编辑框2.text(), "1010");
  EXPECT_TRUE(WaitUntil([&] { return window.画板1.picture().height() == 1010; }));

  Click(window.按钮5);
  EXPECT_TRUE(WaitUntil([&] { return window.按钮5.enabled(); }));
  EXPECT_THAT(asked.back(), testing::HasSubstr("保存成功！"));
  const std::vector<Text> files = ListFiles(folder.path("out"));
  ASSERT_EQ(files.size(), 4u);
  EXPECT_TRUE(EndsWith(files[0], "-3.html"));
  EXPECT_TRUE(EndsWith(files[3], "-3_03.jpg"));
  EXPECT_EQ(GetImageSize(folder.path("out\\" + files[3])).height, 10);
}

TEST_F(StitchWindow, CorrectsRandomSlicesAndFinishesWhatItHasBegunToSave) {
  const Text out = window.编辑框3.text();
  TypeAnew(window.编辑框3, folder.path("gone"));
  Click(window.按钮5);
  EXPECT_THAT(asked, testing::Contains(Text("保存的位置不存在！")));
  TypeAnew(window.编辑框3, out);

  Add("图.bmp", 750, 300);
  Click(window.按钮2);
  Click(window.单选框4);
  TypeAnew(window.编辑框5, "0");
  TypeAnew(window.编辑框6, "5000");
  Click(window.按钮5);
  EXPECT_EQ(window.编辑框5.text(), "1");
  EXPECT_EQ(window.编辑框6.text(), "300");
  window.Close();
  EXPECT_TRUE(WaitUntil([&] { return Contains(asked.back(), "保存成功！"); }));
  EXPECT_TRUE(EndsWith(ListFiles(out)[0], "-1.html"));
}

TEST_F(StitchWindow, RemembersItsSettingsButNotAnEmptyCanvas) {
  EXPECT_EQ(window.编辑框2.text(), "220");
  EXPECT_EQ(window.编辑框4.text(), "500");
  ChooseItem(window.组合框1, "790×600");
  EXPECT_FALSE(window.选择框2.checked());
  EXPECT_EQ(window.画板1.place().width, 750);  // until it is confirmed
  Click(window.按钮1);
  EXPECT_EQ(window.画板1.place().width, 790);
  Click(window.单选框1);
  window.Close();
  window.Open();
  EXPECT_EQ(window.编辑框1.text() + "×" + window.编辑框2.text(), "790×600");
  EXPECT_EQ(window.编辑框4.text(), "500");
  EXPECT_TRUE(window.单选框1.checked());
}

}  // namespace
}  // namespace vantorel
