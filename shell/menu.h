// What the main window's menus and small buttons do by themselves. The entries and buttons
// that open a window stand in the table of app/bind_tools.cpp.
#pragma once

#include "shell/main_window.h"

namespace vantorel {

void ShowAbout();
void OpenHomePage();
void SendDesktopShortcut();
// The folder in the save-folder box, in the file manager.
void OpenSaveFolder();

// Save folder, look, popup menus, the maker's links and the notices that come by themselves;
// for the window's constructor.
void BindMenu(MainWindow& window);

}  // namespace vantorel
