// What all requests to the browser do alike: they take turns at their window, open it, and end as
// soon as the user presses stop. For workers.
#pragma once

#include "browser/browser_windows.h"

namespace vantorel {

inline constexpr std::chrono::seconds kPageLimit{30};  // for a page that the user doesn't see

// Waits until earlier requests are done with the window, and closes it at its own end.
class WindowInUse {
 public:
  explicit WindowInUse(BrowserWindow& window) : window_(window), turn_(window.requests) {}
  ~WindowInUse() { window_.Close(); }

  void Open(const Text& url, bool hidden);
  void Show();  // to the user, who may close it, each time anew
  // Waits at most that long for the user to close the window.
  bool IsClosedWithin(std::chrono::milliseconds time) { return closed_.Wait(time).has_value(); }

 private:
  BrowserWindow& window_;
  const Queue::Turn turn_;
  Answer<bool> closed_;
};

// Runs a visit on a thread of its own, so that all its waits end when the caller's job is stopped
// or winds down (worker.h). Nothing comes back then. The visit may outlive the call for a moment,
// so it must hold copies of what it uses.
template <class Result>
std::optional<Result> UntilStopped(std::function<std::optional<Result>()> visit) {
  if (WindingDown()) return std::nullopt;
  Answer<Result> answer;
  Worker worker = Worker::Start([=]() mutable {
    const std::shared_ptr<void> end(nullptr, [&](void*) { answer.Close(); });
    if (const auto result = visit()) answer.Give(*result);
  });
  const std::shared_ptr<void> leave(nullptr, [&](void*) { worker.RequestStop(); });
  const std::stop_callback stopped(CurrentWindDown(), [&] { answer.Close(); });
  return answer.Wait(std::chrono::hours(24));
}

}  // namespace vantorel
