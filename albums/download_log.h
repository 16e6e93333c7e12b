// The lower part of a tool window that has no list: a line for each picture, the bar, the status
// line and "打开文件夹". A member of its window, below the window's own units.
#pragma once

#include "platform/window.h"

namespace vantorel {

struct DownloadLog {
  // It fills a window of that size from `top` down, and grows with it.
  DownloadLog(Window* window, WindowSize size, int top, TextView hint = {});

  EditBox lines;
  ProgressBar bar;
  Button openFolder;
  StatusBar status;

  void SayProgress(int64_t number, int64_t count);  // "正在下图中……（ 2 / 5 ）"
};

// "第 2 个 / 共 5 个", for tools that take the lines of a link box one after another.
Text WhichOfAll(size_t number, size_t count);

// The number in the box, which shows it afterwards; 1 for what is less or no number.
int TakeCount(EditBox& box);

}  // namespace vantorel
