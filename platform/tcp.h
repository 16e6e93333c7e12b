// One short message to a service, on a connection of its own.
#pragma once

#include <chrono>

#include "toolkit/text.h"

namespace vantorel {

// True when every byte was handed over. Any thread; throws Stopped.
bool SendTcp(TextView host, int port, const Bytes& message,
             std::chrono::milliseconds most = std::chrono::seconds(10));

}  // namespace vantorel
