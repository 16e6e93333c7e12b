/*
 * Runs the whole program for a test, inside a folder of its own and with prepared answers to its
 * questions. Open writes the settings and shows the main window, Start puts links in and clicks,
 * and the waits watch button, workers and browser until the work is over. Saved then tells the
 * save folder as one text, without the parts that differ from run to run, so that it can be
 * compared with a fixed one.
 */
#include "tests/support/batch/started_batch.h"

#include <stdlib.h>
#include <time.h>

#include <QApplication>
#include <QWebEngineView>
#include <algorithm>

#include "app/bind.h"
#include "item/local_page.h"
#include "platform/dialogs.h"
#include "platform/disk.h"
#include "platform/picture.h"
#include "platform/system.h"
#include "platform/window/window_body.h"
#include "shell/options.h"
#include "tests/support/ui.h"
#include "toolkit/encoding.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// "20190305_091502共下图3个地址\"
Text WithoutBatchFolder(const Text& path) {
  // "20190305_091502共下图3个地址\红裙\1.jpg" becomes "红裙\1.jpg"; a path that does not begin with such a
  // folder stays whole.
  return Contains(UpTo(path, "\\"), "个地址") ? After(path, "\\") : path;
}

Text Indented(TextView text) {
  Text lines;
  for (const Text& line : Split(Remove(text, "\r"), "\n")) {
    // Set in by two spaces, so that a line of a file's content can be told from the name of a
    // file.
    lines += (line.empty() ? Text() : "  " + line) + "\n";
  }
  return lines;
}

// As where the user logs in.
bool AnyPageLoads() {
  return std::ranges::any_of(QApplication::allWidgets(), [](const QWidget* widget) {
    const auto* view = qobject_cast<const QWebEngineView*>(widget);
    return view && view->isVisible() && view->page()->isLoading();
  });
}

}  // namespace

StartedBatch::StartedBatch() {
  // Texts and folder names hold local time, so the zone is fixed before the program starts.
  setenv("TZ", "Asia/Shanghai", 1);
  tzset();
  UseFoldersUnder(folder.path());
  saveFolder = folder.path("下载");
  CreateFolder(saveFolder);
  AnswerQuestionsWith([this](const Question& question) {
    said.push_back(question.text);
    // An answer serves one question; the next one gets an empty answer unless the test sets
    // another.
    return std::exchange(nextAnswer, {});
  });
  BindBatch();
  BindTools();
}

StartedBatch::~StartedBatch() {
  window.Close();
  // Jobs of tools must not find the web and the folders gone.
  CloseAllWindows();
  WaitUntil([] { return !AnyWorkerRuns(); });
  // Comes last, as a job that is still ending may ask something. The callback uses said and
  // nextAnswer, so it must go before they do.
  AnswerQuestionsWith({});
}

void StartedBatch::Open(TextView settings) {
  // Closed before the file is written, so that the old window can't touch the new settings on its
  // way out.
  window.Close();
  WriteFile(SettingsFolder() + "\\dorv_set.ini",
            "[Vantorel]\r\n保存位置=" + saveFolder + "\r\nxx12=是\r\n" + settings);
  g_optNoFalseAlarmNotice.Store("是");  // or it opens in the middle of a longer test
  window.Open();
}

void StartedBatch::Start(TextView links) {
  TypeAnew(window.编辑框4, links);
  Click(window.按钮2);
}

void StartedBatch::WaitForEnd() {
  ASSERT_TRUE(
      WaitUntil([this] { return window.按钮2.text() == kBatchIdle; }, std::chrono::seconds(60)));
}

void StartedBatch::WaitUntilIdleOr(const std::function<bool()>& condition) {
  int quietLooks = 0;  // one job may start the next through the window thread
  const auto idle = [&] {
    const bool isAtWork = AnyWorkerRuns() || AnyPageLoads() || window.按钮2.text() != kBatchIdle;
    // It takes eleven quiet looks in a row; a single busy one starts the count again.
    quietLooks = isAtWork ? 0 : quietLooks + 1;
    return quietLooks > 10 || condition();
  };
  ASSERT_TRUE(WaitUntil(idle, std::chrono::seconds(60))) << "The program is still at work.";
}

// The latest moment first, because "9:14:1" is also how "9:14:10" begins.
Text StartedBatch::WithoutMoments(Text text) const {
  // When a text was written is not known, so each second since the start of the test is tried.
  for (int64_t second = GetUnixTimeNow(Precision::kSeconds); second >= startedAt_; --second) {
    const DateTime time = UnixTimeToDateTime(second);
    text = Replace(Replace(text, DateTimeDigits(time), "DATE"), FormatDateTime(time), "NOW");
  }
  return text;
}

Text StartedBatch::Saved() const {
  const std::filesystem::path root = NativePath(saveFolder);
  std::multimap<Text, Text> files;  // by the name that is told: it decides about the order
  for (const auto& entry : std::filesystem::recursive_directory_iterator(root)) {
    if (!entry.is_regular_file()) continue;
    const Text path = Replace(PathText(entry.path().lexically_relative(root)), "/", "\\");
    files.emplace(WithoutMoments(WithoutBatchFolder(path)), saveFolder + "\\" + path);
  }

  Text all;
  for (const auto& [name, path] : files) {
    const Bytes content = ReadFile(path);
    const PictureSize size = MeasurePicture(content);
    all += name;
    // Asked before the size, as a made-up picture has one too. A picture that was changed on the
    // way has lost its source and is told by its size, such as "20x20".
    if (const Text source = SourceOf(content); !source.empty()) {
      all += " = " + source + "\n";
    } else if (EndsWith(path, ".url")) {
      all += " = " + GetTextBetween(TextOfBytes(content), "URL=", "\r\n") + "\n";
    } else if (size.width > 0) {
      all += " " + NumberText(size.width) + "x" + NumberText(size.height) + "\n";
    } else {
      // Every local page has the policy line, so fixtures don't repeat it.
      all += "\n" + Indented(Remove(TextOfUserFile(content), kPolicyLine));
    }
  }
  // A page may name files that come later in the list, so this waits until the whole text is
  // there.
  for (const auto& [name, path] : files) {
    all = Replace(Replace(all, FileUrl(path), "file:///" + name), ShownPath(path), name);
  }
  // Must follow the loop above: the paths hold the real moments and would no longer be found once
  // these are replaced.
  return WithoutMoments(all);
}

}  // namespace vantorel
