/*
 * Follows the main window from its start to its end: the size it takes, the search for a newer
 * version, the removal of a replaced program, the save folder, and the ways to close it. Many
 * cases write a settings file by hand, start the window with it, and then look at both the window
 * and the stored values. The file also defines stat() for the whole test program, so that a path
 * can behave like a dead network folder. Work done in the background is awaited with WaitUntil, as
 * its result isn't there when Start() returns.
 */
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include "platform/application.h"
#include "platform/http.h"
#include "platform/save_soon.h"
#include "shell/closing.h"
#include "shell/maker.h"
#include "shell/program_state.h"
#include "shell/review_settings_window.h"
#include "shell/save_folder.h"
#include "shell/version.h"
#include "shell/wishes.h"
#include "tests/shell/started_window.h"

// The system's own, but for a folder whose server has gone.
extern "C" int stat(const char* path, struct stat* found) noexcept {
  // 60 seconds is far beyond the 20 that the test allows, so a start that waited for this call
  // would fail.
  if (strstr(path, "gone-server")) sleep(60);
  // Calling stat() here would call this function again; fstatat with these arguments does the same
  // job.
  return fstatat(AT_FDCWD, path, found, 0);
}

namespace vantorel {
namespace {

class StartAndEnd : public StartedWindow {};

TEST_F(StartAndEnd, TheWindowHasTheStoredSize) {
  const int free = ScreenArea().height;
  // One bad side replaces both. A width of 1000 gives 1073 by the screen's height less 100,
  // although 700 was fine; a height of 400 gives 1073 by 758, although 1200 was fine.
  const struct {
    Text width, height;
    WindowSize shown;
  } cases[] = {
      {"1200", "700", {1200, 700}},
      {"1000", "700", {1073, free - 100}},
      {"1200", "400", {1073, 758}},
      {"", "", {1073, free - 100}},
  };
  for (const auto& [width, height, shown] : cases) {
    StartWith("[Vantorel窗口]\r\n宽度=" + width + "\r\n高度=" + height + "\r\n");
    SaveWhatIsDue();
    EXPECT_EQ(Setting("Vantorel窗口", "宽度"), NumberText(shown.width));
    EXPECT_EQ(Setting("Vantorel窗口", "高度"), NumberText(shown.height));
  }
  window.SetDisplay(Window::Display::kMaximised);
  // A maximised window is stored as a width of -1, which the next start reads back.
  EXPECT_TRUE(WaitUntil([] { return Setting("Vantorel窗口", "宽度") == "-1"; }));
  Start();
  EXPECT_EQ(window.display(), Window::Display::kMaximised);
}

TEST_F(StartAndEnd, ANewerVersionIsOfferedAsTheUserWants) {
  // The reply has two halves, and a half without a dot gets ".0", so "2 3" becomes 2.0.3.0. A
  // newer version sets the offer timer to 2000, or with dd4 the fetch timer to 500, or with dd5
  // neither. The running version, an older one and a reply that is no version set neither.
  const struct {
    Text reply, mode;
    Text newest;
    int offer, fetch;
  } cases[] = {
      {"2.0 2.3", "", "2.0.2.3", 2000, 0},    {"2 3\r\n", "dd4=是", "2.0.3.0", 0, 500},
      {"2.1 1.0", "dd5=是", "2.1.1.0", 0, 0}, {"2.0 2.2", "dd3=是", "2.0.2.2", 0, 0},
      {"1.9 9.9", "dd3=是", "1.9.9.9", 0, 0}, {"<html>busy</html>", "dd3=是", "", 0, 0},
  };
  g_maker.updateSite = "https://maker.example";
  for (const auto& [reply, mode, newest, offer, fetch] : cases) {
    // No reply can produce this text, so its disappearance shows that the answer has been dealt
    // with. It must be set before the start.
    g_latestVersion = "asking";
    AnswerHttpWith([&](const HttpRequest&) {
      return HttpReply{.status = 200, .complete = true, .body = BytesOfText(reply)};
    });
    StartWith("[Vantorel]\r\n" + mode + "\r\n");
    ASSERT_TRUE(WaitUntil([] { return g_latestVersion.get() != "asking"; }));
    EXPECT_EQ(g_latestVersion.get(), newest);
    EXPECT_TRUE(WaitUntil([&] {
      return window.时钟8.interval() == offer && window.时钟9.interval() == fetch;
    })) << reply;
  }
}

TEST_F(StartAndEnd, OnlyAReplacedProgramIsDeleted) {
  const Text program = ProgramFolder() + "\\";
  // What goes is a program directly in the program folder. A text file stays, and so does a
  // program in a folder below or one reached through "..".
  const struct {
    Text file;
    bool stays;
  } cases[] = {
      {program + "VantorelV1.0正式版.exe", false},
      {program + "url.txt", true},
      {program + "other\\Vantorel.exe", true},
      {program + "..\\Vantorel.exe", true},
  };
  CreateFolder(program + "other");
  for (const auto& [file, stays] : cases) {
    WriteFile(file, "x");
    WriteFile(HandOverFile(), file);
    RemoveReplacedProgram();
    EXPECT_EQ(FileExists(file), stays) << file;
    // The note is used up even when the file that it names was left alone.
    EXPECT_FALSE(FileExists(HandOverFile()));
  }
}

TEST_F(StartAndEnd, ATypedSaveFolderIsKept) {
  // Makes ~ stand for the test's own folder.
  setenv("HOME", folder.native().c_str(), 1);
  // Spaces around the path are cut off, a relative path starts at the program folder, and an empty
  // box means the program folder itself.
  const std::pair<Text, Text> cases[] = {
      {"~/pics", ShownPath(folder.path("pics"))},
      {" ~ ", ShownPath(folder.path())},
      {"新款\\夏装", ShownPath(ProgramFolder() + "/新款/夏装")},
      {"", ProgramFolder()},
  };
  Start();
  for (const auto& [typed, meant] : cases) {
    TypeAnew(window.编辑框2, typed);
    // Dividing by "" adds a separator at the end, which SaveFolder() has too.
    EXPECT_EQ(NativePath(SaveFolder()), NativePath(meant) / "") << typed;
    Start();  // the keyboard is still in the box
    EXPECT_EQ(window.编辑框2.text(), meant) << typed;
  }
}

TEST_F(StartAndEnd, ALostSaveFolderIsToldWithThePlaceInItsStead) {
  const Text stick = folder.path("stick");
  StartWith("[Vantorel]\r\n保存位置=" + stick + "\r\n");
  const Text told = "文件将保存到 " + ShownPath(ProgramFolder()) + "，因为找不到";
  EXPECT_THAT(window.标签1.text(), testing::StartsWith(told));
  EXPECT_THAT(LookForLostSaveFolder(), testing::StartsWith(told));
  CreateFolder(stick);
  // The substitute never replaced the stored path, so the stick is used again as soon as it is
  // back.
  EXPECT_EQ(LookForLostSaveFolder(), "");
  EXPECT_EQ(NativePath(SaveFolder()), NativePath(stick) / "");

  std::filesystem::remove(NativePath(stick));
  Start();
  // A newly typed folder ends the search for the lost one, though the test never creates it.
  TypeAnew(window.编辑框2, folder.path("other"));
  Click(window.选择框14);
  EXPECT_EQ(LookForLostSaveFolder(), "");
  EXPECT_EQ(Stored("保存位置"), folder.path("other"));
}

TEST_F(StartAndEnd, AServerThatHasGoneHoldsNoWindowUp) {
  const auto begin = std::chrono::steady_clock::now();
  StartWith("[Vantorel]\r\n保存位置=" + folder.path("gone-server") + "\r\n");
  EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(20));
  EXPECT_EQ(window.编辑框2.text(), ProgramFolder());
  window.Close();
  // The box showed the substitute, but closing must not store it over the user's folder.
  EXPECT_EQ(Stored("保存位置"), folder.path("gone-server"));
}

TEST_F(StartAndEnd, EscapeClosesSettingsWithoutSavingAndNotTheMainWindow) {
  Start();
  auto& settings = TheWindow<ReviewImageSettingsWindow>();
  settings.Open();
  TypeAnew(settings.编辑框17, "9");
  Press(settings, "Escape");
  EXPECT_FALSE(settings.isOpen());
  EXPECT_EQ(Stored("评论结束页"), "(none)");
  Press(window, "Escape");
  EXPECT_TRUE(window.isOpen());
}

class Closing : public StartedWindow {
 protected:
  Closing() { Start(); }
  // Answers the prompt; false when it didn't come.
  bool Close(const std::function<void(ClosePromptWindow&)>& answer) {
    // The flag and the answer are captured by reference, so this relies on AskToClose returning
    // only after the prompt is done.
    bool came = false;
    ClosePromptWindow& prompt = TheWindow<ClosePromptWindow>();
    WhenOpen(prompt, [&] {
      came = true;
      answer(prompt);
    });
    AskToClose(window);
    return came;
  }
};

TEST_F(Closing, AsksAndRemembersOnlyWhenTold) {
  EXPECT_TRUE(Close([](ClosePromptWindow& prompt) {
    EXPECT_TRUE(prompt.单选框2.checked());
    Click(prompt.按钮2);
  }));
  EXPECT_EQ(Stored("关闭方式"), "(none)");

  // The button's caption is enough to make the program take a batch for running, which also
  // changes the choice that the prompt preselects.
  window.按钮2.SetText(kBatchRunning);
  EXPECT_TRUE(Close([](ClosePromptWindow& prompt) {
    EXPECT_TRUE(prompt.单选框1.checked());
    Click(prompt.按钮1);
  }));
  EXPECT_TRUE(window.选择框14.checked());
  // An empty value, unlike "(none)", means that the key was written but no choice remembered.
  EXPECT_EQ(Stored("关闭方式"), "");

  EXPECT_TRUE(Close([](ClosePromptWindow& prompt) {
    Click(prompt.选择框1);
    Click(prompt.按钮1);
  }));
  EXPECT_EQ(Stored("关闭方式"), "a");
  // Unticks the box, so that the next check can't pass on the old tick.
  Click(window.选择框14);
  AskToClose(window);  // without a question
  EXPECT_TRUE(window.选择框14.checked());
  EXPECT_TRUE(window.isOpen());

  window.按钮2.SetText(kBatchIdle);
  Window& tool = TheWindow<ReviewImageSettingsWindow>();
  tool.Open();
  // The job would last an hour, so the main window can close in time only if closing the tool's
  // window ends the wait.
  const Worker download = tool.StartJob([] { Pause(std::chrono::hours(1)); });
  Click(window.选择框14);
  AskToClose(window);
  EXPECT_TRUE(window.选择框14.checked());

  tool.Close();  // nothing to wait for
  EXPECT_TRUE(WaitUntil([this] { return !window.isOpen(); }));
}

}  // namespace
}  // namespace vantorel
