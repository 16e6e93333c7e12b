// What the user sees of an item while it downloads: status line, progress bar and the count
// of new files on the main window. Belongs to one item and its worker.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

class ItemProgress {
 public:
  explicit ItemProgress(Text progressLabel) : label_(std::move(progressLabel)) {}

  void Status(TextView text);     // behind "（3/120）"
  void Notice(TextView text);     // in place of the count until the next file
  void MoveTo(int position);      // of the progress bar, 0 to 100
  void Step();
  void CountFile();
  void UncountFile();             // a filter took it away again
  void CountMissing();            // something did not arrive
  void Explain(TextView reason);  // a status that the end of the batch repeats

  int newFiles() const { return newFiles_; }
  int notArrived() const { return notArrived_; }
  const Text& reason() const { return reason_; }

 private:
  void ShowCount();

  Text label_, reason_;
  int newFiles_ = 0;
  int notArrived_ = 0;
};

}  // namespace vantorel
