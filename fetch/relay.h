// Pages that a site refuses to give us are read by the maker's relay service.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

inline constexpr int RELAY_PORT = 9683;

// Where the service is, and what it calls this installation. Without a host there is none.
void UseRelay(Text host, Text clientId);

// Empty when there is no service, it does not answer in time, or the worker winds down. The
// text is as the service has stored it. One request runs at a time, because the service stores each
// answer under the installation's id, where a second one would replace the first. For workers.
Text FetchThroughRelay(TextView url);

}  // namespace vantorel
