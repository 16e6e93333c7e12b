#include "platform/worker.h"

#include <algorithm>
#include <atomic>
#include <exception>
#include <iostream>
#include <system_error>
#include <thread>
#include <vector>

namespace vantorel {

struct Worker::Job {
  std::stop_source stop;
  std::mutex mutex;
  std::condition_variable ended;
  bool running = true;
};

namespace {

thread_local std::stop_token t_stop, t_windDown;
std::atomic<int> g_pauseDivisor = 1;

// All jobs that may still run. Never destroyed: a job may outlast static destruction
// when it did not end within the time that ending the program allows.
struct Registry {
  std::mutex mutex;
  std::condition_variable changed;
  std::vector<std::stop_source> running;
  bool closed = false;
};
Registry& AllJobs() {
  static auto* const jobs = new Registry;
  return *jobs;
}

}  // namespace

Worker Worker::Start(std::function<void()> job) {
  Worker worker;
  Registry& all = AllJobs();
  std::lock_guard lock(all.mutex);
  if (all.closed) return worker;
  worker.job_ = std::make_shared<Job>();
  std::thread([state = worker.job_, job = std::move(job)]() mutable {
    t_stop = state->stop.get_token();
    try {
      job();
    } catch (const Stopped&) {
    } catch (const std::exception& error) {
      std::cerr << "A job ended early: " << error.what() << '\n';
    }
    job = nullptr;  // what the job holds goes before anyone hears that it ended
    {
      std::lock_guard lock(state->mutex);
      state->running = false;
      state->ended.notify_all();
    }
    Registry& all = AllJobs();
    std::lock_guard lock(all.mutex);
    std::erase(all.running, state->stop);
    all.changed.notify_all();
  }).detach();
  all.running.push_back(worker.job_->stop);
  return worker;
}

void Worker::StartOrRun(const std::function<void()>& job) {
  try {
    Start(job);
  } catch (const std::system_error&) {
    job();
  }
}

void Worker::RequestStop() {
  if (job_) job_->stop.request_stop();
}

bool Worker::running() const {
  if (!job_) return false;
  std::lock_guard lock(job_->mutex);
  return job_->running;
}

bool Worker::WaitForEnd(std::chrono::milliseconds most) const {
  if (!job_) return true;
  std::unique_lock lock(job_->mutex);
  return job_->ended.wait_for(lock, most, [this] { return !job_->running; });
}

bool StopAllWorkers(std::chrono::milliseconds most) {
  Registry& all = AllJobs();
  std::unique_lock lock(all.mutex);
  all.closed = true;
  // Asked outside the lock: a stop callback may end a job at once.
  const std::vector<std::stop_source> running = all.running;
  lock.unlock();
  for (std::stop_source job : running) job.request_stop();
  lock.lock();
  return all.changed.wait_for(lock, most, [&] { return all.running.empty(); });
}

bool AnyWorkerRuns() {
  Registry& all = AllJobs();
  std::lock_guard lock(all.mutex);
  return !all.running.empty();
}

void ShortenPauses(int times) { g_pauseDivisor = times; }

std::stop_token CurrentStop() { return t_stop; }

void ThrowIfStopped() {
  if (t_stop.stop_requested()) throw Stopped{};
}

void Pause(std::chrono::milliseconds time) {
  std::mutex mutex;
  std::condition_variable_any never;
  std::unique_lock lock(mutex);
  never.wait_for(lock, t_stop, time / g_pauseDivisor.load(), [] { return false; });
  lock.unlock();
  ThrowIfStopped();
}

WindsDownWith::WindsDownWith(std::stop_token wish)
    : before_(std::exchange(t_windDown, std::move(wish))) {}

WindsDownWith::~WindsDownWith() { t_windDown = std::move(before_); }

std::stop_token CurrentWindDown() { return t_windDown; }

bool WindingDown() { return t_windDown.stop_requested(); }

bool PauseUnlessWindingDown(std::chrono::milliseconds time) {
  Answer<bool> woken;
  const std::stop_callback wake(t_windDown, [&] { woken.Give(true); });
  return !woken.Wait(time / g_pauseDivisor.load());
}

Queue::Turn::Turn(Queue& queue) : queue_(queue) {
  std::unique_lock lock(queue.mutex_);
  queue.turns_.push_back(this);
  const auto isOn = [&] { return queue.turns_.front() == this; };
  if (queue.changed_.wait(lock, CurrentStop(), isOn)) return;
  std::erase(queue.turns_, this);
  throw Stopped{};
}

Queue::Turn::~Turn() {
  std::lock_guard lock(queue_.mutex_);
  queue_.turns_.pop_front();
  queue_.changed_.notify_all();
}

}  // namespace vantorel
