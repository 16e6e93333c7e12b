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
  ~Application();  // stops every worker, bounded, before anything shared is released
  Application(const Application&) = delete;
  Application& operator=(const Application&) = delete;

  // Until EndProgram() is called or the last window is gone.
  int Run();
};

// May be called from any thread; returns at once. Windows are closed without being asked.
void EndProgram();

bool OnWindowThread();
// Runs later on the window thread; dropped when the program ends before that.
void PostToWindowThread(std::function<void()> step);

// Runs on the window thread and hands back what the step returned; at once when this is
// the window thread. A job that is asked to end meanwhile leaves with Stopped while the
// step still runs, so a step captures copies, never references to locals of the job.
template <class F>
auto CallOnWindowThread(F step) -> std::invoke_result_t<F&> {
  using Result = std::invoke_result_t<F&>;
  if (OnWindowThread()) return step();
  // Closes the request when the step is dropped without having run.
  struct Request {
    Answer<std::conditional_t<std::is_void_v<Result>, bool, Result>> answer;
    ~Request() { answer.Close(); }
  };
  auto request = std::make_shared<Request>();
  auto answer = request->answer;
  PostToWindowThread([request = std::move(request), step = std::move(step)]() mutable {
    if constexpr (std::is_void_v<Result>) {
      step();
      request->answer.Give(true);
    } else {
      request->answer.Give(step());
    }
  });
  auto result = answer.Wait(std::chrono::hours(24 * 365));
  if (!result) throw Stopped{};  // the program is ending
  if constexpr (!std::is_void_v<Result>) return std::move(*result);
}

// Lets the window thread handle what is waiting (events, posted steps) for that long; on
// any other thread it is Pause. For handlers that must wait a moment.
void PauseHandlingEvents(std::chrono::milliseconds time);

}  // namespace vantorel
