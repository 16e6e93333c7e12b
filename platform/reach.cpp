#include "platform/reach.h"

#include <thread>

#include "platform/disk.h"
#include "platform/worker.h"

namespace vantorel {

bool InReach(TextView path) {
  Answer<bool> answer;
  // No Worker: the program would wait for it at its end.
  std::thread([path = Text(path), answer]() mutable { answer.Give(FileExists(path)); }).detach();
  return answer.Wait(std::chrono::seconds(3)).has_value();
}

}  // namespace vantorel
