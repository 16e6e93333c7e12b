#include "tests/support/batch/started_batch.h"

#include <stdlib.h>
#include <time.h>

#include <algorithm>

#include "app/bind.h"
#include "platform/dialogs.h"
#include "platform/disk.h"
#include "platform/picture.h"
#include "platform/system.h"
#include "tests/support/ui.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// "20190305_091502共下图3个地址\"
Text WithoutBatchFolder(const Text& path) {
  return Contains(UpTo(path, "\\"), "个地址") ? After(path, "\\") : path;
}

Text Indented(TextView text) {
  Text lines;
  for (const Text& line : Split(Remove(text, "\r"), "\n")) {
    lines += (line.empty() ? Text() : "  " + line) + "\n";
  }
  return lines;
}

}  // namespace

StartedBatch::StartedBatch() {
  setenv("TZ", "Asia/Shanghai", 1);
  tzset();
  UseFoldersUnder(folder.path());
  saveFolder = folder.path("下载");
  CreateFolder(saveFolder);
  AnswerQuestionsWith([this](const Question& question) {
    said.push_back(question.text);
    return std::vector<Text>();
  });
  BindBatch();
}

StartedBatch::~StartedBatch() {
  window.Close();
  AnswerQuestionsWith({});
}

void StartedBatch::Open(TextView settings) {
  window.Close();
  WriteFile(SettingsFolder() + "\\dorv_set.ini",
            "[Vantorel]\r\n保存位置=" + saveFolder + "\r\nxx12=是\r\n" + settings);
  window.Open();
}

void StartedBatch::Start(TextView links) {
  startedAt_ = GetUnixTimeNow(Precision::kSeconds);
  TypeAnew(window.编辑框4, links);
  Click(window.按钮2);
}

void StartedBatch::WaitForEnd() {
  ASSERT_TRUE(WaitUntil([this] { return window.按钮2.text() == kBatchIdle; },
                        std::chrono::seconds(60)));
}

Text StartedBatch::Saved() const {
  const std::filesystem::path root = NativePath(saveFolder);
  std::vector<Text> paths;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(root)) {
    if (!entry.is_regular_file()) continue;
    paths.push_back(Replace(PathText(entry.path().lexically_relative(root)), "/", "\\"));
  }
  std::ranges::sort(paths, {}, WithoutBatchFolder);

  Text all;
  for (const Text& path : paths) {
    const Bytes content = ReadFile(saveFolder + "\\" + path);
    const PictureSize size = MeasurePicture(content);
    all += WithoutBatchFolder(path);
    if (const Text source = SourceOf(content); !source.empty()) {
      all += " = " + source + "\n";
    } else if (EndsWith(path, ".url")) {
      all += " = " + GetTextBetween(TextOfBytes(content), "URL=", "\r\n") + "\n";
    } else if (size.width > 0) {
      all += " " + NumberText(size.width) + "x" + NumberText(size.height) + "\n";
    } else {
      all += "\n" + Indented(TextOfBytes(content));
    }
  }
  for (const Text& path : paths) {
    const Text whole = saveFolder + "\\" + path;
    all = Replace(all, FileUrl(whole), "file:///" + WithoutBatchFolder(path));
    all = Replace(all, whole, WithoutBatchFolder(path));
  }
  for (int64_t second = startedAt_; second <= GetUnixTimeNow(Precision::kSeconds); ++second) {
    const DateTime time = UnixTimeToDateTime(second);
    all = Replace(Replace(all, DateTimeDigits(time), "DATE"), FormatDateTime(time), "NOW");
  }
  return all;
}

}  // namespace vantorel
