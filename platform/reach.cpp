#include "platform/reach.h"

#include "platform/disk.h"

namespace vantorel {

bool InReach(TextView path) {
  const auto answer = AskAside([path = Text(path)] { return FileExists(path); });
  return answer.wait_for(std::chrono::seconds(3)) == std::future_status::ready;
}

}  // namespace vantorel
