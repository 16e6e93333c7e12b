// Whether a page still has something under way. The scripts that look at pages ask it.
#pragma once

#include <QString>

namespace vantorel {

// Runs before the page's own scripts, and among them.
const QString& ActivityScript();

// Functions for the scripts that look at a page, which run apart from its own, and so speak to the
// one above by events. isBusy() is true while the page waits for something that it has asked for, and
// isBroken() once a server's error has come in place of that.
// isMoved() says that it was scrolled, isNew() that it shows something new, isTurned() that what it
// has asked for until now no longer counts, and waitsInVain() that the like of it never does.
// onTop(wanted elements) gives two members of a PageActivity.
const QString& LookFunctions();

}  // namespace vantorel
