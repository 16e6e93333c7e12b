// The work of a tool window: one worker at a time, and the units that it locks meanwhile. They
// come back however the work ends. Closing the window ends the work at once.
//
// A job is a member of its window, below the units:
//
//   ToolJob listing{this, {.disabled = {&编辑框1, &按钮2},
//                          .shown = {&进度条1},
//                          .stop = {&按钮1, "停止分析", "正在停止"}}};
//
//   按钮1.onClick = [this] {
//     if (listing.running()) return listing.WindDown();
//     listing.Start([this] { List(); }, [this](const JobEnd& end) { SayHowItEnded(end); });
//   };
//
// Any thread may call it.
#pragma once

#include <functional>
#include <stdexcept>
#include <stop_token>
#include <vector>

#include "platform/window.h"

namespace vantorel {

// A button that is disabled from the wish to stop until the work has ended.
struct StopButton {
  Unit* button = nullptr;
  Text running, stopping;  // its captions; empty: it stays as it is
};

// What the units are while the work runs. Afterwards they are the opposite, and captions are as
// they were.
struct JobLocks {
  std::vector<Unit*> disabled, enabled, hidden, shown;
  std::vector<std::pair<Unit*, Text>> captions;
  StopButton stop;
};

// Thrown by work that can't go on, with a reason that the user can read.
class JobFailure : public std::runtime_error {
 public:
  explicit JobFailure(TextView reason) : std::runtime_error(std::string(reason)) {}
};

struct JobEnd {
  enum How { kFinished, kStopped, kFailed } how = kFinished;
  Text reason;  // of a failure

  bool finished() const { return how == kFinished; }
  bool stopped() const { return how == kStopped; }
  bool failed() const { return how == kFailed; }
};

class ToolJob {
 public:
  using ClosingStep = std::function<void(const JobEnd&)>;

  ToolJob(Window* window, JobLocks locks) : window_(window), locks_(std::move(locks)) {}
  ToolJob(const ToolJob&) = delete;
  ToolJob& operator=(const ToolJob&) = delete;

  // False, and nothing happens, while it runs already or the window is closed. The closing step
  // runs on the window thread when the units are back, and not at all when the window was closed.
  // Without one, a failure is told in a message box.
  bool Start(std::function<void()> work, ClosingStep closing = {});
  bool running() const;  // until the units are back

  void Stop();      // the work leaves at its next read, pause or wait
  void WindDown();  // the work finishes what it has in hand, and asks WindingDown() between items

 private:
  void SetLocked(bool locked);
  void ShowStopping();
  void End(const JobEnd& end, const ClosingStep& closing);

  Window* const window_;
  const JobLocks locks_;

  // Window thread.
  int opening_ = 0;  // of the window, in which it runs; 0: it doesn't
  Worker worker_;
  std::stop_source windDown_;
  std::vector<std::pair<Unit*, Text>> captionsBefore_;
};

}  // namespace vantorel
