// Tells when a read is too slow to be waited for. Internal to the network units.
#pragma once

#include <chrono>
#include <cstdint>
#include <stop_token>

namespace vantorel {

// A server that sends a byte now and then is never silent, and would be read for ever.
class SpeedWatch {
 public:
  using Clock = std::chrono::steady_clock;

  // At least `least` bytes have to arrive within each `patience`; `received` have already.
  SpeedWatch(std::chrono::milliseconds patience, int64_t least, int64_t received,
             Clock::time_point now)
      : patience_(patience), least_(least), received_(received), deadline_(now + patience) {}

  // When the read is to be given up unless enough arrives until then. `busy` is the time since the
  // last call that went on our own work, which is not held against the server.
  Clock::time_point Deadline(int64_t received, Clock::time_point now, Clock::duration busy);

 private:
  std::chrono::milliseconds patience_;
  int64_t least_;
  int64_t received_;  // when the deadline was set
  Clock::time_point deadline_;
};

// The same for a job that winds down. Its reads share their patience: the first may crawl for some
// seconds, and each that is given up leaves less to those that begin later. So a list of dripping
// pictures ends about as soon as a single one, while the healthy ones among them still arrive.
class CrawlWatch {
 public:
  using Clock = SpeedWatch::Clock;

  // `wish` is the job's wish to wind down, `received` what the read has got so far.
  CrawlWatch(std::stop_token wish, int64_t received, Clock::time_point now);

  Clock::time_point Deadline(int64_t received, Clock::time_point now, Clock::duration busy);

 private:
  std::stop_token wish_;
  std::chrono::milliseconds patience_;
  SpeedWatch speed_;
};

}  // namespace vantorel
