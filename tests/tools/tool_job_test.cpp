#include "tools/tool_job.h"

#include <gtest/gtest.h>

#include <atomic>
#include <future>

#include "platform/application.h"
#include "tests/support/ui.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

// clang-format off
struct JobWindow : Window {
  JobWindow() : Window("工具", {300, 120}) {}
  EditBox     address{this, {10, 10, 200, 24}};
  Button      start  {this, {10, 40, 90, 28}, "下载"};
  ProgressBar bar    {this, {10, 80, 200, 16}};
  ToolJob job{this, {.disabled = {&address}, .shown = {&bar}, .stop = {&start, "停止", "正在停止"}}};
};
// clang-format on

struct ToolJobTest : testing::Test {
  ToolJobTest() { window.Open(); }
  ~ToolJobTest() override { window.Close(); }

  bool Start(std::function<void()> work) {
    end.reset();
    return window.job.Start(std::move(work), [this](const JobEnd& how) { end = how; });
  }
  void ExpectEnd(JobEnd::How how) {
    ASSERT_TRUE(WaitUntil([this] { return end.has_value(); }));
    EXPECT_EQ(end->how, how);
    EXPECT_TRUE(window.address.enabled() && window.start.enabled());
    EXPECT_FALSE(window.bar.visible());
    EXPECT_EQ(window.start.text(), "下载");
  }

  JobWindow& window = TheWindow<JobWindow>();
  std::optional<JobEnd> end;
};

TEST_F(ToolJobTest, UnitsComeBackHoweverItEnds) {
  Start([] {});
  ExpectEnd(JobEnd::kFinished);

  Start([] { throw JobFailure("连接不上"); });
  ExpectEnd(JobEnd::kFailed);
  EXPECT_EQ(end->reason, "连接不上");

  Start([] { throw std::out_of_range("index"); });
  ExpectEnd(JobEnd::kFailed);

  Start([] { Pause(1h); });
  EXPECT_FALSE(window.address.enabled());
  EXPECT_EQ(window.start.text(), "停止");
  EXPECT_FALSE(Start([] { ADD_FAILURE() << "a second worker"; }));
  window.job.Stop();
  ExpectEnd(JobEnd::kStopped);
}

TEST_F(ToolJobTest, WindingDownFinishesTheItemInHandAndIsForgottenByTheNextRun) {
  std::atomic<bool> whole = false;
  Start([&] {
    PauseUnlessWindingDown(1h);
    Pause(1ms);
    whole = true;
  });
  window.job.WindDown();
  EXPECT_EQ(window.start.text(), "正在停止");
  EXPECT_FALSE(window.start.enabled());
  ExpectEnd(JobEnd::kStopped);
  EXPECT_TRUE(whole);

  Start([] {});
  ExpectEnd(JobEnd::kFinished);
}

TEST_F(ToolJobTest, AJobOfAClosedWindowLeavesTheNextOpeningAlone) {
  std::promise<void> reopened;
  std::atomic<bool> wrote = false;
  Start([&, late = reopened.get_future().share()] {
    late.wait();
    window.address.SetText("旧的");
    wrote = true;
  });
  AskToClose(window);
  window.Open();
  ASSERT_TRUE(Start([] { Pause(1h); }));
  reopened.set_value();
  ASSERT_TRUE(WaitUntil([&] { return wrote.load(); }));
  PauseHandlingEvents(50ms);

  EXPECT_EQ(window.address.text(), "");
  EXPECT_FALSE(window.address.enabled());
  EXPECT_FALSE(end);
}

}  // namespace
}  // namespace vantorel
