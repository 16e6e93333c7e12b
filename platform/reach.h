// For the window thread, before it asks for a folder of the user's. It may lie on a file server
// that has gone, and then the system takes minutes for every answer.
#pragma once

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

// False when the system can't say within 3 seconds whether there is such a file or folder.
bool InReach(TextView path);

}  // namespace vantorel
