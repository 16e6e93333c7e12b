// Which version is the newest, and what an update leaves for the next start.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

// As the update service announces it in "version.txt": major version and build, "2.0 2.3",
// which make "2.0.2.3". Empty when there is no service or no sound answer. Waits for the
// network: for workers.
Text AskForNewestVersion();
// Than the program that runs.
bool IsNewer(TextView version);

// Holds the path of the program that an update has replaced.
Text HandOverFile();
// Deletes that program; what is still in use is tried again at the next start.
void RemoveReplacedProgram();

}  // namespace vantorel
