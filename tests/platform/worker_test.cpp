#include "platform/worker.h"

#include <gtest/gtest.h>

#include <atomic>

namespace vantorel {
namespace {

using namespace std::chrono_literals;

TEST(Worker, LeavesAPauseAtOnceWhenAskedToEnd) {
  std::atomic<bool> unwound = false, wentOn = false;
  Answer<bool> started;
  Worker worker = Worker::Start([&, started]() mutable {
    struct Guard {
      std::atomic<bool>& unwound;
      ~Guard() { unwound = true; }
    } guard{unwound};
    started.Give(true);
    Pause(1h);
    wentOn = true;
  });
  ASSERT_TRUE(started.Wait(10s));
  EXPECT_TRUE(worker.running());
  worker.RequestStop();
  EXPECT_TRUE(worker.WaitForEnd(10s));
  EXPECT_TRUE(unwound);
  EXPECT_FALSE(wentOn);
}

TEST(Worker, ARequestEndsAnsweredClosedOrWhenTheTimeIsOver) {
  Answer<int> answered, closed, late;
  Worker::Start([=]() mutable {
    answered.Give(7);
    answered.Give(8);
    closed.Close();
    closed.Give(9);
  });
  EXPECT_EQ(answered.Wait(10s), 7);
  EXPECT_EQ(closed.Wait(10s), std::nullopt);
  EXPECT_EQ(late.Wait(1ms), std::nullopt);
}

TEST(Worker, TheEndOfTheProgramStopsEveryJobAndStartsNone) {
  for (int i = 0; i < 20; ++i) Worker::Start([] { Pause(1h); });
  EXPECT_TRUE(StopAllWorkers(10s));
  EXPECT_FALSE(Worker::Start([] { Pause(1h); }).running());
}

}  // namespace
}  // namespace vantorel
