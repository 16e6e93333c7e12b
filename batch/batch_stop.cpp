#include "batch/batch_stop.h"

#include "platform/worker.h"

namespace vantorel {
namespace {

struct StopWish {
  std::mutex mutex;
  std::condition_variable_any changed;
  bool requested = false;
};
StopWish& TheWish() {
  static auto* const wish = new StopWish;  // late workers may still ask
  return *wish;
}

void Set(bool requested) {
  StopWish& wish = TheWish();
  std::lock_guard lock(wish.mutex);
  wish.requested = requested;
  wish.changed.notify_all();
}

}  // namespace

void RequestBatchStop() { Set(true); }
void ForgetBatchStop() { Set(false); }

bool BatchStopRequested() {
  StopWish& wish = TheWish();
  std::lock_guard lock(wish.mutex);
  return wish.requested;
}

bool PauseInBatch(std::chrono::milliseconds time) {
  StopWish& wish = TheWish();
  std::unique_lock lock(wish.mutex);
  const bool stopped =
      wish.changed.wait_for(lock, CurrentStop(), time, [&] { return wish.requested; });
  lock.unlock();
  ThrowIfStopped();
  return !stopped;
}

}  // namespace vantorel
