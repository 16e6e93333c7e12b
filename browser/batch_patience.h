// A batch of 500 links must not wait in vain for the browser 500 times. After three such waits in a
// row it stops asking, and after a single one for which the user was away. For the item's worker.
#pragma once

#include <chrono>

#include "item/batch_line.h"

namespace vantorel {

// One wait. Each kind of wait is counted by itself, and anew for each batch.
class BatchPatience {
 public:
  enum For { kLogin, kLateParts };
  BatchPatience(const BatchLine& line, For what);

  bool IsUsedUp() const;
  void Waited(bool itCame);

 private:
  const For what_;
  const std::chrono::steady_clock::time_point start_ = std::chrono::steady_clock::now();
};

}  // namespace vantorel
