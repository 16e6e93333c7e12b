// The units that tool windows need: growing, dates, long logs.
#include <gtest/gtest.h>

#include "platform/application.h"
#include "tests/support/ui.h"

namespace vantorel {
namespace {

struct GrowingWindow : Window {
  GrowingWindow() : Window("工具", {400, 300}, Border::kResizable) {
    Grow(kWidens | kHeightens, {&log});
    Grow({.left = 50, .top = 100}, {&day});
  }
  // clang-format off
  EditBox    log   {this, {10, 10, 380, 200}, Lines::kMany};
  DatePicker day   {this, {10, 220, 120, 24}};
  StatusBar  status{this, {{"左", 200}, {"右"}}};
  // clang-format on
};

TEST(GrowingUnits, FollowTheirWindowAndBeginAnewWithIt) {
  GrowingWindow window;
  window.Open();
  window.SetPlace({0, 0, 600, 400});
  EXPECT_EQ(window.log.place(), (Place{10, 10, 580, 300}));
  EXPECT_EQ(window.day.place(), (Place{110, 320, 120, 24}));
  EXPECT_EQ(window.status.place(), (Place{0, 400 - StatusBar::kHeight, 600, StatusBar::kHeight}));
  window.Close();
  window.Open();
  EXPECT_EQ(window.log.place(), (Place{10, 10, 380, 200}));
}

TEST(DatePicker, CountsOnOverTheYearsEndAndFollowsTheKeys) {
  GrowingWindow window;
  window.Open();
  window.day.SetDate({2020, 0, 32});
  EXPECT_EQ(window.day.date(), (DateTime{2020, 1, 1}));
  window.day.Focus();
  Press(window, "Up");
  EXPECT_EQ(window.day.date(), (DateTime{2021, 1, 1}));
}

TEST(EditBox, ShowsEveryLineThatAWorkerAppendsOnce) {
  GrowingWindow window;
  window.Open();
  Text expected;
  const Worker worker = window.StartJob([&] {
    for (int line = 0; line < 50'000; ++line) {
      if (line == 100) window.log.SetText(expected = "从头\r\n");
      const Text link = "http://item.example.com/item.htm?id=" + NumberText(line) + "\r\n";
      window.log.Append(link);
      expected += link;
      if (line % 1000 == 50) Pause(std::chrono::milliseconds(5));
    }
  });
  ASSERT_TRUE(WaitUntil([&] { return !worker.running(); }, std::chrono::seconds(60)));
  Type(window.log, "x");  // the box takes over what its widget holds
  EXPECT_TRUE(window.log.text() == expected + "x");
}

}  // namespace
}  // namespace vantorel
