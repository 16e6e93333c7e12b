/*
 * Asks FileExists aside; true means that an answer came in time, even a no.
 */
#include "platform/reach.h"

#include "platform/disk.h"

namespace vantorel {

bool InReach(TextView path, std::chrono::seconds patience) {
  const auto answer = AskAside([path = Text(path)] { return FileExists(path); });
  return answer.wait_for(patience) == std::future_status::ready;
}

}  // namespace vantorel
