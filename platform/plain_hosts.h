// Who could be reached over plain http only, a moment ago. Trying https again for each picture or
// page could take the connect limit each time; later it is tried again. Any thread.
#pragma once

#include <chrono>
#include <map>

#include "platform/shared.h"

namespace vantorel {

class PlainHosts {
 public:
  bool Has(const Text& host) {
    return since_.Change([&](const auto& hosts) {
      const auto known = hosts.find(host);
      return known != hosts.end() && Clock::now() - known->second < std::chrono::minutes(2);
    });
  }
  void Add(const Text& host) {
    since_.Change([&](auto& hosts) { hosts[host] = Clock::now(); });
  }

 private:
  using Clock = std::chrono::steady_clock;
  Shared<std::map<Text, Clock::time_point>> since_;
};

}  // namespace vantorel
