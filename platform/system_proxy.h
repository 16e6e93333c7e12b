// The way out that the user has set for all programs, in variables (http_proxy) or in the settings
// of his desktop. Any thread.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

// The proxy for that address, as libcurl takes it: "http://user:password@host:8080", never to be
// logged or shown. Nothing where the address is reached directly. A change of the desktop's
// settings counts a moment later. Throws Stopped.
Text SystemProxy(TextView url);

}  // namespace vantorel
