// The links of the main window outlast the program. Programs that run side by side keep a file
// each, "url.txt", "url_2.txt" and so on; the next start takes over what all that have ended, in
// whatever way, have left. Window thread.
#pragma once

#include <functional>

#include "toolkit/text.h"

namespace vantorel {

// While the window opens: from then on the links are kept in a file that is this program's alone.
Text TakeKeptLinks();
void KeepLinks(TextView links);  // a moment later
void LetGoOfKeptLinks();         // when the window has closed
// After that, unless another program has taken them over.
void ChangeKeptLinks(const std::function<Text(const Text&)>& change);

}  // namespace vantorel
