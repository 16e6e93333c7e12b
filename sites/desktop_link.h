// Links that were copied on a phone.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

// The item's page for desktops, which is the one that is read, where the link leads to that for
// phones; other links as they are.
Text DesktopLink(TextView link);

}  // namespace vantorel
