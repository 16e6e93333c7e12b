// What sites send, whole and with a status of success, in place of an album's picture: their icon,
// or one small picture for all. A seller's own may be small or come twice too. Pure but for what a
// StandIns keeps; for one worker.
#pragma once

#include <set>

#include "toolkit/text.h"

namespace vantorel {

// Where a photo was asked for: an icon file, a drawing, or a tiny PNG or GIF called ".jpg".
bool IsIconInPlaceOf(TextView address, const Bytes& picture);

// Watches the pictures of one list. They are stand-ins when at least three addresses gave the same
// small picture and none gave another. A seller may show one twice.
class StandIns {
 public:
  void Add(const Text& address, const Bytes& picture);
  void AddOther() { hasOther_ = true; }  // one that was there before

  bool MayFollow() const { return !hasOther_ && !addresses_.empty(); }
  bool FoundSome() const { return !hasOther_ && addresses_.size() > 2; }

 private:
  Text digest_;
  std::set<Text> addresses_;
  bool hasOther_ = false;
};

}  // namespace vantorel
