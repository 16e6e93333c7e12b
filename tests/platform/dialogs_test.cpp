#include "platform/dialogs.h"

#include <gmock/gmock.h>

#include <QApplication>
#include <QLabel>
#include <QLineEdit>
#include <QMessageBox>
#include <QPushButton>
#include <QTest>
#include <QTimer>
#include <deque>

#include "platform/application.h"
#include "platform/disk.h"
#include "platform/qt_text.h"
#include "platform/window.h"
#include "tests/support/test_folder.h"
#include "tests/support/ui.h"

namespace vantorel {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

QWidget* Box() { return QApplication::activeModalWidget(); }

// What the user does in the boxes that come, one after another. The window thread is inside of
// each box until it closes.
class User : public QTimer {
 public:
  explicit User(std::deque<std::function<void()>> steps) : steps_(std::move(steps)) {
    callOnTimeout([this] {
      if (!Box() || steps_.empty()) return;
      const auto step = std::move(steps_.front());
      steps_.pop_front();
      step();
    });
    start(1);
  }

 private:
  std::deque<std::function<void()>> steps_;
};

void PressButton(TextView caption) {
  for (QPushButton* button : Box()->findChildren<QPushButton*>())
    if (TextOfQt(button->text()) == caption) return button->click();
  ADD_FAILURE() << "no such button: " << caption;
}

void EnterName(TextView name, Qt::Key key = Qt::Key_Return) {
  auto* const box = Box()->findChild<QLineEdit*>();
  box->setText(QtText(name));
  QTest::keyClick(box, key);
}

TEST(Dialogs, AWorkerWaitsForTheAnswer) {
  std::atomic<int> answers = 0;
  Worker worker = Worker::Start([&] {
    if (AskYesNo("<b>要</b>吗？", "恭喜")) ++answers;
    if (!AskYesNo("已经有这么多了，还要再来一些吗？", "问")) ++answers;
    ShowMessage("好了");
    ++answers;
  });
  User user({[&] {
               EXPECT_EQ(TextOfQt(Box()->windowTitle()), "恭喜");
               EXPECT_EQ(qobject_cast<QMessageBox*>(Box())->textFormat(), Qt::PlainText);
               EXPECT_EQ(answers, 0);
               PressButton("是");
             },
             [&] {
               const auto* const text =
                   Box()->findChild<QLabel*>(QStringLiteral("qt_msgbox_label"));
               EXPECT_GE(text->width(), text->sizeHint().width());  // not cut off
               QTest::keyClick(Box(), Qt::Key_Escape);
             },
             [&] { PressButton("确定"); }});
  EXPECT_TRUE(WaitUntil([&] { return !worker.running(); }));
  EXPECT_EQ(answers, 3);
}

TEST(Dialogs, TheBoxOfAStoppedWorkerCloses) {
  const std::function<void()> questions[] = {
      [] { ShowMessage("问"); }, [] { ChooseFileToOpen({}); }, [] { BrowseForFolder(""); }};
  for (const auto& ask : questions) {
    std::atomic<bool> wentOn = false;
    Worker worker = Worker::Start([&] {
      ask();
      wentOn = true;
    });
    User user({[&] { worker.RequestStop(); }});
    EXPECT_TRUE(WaitUntil([&] { return !worker.running(); }));
    EXPECT_FALSE(Box());
    EXPECT_FALSE(wentOn);
  }
}

TEST(Dialogs, ABoxClosesWithTheWindowBelow) {
  struct Owner : Window {
    Owner() : Window("窗口", {200, 100}) {}
    Button button{this, {0, 0, 100, 30}, "清空"};
    ColorBox color{this, {0, 30, 100, 30}};
  } owner;
  int asked = 0;
  owner.button.onClick = [&] {
    ++asked;
    EXPECT_FALSE(AskYesNo("要吗？", {}, &owner));
  };
  for (const Unit* opens : std::initializer_list<Unit*>{&owner.button, &owner.color}) {
    owner.Open();
    User user({[&] { owner.Close(); }});
    Click(*opens);
    EXPECT_FALSE(Box());
  }
  EXPECT_EQ(asked, 1);
}

TEST(Dialogs, FilesAreChosenWhereTheProgramSays) {
  TestFolder folder;
  const Text base = PathText(folder.native());
  for (const Text name : {"图1.JPG", "图2.png", "说明.txt"}) WriteFile(folder.path(name), "x");
  User user({[] { EnterName("导出"); }, [] { EnterName("\"图1.JPG\" \"图2.png\""); },
             [] { EnterName(""); }, [] { EnterName("图1.JPG", Qt::Key_Escape); }});
  EXPECT_EQ(ChooseFileToSave({.filter = "文本|*.txt", .folder = folder.path(), .extension = "txt"}),
            base + "/导出.txt");
  EXPECT_THAT(ChooseFilesToOpen({.filter = "图片|*.jpg;*.png", .folder = folder.path()}),
              ElementsAre(base + "/图1.JPG", base + "/图2.png"));
  EXPECT_EQ(BrowseForFolder(folder.path()), base);
  EXPECT_THAT(ChooseFilesToOpen({.folder = folder.path()}), IsEmpty());
}

}  // namespace
}  // namespace vantorel
