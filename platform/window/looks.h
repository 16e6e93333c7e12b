// What every window starts from: style, font and icon of the program.
#pragma once

namespace vantorel {

void SetUpLooks();  // window thread, once
// Colours or style have changed. Unless the program did it, its desktop has put in its own, as some
// do when their user chooses others. Window thread.
void KeepLook();

}  // namespace vantorel
