// Pages that a site refuses to give us are read by the maker's relay service.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

inline constexpr int RELAY_PORT = 9683;

// Empty when there is no service, it does not answer in time, or the user stops the batch. The
// text is as the service has stored it. One request runs at a time, because the service names its
// answer after this installation alone. For workers.
Text FetchThroughRelay(TextView url);

}  // namespace vantorel
