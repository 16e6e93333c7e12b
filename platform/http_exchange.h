// One request on the wire and its response: no cookie store, no redirects. Internal to the
// HTTP engine; everybody else calls Fetch.
#pragma once

#include "platform/http.h"

namespace vantorel {

HttpReply Exchange(const HttpRequest& request);

}  // namespace vantorel
