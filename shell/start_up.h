// What the main window does when it opens and when its size changes.
#pragma once

#include "shell/main_window.h"

namespace vantorel {

// For the window's constructor.
void BindStartUp(MainWindow& window);

}  // namespace vantorel
