#include "shell/exports.h"

#include <gmock/gmock.h>

#include "platform/dialogs.h"
#include "platform/disk.h"
#include "tests/support/opened_things.h"
#include "tests/support/test_folder.h"
#include "tests/support/ui.h"
#include "toolkit/encoding.h"

namespace vantorel {
namespace {

struct ResultWindow : Window {
  ResultWindow() : Window("结果", {500, 300}) {}
  ListView 超级列表框1{this,
                       {0, 0, 500, 300},
                       {{"选"}, {"标题"}, {"价格"}, {"销量"}, {"图片"}},
                       ListView::kWithTicks};
  BalloonTip 气球提示框1{this};
};

class Exports : public testing::Test {
 protected:
  Exports() {
    window.Open();
    window.超级列表框1.AddRow({"1", "红\t裙\r\n", "12.5", "", "a.jpg"});
    window.超级列表框1.AddRow({"2", "=蓝裙", "-8", "30", "b.jpg"});
    window.超级列表框1.AddRow({"3", "鞋子", "99", "1", "c.jpg"});
    AnswerQuestionsWith([this](const Question& question) -> std::vector<Text> {
      asked.push_back(question.text);
      return {question.kind == Question::kSaveFile ? file : Text("确定")};
    });
  }
  ~Exports() override { window.Close(); }

  TestFolder folder;
  Text file = folder.path("结果.xls");
  ResultWindow& window = TheWindow<ResultWindow>();
  std::vector<Text> asked;
  OpenedThings opened;
};

TEST_F(Exports, SelectedRowsBecomeATable) {
  ExportListRows(window.超级列表框1, window.气球提示框1, "结果", &window);
  EXPECT_THAT(asked, testing::ElementsAre("请先选择要导出的内容！"));
  window.超级列表框1.SelectAll();
  ExportListRows(window.超级列表框1, window.气球提示框1, "结果", &window);
  EXPECT_EQ(TextOfUserFile(ReadFile(file)),
            "标题\t价格\t销量\r\n\"红 裙\"\t12.5\t\r\n'=蓝裙\t-8\t30\r\n鞋子\t99\t1");
  EXPECT_THAT(window.气球提示框1.text(), testing::HasSubstr("所选择的3个记录"));
  EXPECT_THAT(opened.addresses, testing::ElementsAre(FileUrl(file)));
}

TEST_F(Exports, TickedCategoriesBecomeLines) {
  ExportCategoryTree(window.超级列表框1, &window);
  EXPECT_THAT(asked, testing::ElementsAre("请先勾选要导出的分类！"));
  window.超级列表框1.SetTicked(0, true);
  window.超级列表框1.SetTicked(2, true);
  ExportCategoryTree(window.超级列表框1, &window);
  EXPECT_EQ(TextOfBytes(ReadFile(file)), "12.5\t红 裙\r\n99\t鞋子");
  EXPECT_EQ(asked.back(), "导出分类成功！");
}

TEST_F(Exports, NothingIsReportedAsWrittenThatWasNot) {
  file = folder.path("none\\结果.xls");
  window.超级列表框1.SelectAll();
  ExportListRows(window.超级列表框1, window.气球提示框1, "结果", &window);
  EXPECT_THAT(asked.back(), testing::HasSubstr("导出失败"));
  EXPECT_TRUE(opened.addresses.empty());
  window.超级列表框1.SetTicked(0, true);
  ExportCategoryTree(window.超级列表框1, &window);
  EXPECT_THAT(asked.back(), testing::HasSubstr("导出失败"));
}

}  // namespace
}  // namespace vantorel
