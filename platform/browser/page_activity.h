// Whether a page still has something under way. The scripts that look at pages ask it.
#pragma once

#include <QString>

namespace vantorel {

// Runs before the page's own scripts, and among them.
const QString& ActivityScript();

// Functions for the scripts that look at a page, which run apart from its own, and so speak to the
// one above by events:
//   isBusy()              it waits for something that it has asked for
//   isBroken()            a server's error has come in place of that
//   isMoved(), isNew()    say that it was scrolled, or shows something new
//   isTurned()            what it has asked for until now no longer counts
//   waitsInVain()         nor does anything like it from now on
//   onTop(wanted)         two members of a PageActivity; `wanted` are elements
const QString& LookFunctions();

}  // namespace vantorel
