// The main window's box that says where downloads go: chosen or typed, and kept for the next start.
// Downloads ask SaveFolder() of wishes.h.
#pragma once

#include "shell/main_window.h"

namespace vantorel {

// The whole path of the folder that the box means: "~" is the user's home, and one that
// doesn't begin at the root lies in the program folder. Any thread.
Text TypedSaveFolder();

void RestoreSaveFolder(MainWindow& window);
// When the program starts and when a download begins. The user's folder may be gone, with his USB
// stick or his office's server: where downloads go instead, in words for him. Once it is there
// again it is taken again.
Text LookForLostSaveFolder();
// Stores the folder if the user has changed it.
void KeepSaveFolder();

// Its events, for the window's constructor.
void BindSaveFolder(MainWindow& window);

}  // namespace vantorel
