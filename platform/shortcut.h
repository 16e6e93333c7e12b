// Internet shortcuts: files that open an address.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

// What such a file holds.
Text UrlShortcut(TextView address);
// ".url" is added to a path that does not end in it. False when nothing was written.
bool CreateUrlShortcut(TextView path, TextView address);

}  // namespace vantorel
