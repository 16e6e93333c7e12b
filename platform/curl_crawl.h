// Tells when a read only crawls, once its job winds down. Internal to the network units.
//
// The reads of one job share their patience: the first may crawl for some seconds, and each that
// is given up leaves less to those that begin later. So a list of dripping pictures ends about as
// soon as a single one, while the healthy ones among them still arrive.
#pragma once

#include <chrono>
#include <cstdint>
#include <stop_token>

namespace vantorel {

class CrawlWatch {
 public:
  using Clock = std::chrono::steady_clock;

  // `wish` is the job's wish to wind down, `received` what the read has got so far.
  CrawlWatch(std::stop_token wish, int64_t received, Clock::time_point now);

  // When the read is to be given up unless enough arrives until then. `busy` is the time since the
  // last call that went on our own work, which is not held against the server.
  Clock::time_point Deadline(int64_t received, Clock::time_point now, Clock::duration busy);

 private:
  std::stop_token wish_;
  std::chrono::milliseconds patience_;
  int64_t received_;  // when the deadline was set
  Clock::time_point deadline_;
};

}  // namespace vantorel
