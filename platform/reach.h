// For the window thread, before it asks for a folder of the user's. It may lie on a file server
// that has gone, and then the system takes minutes for every answer.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

// False when the system can't say within 3 seconds whether there is such a file or folder.
// Any thread.
bool InReach(TextView path);

}  // namespace vantorel
