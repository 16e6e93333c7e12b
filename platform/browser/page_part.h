// The script behind BrowserView::LookAt.
#pragma once

#include <QString>

namespace vantorel {

// A function of ("none" | "to" | "on" | "around", selectors…) that scrolls, and returns the members
// of a PartOfPage as JSON.
const QString& LookAtScript();

}  // namespace vantorel
