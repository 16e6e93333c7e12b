// What a tool window does with the main window. Window thread.
#pragma once

#include "platform/window.h"

namespace vantorel {

// What stands in the main link box, without its hint.
Text MainLinks();
// In place of what stands there, or added to it, as always while a batch runs.
void CopyLinksToMain(TextView links, bool replace);

// "确定" of the link collectors: the links of the result box go to the main link box, each once,
// and the window closes. They replace what stands there unless the user's option says otherwise or
// a batch runs. A result without a link (marker lines are none) gives a message and changes
// nothing. `before` runs when there are links, while the window is still open.
void AddLinksToMainList(Window& collector, const EditBox& result,
                        const std::function<void()>& before = {});

// The main window is hidden while the tool is minimised, and is back when that is restored or
// closed. At the end of the tool's constructor: its own onMove and onDestroy go on working.
void HideMainWindowWhileMinimised(Window& tool);

}  // namespace vantorel
