// For what changes often, as at every key or at every pixel: it goes to disk a while after the
// first change, once for all that have come meanwhile, and surely before the program has ended. Any
// thread.
#pragma once

#include <chrono>
#include <functional>

#include "toolkit/text.h"

namespace vantorel {

// The last `save` that is given for a name runs, on a worker. It holds copies of what it writes:
// the window may be gone by then.
void SaveSoon(TextView name, std::function<void()> save,
              std::chrono::milliseconds after = std::chrono::milliseconds(500));
// At once, if it is due, and returns when it has been done: before what was saved is read.
void SaveNow(TextView name);
void SaveWhatIsDue();  // of every name

}  // namespace vantorel
