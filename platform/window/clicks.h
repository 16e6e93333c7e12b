// Tells a double click from two clicks that met different things.
#pragma once

class QApplication;

namespace vantorel {

// From now on a click that follows another one at once, where that one has opened or closed
// something, reaches nobody: a double click on "确定" would tick a box in the window below.
void WatchClicks(QApplication* application);
// Whether the unit that hears a double click heard its first half too. The first may only have
// closed a menu. Window thread.
bool WasClickedBefore();

}  // namespace vantorel
