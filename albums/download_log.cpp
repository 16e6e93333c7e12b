/*
 * Lays out the log, progress bar, folder button and status line at the foot of a tool window, and
 * holds two small helpers for tools that work through links or counts.
 */
#include "albums/download_log.h"

#include <algorithm>

#include "shell/menu.h"

namespace vantorel {

// In a window 578 high with top 100, the log ends at 507 and the bar begins at 521.
DownloadLog::DownloadLog(Window* window, WindowSize size, int top, TextView hint)
    : lines(window, {12, top, size.width - 24, size.height - 71 - top}, Lines::kMany),
      bar(window, {12, size.height - 57, size.width - 126, 18}),
      openFolder(window, {size.width - 106, size.height - 63, 94, 30}, "打开文件夹"),
      status(window, {{hint}}) {
  window->Grow(kWidens | kHeightens, {&lines});
  window->Grow(kMovesDown | kWidens, {&bar});
  window->Grow(kMovesDown | kMovesRight, {&openFolder});
  openFolder.onClick = OpenSaveFolder;
}

void DownloadLog::SayProgress(int64_t number, int64_t count) {
  status.SetText("正在下图中……（ " + NumberText(number) + " / " + NumberText(count) + " ）");
}

Text WhichOfAll(size_t number, size_t count) {
  return "第 " + NumberText(number) + " 个 / 共 " + NumberText(count) + " 个";
}

int TakeCount(EditBox& box) {
  constexpr int64_t kMost = 999'999;
  // Limited before it is narrowed to int: "5000000" becomes 999999.
  const int count = int(std::clamp<int64_t>(IntegerOf(box.text()), 1, kMost));
  box.SetText(NumberText(count));
  return count;
}

}  // namespace vantorel
