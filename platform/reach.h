// For the window thread, before it asks for a folder of the user's. It may lie on a file server
// that has gone, and then the system takes minutes for every answer.
#pragma once

#include <chrono>
#include <future>
#include <thread>

#include "toolkit/text.h"

namespace vantorel {

// Asks on a thread of its own. That is no Worker: the program would wait for it at its end.
template <class F>
auto AskAside(F ask) {
  std::packaged_task<decltype(ask())()> task(std::move(ask));
  auto answer = task.get_future();
  std::thread(std::move(task)).detach();
  return answer;
}

// A file server whose disks sleep takes that long for its first answer. For what the user has asked
// for and waits for.
constexpr std::chrono::seconds kTimeToWakeUp{15};

// False when the system can't say within that time whether there is such a file or folder.
bool InReach(TextView path, std::chrono::seconds patience = std::chrono::seconds(3));

}  // namespace vantorel
