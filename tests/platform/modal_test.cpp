// Windows above windows: who may be used, and who closes with whom.
#include <gtest/gtest.h>

#include "platform/application.h"
#include "tests/support/ui.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

// Offers one button that counts its clicks and then runs next, so a test can tell a click that was
// blocked (clicks stays as it was) from one that arrived.
struct SmallWindow : Window {
  explicit SmallWindow(TextView caption) : Window(caption, {200, 120}) {
    按钮.onClick = [this] {
      // Counted before next runs, because next may open a modal window and come back only after
      // that has closed.
      ++clicks;
      if (next) next();
    };
  }
  Button 按钮{this, {20, 20, 80, 28}, "确定"};
  int clicks = 0;
  std::function<void()> next;
};

TEST(ModalWindow, BlocksTheOthersUntilItCloses) {
  SmallWindow main("主窗口"), tool("工具"), settings("设置"), login("登录");
  main.Open();
  main.next = [&] { tool.OpenModal(); };
  tool.next = [&] { settings.OpenModal(&tool); };
  bool returned = false;
  // Handed over before the click on main further down, since that click does not come back until
  // tool has closed.
  WhenOpen(tool, [&] {
    Click(main.按钮);
    // The one click is that which opened tool. The click just above added nothing.
    EXPECT_EQ(main.clicks, 1);
    AskToClose(main);
    EXPECT_TRUE(main.isOpen());
    // Hidden while the tool is minimised, it is still blocked when it comes back.
    main.SetVisible(false);
    main.SetVisible(true);
    Click(main.按钮);
    EXPECT_EQ(main.clicks, 1);
    // A login that the tool's job needs meanwhile can be used, also when the main window has it.
    login.Open(&main);
    Click(login.按钮);
    EXPECT_EQ(login.clicks, 1);
    WhenOpen(settings, [&] {
      Click(tool.按钮);
      Click(login.按钮);
      // One click each from before settings opened. The two clicks just above were blocked, or the
      // sum would be 4.
      EXPECT_EQ(tool.clicks + login.clicks, 2);
      Click(settings.按钮);
      AskToClose(settings);
    });
    Click(tool.按钮);
    EXPECT_FALSE(settings.isOpen());
    EXPECT_EQ(settings.clicks, 1);
    tool.Close();
  });
  // The copy in open is taken before main.next is replaced. Calling main.next in here instead
  // would call itself without end.
  main.next = [&, open = main.next] {
    open();
    returned = true;
  };
  Click(main.按钮);
  EXPECT_TRUE(returned);
  Click(login.按钮);
  EXPECT_EQ(login.clicks, 2);
  // Without this the last click would open tool again instead of only being counted.
  main.next = nullptr;
  Click(main.按钮);
  EXPECT_EQ(main.clicks, 2);
}

TEST(ModalWindow, MayBeOpenedByAJobWhichWaits) {
  SmallWindow main("主窗口"), prompt("提示");
  main.Open();
  // Atomic, as the job's thread writes them while the test's thread reads them.
  std::atomic<bool> answered = false, wentOn = false;
  Worker job = Worker::Start([&] {
    prompt.OpenModal(&main);
    answered = true;
    // Nobody answers this second prompt. The request to stop has to close it and end the job
    // without reaching the next line.
    prompt.OpenModal(&main);
    wentOn = true;
  });
  ASSERT_TRUE(WaitUntil([&] { return prompt.isOpen(); }));
  Click(main.按钮);
  EXPECT_EQ(main.clicks, 0);
  EXPECT_FALSE(answered);
  prompt.Close();
  ASSERT_TRUE(WaitUntil([&] { return answered && prompt.isOpen(); }));
  job.RequestStop();
  EXPECT_TRUE(WaitUntil([&] { return !prompt.isOpen(); }));
  EXPECT_TRUE(job.WaitForEnd(10s));
  EXPECT_FALSE(wentOn);
}

TEST(Window, TakesItsOwnWindowsAndJobsWithIt) {
  SmallWindow main("主窗口"), tool("工具"), other("别的");
  Text ended;
  for (SmallWindow* window : {&main, &tool, &other}) {
    window->onDestroy = [&, window] { ended += window->caption() + " "; };
  }
  main.Open();
  tool.Open(&main);
  other.Open();
  const Worker job = tool.StartJob([] { Pause(1h); });
  const Worker others = other.StartJob([] { Pause(1h); });
  // Refuses when asked to close, so tool and its job outlive AskToClose, but not the closing of
  // their owner.
  tool.onMayClose = [] { return false; };
  AskToClose(tool);
  EXPECT_TRUE(job.running());
  main.Close();
  // The owned window goes first and its owner after it, while other, which has no owner, stays
  // open.
  EXPECT_EQ(ended, "工具 主窗口 ");
  EXPECT_TRUE(job.WaitForEnd(10s));
  EXPECT_TRUE(others.running());
  EXPECT_FALSE(tool.StartJob([] {}).running());
}

}  // namespace
}  // namespace vantorel
