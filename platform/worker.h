// Workers: jobs on threads of their own, and how they end.
//
// A job is asked to end through its Worker, by closing the window that owns it or by
// ending the program. It then leaves through a Stopped exception that the next read,
// pause or wait of platform/ throws, so jobs need no checks of their own and nothing is
// ever killed. Don't catch Stopped, and don't catch everything with "...".
//
// On a thread that is no worker (the window thread, a test) nothing is ever stopped.
#pragma once

#include <chrono>
#include <condition_variable>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <stop_token>
#include <utility>

namespace vantorel {

struct Stopped {};

// A light handle on a job; copies stand for the same job. Letting go of the handle does
// not end the job.
class Worker {
 public:
  Worker() = default;  // no job: not running
  static Worker Start(std::function<void()> job);
  // The same for what has to be done in any case: here, when the system gives no thread.
  static void StartOrRun(const std::function<void()>& job);

  void RequestStop();  // returns at once
  bool running() const;
  // False when the job still runs after that time.
  bool WaitForEnd(std::chrono::milliseconds most) const;

 private:
  struct Job;
  std::shared_ptr<Job> job_;
};

// Asks every job to end and waits for them together; false when some still run then.
// No job starts any more afterwards.
bool StopAllWorkers(std::chrono::milliseconds most);

// For tests: whether the program is at work, and pauses that take that many times less (1: as
// they are asked for). Limits of reads and waits stay as they are.
bool AnyWorkerRuns();
void ShortenPauses(int times);

// For code that runs inside a job. The token never asks for anything on other threads.
std::stop_token CurrentStop();
void ThrowIfStopped();
void Pause(std::chrono::milliseconds time);

// Winding down is what a stop button asks for: the job finishes what it has in hand, but tries
// nothing again, waits for nobody and gives up reads that only crawl. Each job names its own wish
// with this object, so the stop of a batch says nothing to a tool that runs beside it.
class WindsDownWith {
 public:
  explicit WindsDownWith(std::stop_token wish);  // for this thread, until the object is gone
  ~WindsDownWith();
  WindsDownWith(const WindsDownWith&) = delete;
  WindsDownWith& operator=(const WindsDownWith&) = delete;

 private:
  std::stop_token before_;
};
std::stop_token CurrentWindDown();
bool WindingDown();
// False when the job winds down before the time is over, at once when it does already.
bool PauseUnlessWindingDown(std::chrono::milliseconds time);

// Lets one after another through, in the order in which they came.
class Queue {
 public:
  // Its owner's turn, until the object is gone. Waiting for it throws Stopped.
  class Turn {
   public:
    explicit Turn(Queue& queue);
    ~Turn();
    Turn(const Turn&) = delete;
    Turn& operator=(const Turn&) = delete;

   private:
    Queue& queue_;
  };

 private:
  std::mutex mutex_;
  std::condition_variable_any changed_;
  std::deque<const Turn*> turns_;  // the first one is on
};

// A request and its answer: made by the thread that asks, given or closed by another.
// Copies stand for the same request, so either side may go away first.
template <class T>
class Answer {
 public:
  void Give(T value) {
    std::lock_guard lock(state_->mutex);
    if (state_->closed || state_->value) return;
    state_->value = std::move(value);
    state_->changed.notify_all();
  }
  // There will be no answer: the window was closed, the service did not reply.
  void Close() {
    std::lock_guard lock(state_->mutex);
    state_->closed = true;
    state_->changed.notify_all();
  }
  // Nothing when the request was closed or the time is over. Throws Stopped.
  std::optional<T> Wait(std::chrono::milliseconds most) {
    std::unique_lock lock(state_->mutex);
    state_->changed.wait_for(lock, CurrentStop(), most,
                             [this] { return state_->value || state_->closed; });
    if (state_->value) return state_->value;
    lock.unlock();
    ThrowIfStopped();
    return std::nullopt;
  }

 private:
  struct State {
    std::mutex mutex;
    std::condition_variable_any changed;
    std::optional<T> value;
    bool closed = false;
  };
  std::shared_ptr<State> state_ = std::make_shared<State>();
};

}  // namespace vantorel
