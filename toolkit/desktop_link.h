// One page has several addresses: that of its phone page, that of a sister site, and the one under
// which people copy it today. Pure functions.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

// The address by which the program knows the page that the link leads to, be it an item, a shop, a
// list or an album. A link that has no other form stays as it is, its scheme too.
Text DesktopLink(TextView link);

}  // namespace vantorel
