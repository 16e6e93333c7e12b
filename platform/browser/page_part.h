// The script behind BrowserView::LookAt.
#pragma once

#include <QString>

#include "platform/browser_view.h"

namespace vantorel {

// A function of ("none" | "to" | "on" | "around", selectors…) that scrolls, and returns the members
// of a PartOfPage as JSON.
const QString& LookAtScript();
PartOfPage PartIn(const Text& reply);

}  // namespace vantorel
