// The one place where events of the main window meet routines of folders that shell/ doesn't
// know. One function a theme, in a file of its own; main() calls each before the window opens.
#pragma once

namespace vantorel {

void BindTools();  // menu entries and buttons that open a window
void BindBatch();  // the download button, the links behind it and every site

}  // namespace vantorel
