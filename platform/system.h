// What the program asks of the system around it. Any thread.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

// Folders, without a separator at the end.
Text SettingsFolder();  // Windows: the Windows folder; elsewhere the user's configuration
Text ProgramFolder();   // the user's data folder where the program's own can't be written
Text DesktopFolder();
Text ProgramFile();  // path of the running program
// Tests put a folder of their own under all of them.
void UseFoldersUnder(TextView folder);

// With the user's own programs; only http and https addresses, files and folders. False
// when that could not be asked for.
bool OpenAddress(TextView url);
bool OpenFile(TextView path);
bool OpenFolder(TextView path);
// Without waiting for its end.
bool StartProgram(TextView path);

// Puts a link to the running program on the desktop, and into the menu of programs.
bool CreateDesktopShortcut(TextView name, TextView description);

Text ClipboardText();
void SetClipboardText(TextView text);

void PlaySound(const Bytes& wave);  // returns at once
// Asks the system to switch the computer off. Tests put a function in its place.
void PowerOff();
void PowerOffWith(void (*instead)());

struct ScreenSize {
  int width = 0, height = 0;
};
ScreenSize ScreenArea();  // what is free for windows on the main screen

}  // namespace vantorel
