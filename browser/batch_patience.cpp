#include "browser/batch_patience.h"

#include "browser/window_in_use.h"
#include "platform/shared.h"

namespace vantorel {
namespace {

constexpr int kMostInVain = 3;

// One batch runs at a time.
struct InVain {
  std::weak_ptr<BatchMemory> batch;
  std::map<BatchPatience::For, int> inARow;
};
Shared<InVain> g_inVain;

}  // namespace

BatchPatience::BatchPatience(const BatchLine& line, For what) : what_(what) {
  if (g_inVain.get().batch.lock() != line.batch) g_inVain = InVain{line.batch};
}

bool BatchPatience::IsUsedUp() const { return g_inVain.get().inARow[what_] >= kMostInVain; }

void BatchPatience::Waited(bool itCame) {
  const bool userIsAway = std::chrono::steady_clock::now() - start_ >= kPersonLimit;
  g_inVain.Change([&](InVain& waits) {
    int& count = waits.inARow[what_];
    count = itCame ? 0 : userIsAway ? kMostInVain : count + 1;
  });
}

}  // namespace vantorel
