/*
 * Keeps one stop source for the whole program, which any thread can trigger, query or wait on.
 */
#include "batch/batch_stop.h"

#include "platform/shared.h"
#include "platform/worker.h"

namespace vantorel {
namespace {

Shared<std::stop_source>& TheWish() {
  static auto* const wish = new Shared<std::stop_source>;  // late workers may still ask
  return *wish;
}

}  // namespace

void RequestBatchStop() { TheWish().get().request_stop(); }
// A stop source can't be reset, so a fresh one takes its place; tokens handed out earlier stay
// stopped.
void ForgetBatchStop() { TheWish() = std::stop_source(); }
std::stop_token BatchStop() { return TheWish().get().get_token(); }
bool BatchStopRequested() { return BatchStop().stop_requested(); }

bool PauseInBatch(std::chrono::milliseconds time) {
  Answer<bool> stopped;
  // Runs at once if the stop was already requested. Declared after the answer, it is destroyed
  // first, and its destructor waits for a callback still running on another thread.
  const std::stop_callback wake(BatchStop(), [&] { stopped.Give(true); });
  return !stopped.Wait(time);
}

}  // namespace vantorel
