/*
 * Shows an item's status, bar position and file counts directly on the main window's controls. The
 * counts live in the object, and each change redraws the whole count over whatever notice stood
 * there.
 */
#include "batch/item_progress.h"

#include "shell/main_window.h"

namespace vantorel {

void ItemProgress::Status(TextView text) {
  TheWindow<MainWindow>().标签1.SetText("（" + label_ + "）" + Text(text));
}

void ItemProgress::Notice(TextView text) { TheWindow<MainWindow>().透明标签4.SetText(text); }

void ItemProgress::MoveTo(int position) { TheWindow<MainWindow>().进度条1.SetPosition(position); }

void ItemProgress::Step() {
  ProgressBar& bar = TheWindow<MainWindow>().进度条1;
  bar.SetPosition(bar.position() + 1);
}

void ItemProgress::CountFile() {
  ++newFiles_;
  ShowCount();
}

void ItemProgress::UncountFile() {
  --newFiles_;
  ShowCount();
}

void ItemProgress::CountMissing() {
  ++notArrived_;
  ShowCount();
}

void ItemProgress::Explain(TextView reason) {
  reason_ = reason;
  Status(reason);
}

void ItemProgress::ShowCount() {
  Text text = "新下载：" + NumberText(newFiles_) + "个文件";
  // The second line appears only with something missing: 3 and 1 give "新下载：3个文件" above "未下载成功：1个".
  if (notArrived_ > 0) text += "\r\n未下载成功：" + NumberText(notArrived_) + "个";
  Notice(text);
}

}  // namespace vantorel
