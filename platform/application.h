// The program as a process: its window thread, its message loop and its end.
#pragma once

#include <functional>
#include <optional>
#include <type_traits>
#include <utility>

#include "platform/worker.h"

namespace vantorel {

// One object, made first thing in main() on the thread that becomes the window thread.
class Application {
 public:
  // Prints one clear line and exits when there is no display to open windows on.
  Application(int& argc, char** argv);
  // Closes every window and stops every worker, bounded, before anything shared is released.
  ~Application();
  Application(const Application&) = delete;
  Application& operator=(const Application&) = delete;

  // When the windows have closed and all that was put off has been saved.
  std::function<void()> onSaved;

  // Until EndProgram() is called or the last window is gone.
  static int Run();
};

// May be called from any thread; returns at once. Windows are closed without being asked.
void EndProgram();

bool OnWindowThread();
// Runs later on the window thread; dropped when the program ends before that.
void PostToWindowThread(std::function<void()> step);

// CallOnWindowThread for steps without a result.
void RunOnWindowThread(const std::function<void()>& step);

// Runs on the window thread and hands back what the step returned; at once when this is
// the window thread. A job that is asked to end meanwhile leaves with Stopped when the step
// has not begun yet; one that runs is waited for, so a step may use the locals of its caller.
template <class F>
auto CallOnWindowThread(F&& step) -> std::invoke_result_t<F&> {
  if constexpr (std::is_void_v<std::invoke_result_t<F&>>) {
    RunOnWindowThread(std::ref(step));
  } else {
    std::optional<std::invoke_result_t<F&>> result;
    RunOnWindowThread([&] { result.emplace(step()); });
    return std::move(*result);
  }
}

// Lets the window thread handle what is waiting (events, posted steps) for that long; on
// any other thread it is Pause. For handlers that must wait a moment.
void PauseHandlingEvents(std::chrono::milliseconds time);

}  // namespace vantorel
