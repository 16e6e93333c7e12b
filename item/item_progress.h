// What the user sees of an item while it downloads (status line, progress bar, the count of new
// files), and what has gone wrong so far. Belongs to one item and its worker.
#pragma once

#include "fetch/picture_saver.h"
#include "item/batch_line.h"

namespace vantorel {

class ItemProgress {
 public:
  ItemProgress(Text progressLabel, ItemDisplay& display)
      : label_(std::move(progressLabel)), display_(display) {}

  void Status(TextView text);  // behind "（3/120）"
  void Notice(TextView text);  // in place of the count until the next file
  void MoveTo(int position);   // of the progress bar, 0 to 100
  void Advance(int steps);

  void Count(const SavedPicture& picture, bool asNewFile = true);
  void CountFile();
  void CountMissing(Trouble why = Trouble::kMissing);
  // The item ends with the first trouble that is noted; only kCannotWrite replaces an earlier one.
  void Note(Trouble trouble);
  // A trouble with words of its own, which the end of the batch repeats.
  void Explain(Trouble trouble, TextView words);

  int newFiles() const { return newFiles_; }
  Trouble trouble() const { return trouble_; }
  const Text& explanation() const { return explanation_; }

 private:
  void ShowCount();

  Text label_, explanation_;
  ItemDisplay& display_;
  Trouble trouble_ = Trouble::kNone;
  int position_ = 0;
  int newFiles_ = 0;
  int notArrived_ = 0;
};

}  // namespace vantorel
