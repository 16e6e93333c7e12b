// Units while jobs and the user work on them at the same time.
#include <gtest/gtest.h>

#include <atomic>

#include "platform/application.h"
#include "tests/platform/sample_window.h"
#include "tests/support/ui.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

// Everything that a job may do with a window, over and over until it is stopped.
void UseEveryUnit(SampleWindow& window, int seed) {
  for (int i = seed;; ++i) {
    ThrowIfStopped();
    const Text number = NumberText(i);
    window.标签2.SetText("正在下载 " + number);
    window.标签2.SetVisible(i % 7 != 0);
    window.编辑框1.Change(
        [&](const Text& text) { return text.size() > 2000 ? number : text + "\r\n" + number; });
    window.编辑框1.Append(number);
    window.编辑框2.SetText(window.编辑框1.selectedText());
    window.超级编辑框1.SetText("https://www.taobao.com/" + number);
    window.选择框1.SetChecked(!window.选择框1.checked());
    window.单选框2.SetChecked(i % 2);
    window.组合框1.SetItems({"加", "减", number});
    window.组合框1.ChooseText(number);
    window.滑块条1.SetPosition(i % 100);
    window.横向滚动条1.SetRange({.most = i % 500 + 1});
    window.进度条1.SetPosition(window.滑块条1.position());
    window.颜色选择器1.SetColor(Color(i) & 0xFFFFFF);
    window.图片框1.SetPicture(window.图片框1.picture());
    window.透明标签1.MoveTo(i % 200, i % 150);
    window.透明标签1.SetFont({.size = 9 + i % 20});
    const int row = window.超级列表框1.AddRow({number, "12", "小店"});
    window.超级列表框1.SetTicked(row, true);
    window.超级列表框1.SetCell(row / 2, 1, window.超级列表框1.cell(row, 0));
    window.超级列表框1.SetCurrent(row / 3);
    window.超级列表框1.SetSelected(row / 2, true);
    window.超级列表框1.ShowRow(row);
    window.超级列表框1.SetColumnTitle(1, number);
    if (row > 200) window.超级列表框1.RemoveRow(window.超级列表框1.current());
    if (row > 300) window.超级列表框1.Clear();
    window.时钟1.SetInterval(i % 3);
    window.旧模式.SetChecked(i % 2);
    window.托盘.Show(number);
    window.气球提示框1.ShowInMiddle(number);
    window.按钮1.SetEnabled(window.按钮1.place().width > 0);
    window.SetCaption(window.编辑框2.text());
  }
}

TEST(WindowThreads, JobsUseUnitsWhileTheWindowClosesAndOpens) {
  auto& window = TheWindow<SampleWindow>();
  std::vector<Worker> jobs;
  for (int i = 0; i < 8; ++i) {
    jobs.push_back(Worker::Start([&window, i] { UseEveryUnit(window, i * 1000); }));
  }
  for (int i = 0; i < 10; ++i) {
    window.Open();
    EXPECT_EQ(window.按钮2.text(), "立即下载");
    Click(window.选择框2);
    Type(window.编辑框1, "字");
    PauseHandlingEvents(30ms);
    window.Close();
    EXPECT_EQ(window.编辑框2.text(), "12.5");
    EXPECT_EQ(window.超级列表框1.rowCount(), 0);
  }
  for (Worker& job : jobs) job.RequestStop();
  for (Worker& job : jobs) EXPECT_TRUE(job.WaitForEnd(20s));
}

TEST(WindowThreads, NothingIsLostWhenAJobEditsWhatTheUserTypesInto) {
  SampleWindow window;
  window.编辑框1.onChange = [] {};
  window.Open();
  window.编辑框1.SetText("");
  constexpr int kTimes = 300;
  std::vector<Worker> jobs;
  for (int i = 0; i < 2; ++i) {
    jobs.push_back(Worker::Start([&] {
      for (int i = 0; i < kTimes; ++i) {
        window.编辑框1.Change([](const Text& text) { return "行" + text; });
        window.编辑框1.Append("尾");
      }
    }));
  }
  int typed = 0;
  while (!WaitUntil([&] { return !jobs[0].running() && !jobs[1].running(); }, 1ms)) {
    Type(window.编辑框1, "字");
    ++typed;
  }
  const auto count = [&](TextView character) {
    int found = 0;
    const Text text = window.编辑框1.text();
    for (size_t i = 0; i + 1 < text.size(); i += 2) {
      found += TextView(text).substr(i, 2) == character;
    }
    return found;
  };
  EXPECT_EQ(count("行"), 2 * kTimes);
  EXPECT_EQ(count("尾"), 2 * kTimes);
  EXPECT_EQ(count("字"), typed);
}

TEST(WindowThreads, AJobThatReportsWithoutAPauseCostsTheWindowLittle) {
  SampleWindow window;
  int shown = 0;
  window.编辑框2.onChange = [&] { ++shown; };
  window.Open();
  const Text page(100000, 'x');
  const Worker job = Worker::Start([&] {
    for (int i = 1; i <= 20000; ++i) {
      window.编辑框2.SetText(NumberText(i));
      if (i % 100 == 0) window.编辑框1.SetText(page + NumberText(i));
    }
  });
  EXPECT_TRUE(WaitUntil([&] { return !job.running(); }, 20s));
  WaitUntil([] { return false; }, 50ms);
  EXPECT_EQ(window.编辑框2.text(), "20000");
  EXPECT_GE(shown, 1);
  EXPECT_LT(shown, 500);
}

}  // namespace
}  // namespace vantorel
