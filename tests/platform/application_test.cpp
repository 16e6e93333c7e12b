// The program as a whole: each case is a run of its own, in a copy of this test program.
#include "platform/application.h"

#include <gtest/gtest.h>
#include <sys/wait.h>

#include <QCoreApplication>
#include <array>
#include <cstdio>
#include <filesystem>

#include "tests/platform/sample_window.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

struct Outcome {
  int exitCode;
  std::string said;
};

Outcome RunAgain(const std::string& environment, const std::string& arguments) {
  const std::string program = std::filesystem::read_symlink("/proc/self/exe").string();
  FILE* const run = popen((environment + " '" + program + "' " + arguments + " 2>&1").c_str(), "r");
  Outcome outcome;
  std::array<char, 4096> part;
  while (const size_t size = fread(part.data(), 1, part.size(), run)) {
    outcome.said.append(part.data(), size);
  }
  outcome.exitCode = WEXITSTATUS(pclose(run));
  return outcome;
}

TEST(Application, SaysInOneLineThatThereIsNoDisplay) {
  for (const char* environment : {"env -u DISPLAY -u WAYLAND_DISPLAY QT_QPA_PLATFORM=xcb",
                                  "env DISPLAY=:4711 QT_QPA_PLATFORM=xcb"}) {
    const Outcome outcome = RunAgain(environment, "--gtest_list_tests");
    EXPECT_EQ(outcome.exitCode, 1);
    EXPECT_EQ(outcome.said, "Vantorel opens windows and found no display to open them on.\n");
  }
}

TEST(Application, EndsWhileJobsRun) {
  constexpr char kInside[] = "VANTOREL_TEST_INSIDE";
  if (!std::getenv(kInside)) {
    const auto begin = std::chrono::steady_clock::now();
    const Outcome outcome = RunAgain(std::string("env ") + kInside + "=1",
                                     "--gtest_filter=Application.EndsWhileJobsRun");
    EXPECT_EQ(outcome.exitCode, 0) << outcome.said;
    EXPECT_LT(std::chrono::steady_clock::now() - begin, 10s);
    return;
  }
  // What is open and busy here is the program's to end.
  auto& window = TheWindow<SampleWindow>();
  window.onMayClose = [] { return false; };
  window.Open();
  for (int i = 0; i < 8; ++i) {
    Worker::Start([&] {
      for (;;) window.编辑框1.Change([](const Text& text) { return text.substr(0, 100) + "\r\n"; });
    });
    Worker::Start([&] {
      struct Late {
        SampleWindow& window;
        ~Late() { window.标签2.SetText("已停止下载！"); }
      } late{window};
      Pause(1h);
    });
    window.StartJob([] { PauseHandlingEvents(1h); });
  }
  Worker::Start([&] { TheWindow<SampleWindow>().OpenModal(); });
  Worker::Start([] {
    Pause(100ms);
    PostToWindowThread(&QCoreApplication::quit);  // the user logs out
  });
  EXPECT_EQ(Application::Run(), 0);
  EXPECT_FALSE(window.isOpen());
}

}  // namespace
}  // namespace vantorel
