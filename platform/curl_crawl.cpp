#include "platform/curl_crawl.h"

#include <algorithm>
#include <deque>
#include <mutex>

namespace vantorel {
namespace {

using namespace std::chrono_literals;
using std::chrono::milliseconds;

constexpr milliseconds kFirstPatience = 6s, kLeastPatience = 250ms;
constexpr int64_t kSlowest = 20;        // bytes in a millisecond; less is crawling
constexpr size_t kJobsRemembered = 16;  // more than ever wind down at once

// Lowers the patience of the job to `most`, and tells what it is then.
milliseconds PatienceOf(const std::stop_token& wish, milliseconds most) {
  using Job = std::pair<std::stop_token, milliseconds>;
  struct Jobs {
    std::mutex mutex;
    std::deque<Job> all;
  };
  static auto* const jobs = new Jobs;  // never destroyed: a late worker may still read
  std::lock_guard lock(jobs->mutex);
  const auto job = std::ranges::find(jobs->all, wish, &Job::first);
  if (job != jobs->all.end()) return job->second = std::min(job->second, most);
  if (jobs->all.size() == kJobsRemembered) jobs->all.pop_front();
  return jobs->all.emplace_back(wish, most).second;
}

}  // namespace

SpeedWatch::Clock::time_point SpeedWatch::Deadline(int64_t received, Clock::time_point now,
                                                   Clock::duration busy) {
  deadline_ += busy;
  if (received - received_ >= least_) {
    received_ = received;
    deadline_ = now + patience_;
  }
  return deadline_;
}

CrawlWatch::CrawlWatch(std::stop_token wish, int64_t received, Clock::time_point now)
    : wish_(std::move(wish)),
      patience_(PatienceOf(wish_, kFirstPatience)),
      speed_(patience_, kSlowest * patience_.count(), received, now) {}

CrawlWatch::Clock::time_point CrawlWatch::Deadline(int64_t received, Clock::time_point now,
                                                   Clock::duration busy) {
  const auto deadline = speed_.Deadline(received, now, busy);
  if (now >= deadline) PatienceOf(wish_, std::max(patience_ / 3, kLeastPatience));
  return deadline;
}

}  // namespace vantorel
