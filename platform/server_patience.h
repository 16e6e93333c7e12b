// What a job gives servers that don't answer, whichever of them it asks, so that a dead site is
// told soon and a slow one is still served. Any thread.
#pragma once

#include <chrono>

#include "toolkit/text.h"

namespace vantorel {

// While the object lives, the reads of its thread that get no answer share that much time with the
// pauses between their tries. When it is used up, nothing is tried again, and a further read
// still has a sixth of it to begin. What arrives in time may take as long as it likes.
class AnswersWithin {
 public:
  explicit AnswersWithin(std::chrono::milliseconds time);
  ~AnswersWithin();
  AnswersWithin(const AnswersWithin&) = delete;
  AnswersWithin& operator=(const AnswersWithin&) = delete;

  // Of the thread's object; without one there is no limit.
  static void Spend(std::chrono::steady_clock::duration inVain);
  static void GiveBack();  // what was wanted has come
  static bool IsUsedUp();
  static std::chrono::milliseconds ForNextAnswer();  // 0: none

 private:
  AnswersWithin* const before_;
  const std::chrono::milliseconds time_;
  std::chrono::steady_clock::duration spent_{0};
};

// Whether name servers knew no such host when the address was last asked for: it has closed.
bool IsHostUnknown(TextView url);
void NoteHost(TextView url, bool isUnknown);

}  // namespace vantorel
