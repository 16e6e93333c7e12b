// The boxes of the main window that say what a batch downloads and how. Batches read the
// boxes themselves; their keys in the settings file only bring them back at the next start.
#pragma once

#include "shell/main_window.h"

namespace vantorel {

// From the settings file, without raising events; `firstRun`: there is none yet, and the
// boxes as they are described go into it.
void RestoreOptionBoxes(MainWindow& window, bool firstRun);

// The advanced settings, or first the question whether titles are to be shown at all.
void OnSettingsButton();

// Their events, for the window's constructor.
void BindOptionBoxes(MainWindow& window);

}  // namespace vantorel
