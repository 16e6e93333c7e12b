// What the user sees of an item while it downloads: status line, progress bar, the count of new
// files. Belongs to one item and its worker.
#pragma once

#include "fetch/picture_saver.h"
#include "item/verdict.h"

namespace vantorel {

class ItemProgress {
 public:
  ItemProgress(Text progressLabel, ItemDisplay& display, ItemVerdict& verdict)
      : label_(std::move(progressLabel)), display_(display), verdict_(verdict) {}

  void Status(TextView text);  // behind "（3/120）"
  void Notice(TextView text);  // in place of the count until the next file
  void MoveTo(int position);   // of the progress bar, 0 to 100
  void Advance(int steps);

  // These tell the verdict too.
  void Count(const SavedPicture& picture, bool asNewFile = true);
  void CountMissing(Trouble why = Trouble::kMissing, TextView what = {});

  void CountFile();
  int newFiles() const { return newFiles_; }

 private:
  void ShowCount();

  const Text label_;
  ItemDisplay& display_;
  ItemVerdict& verdict_;
  int position_ = 0;
  int newFiles_ = 0;
  int notArrived_ = 0;
};

}  // namespace vantorel
