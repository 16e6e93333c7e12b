// What a page has asked for. The scripts that look at pages ask it.
#pragma once

#include <QString>

#include "platform/browser_view.h"
#include "toolkit/json.h"

namespace vantorel {

// Runs before the page's own scripts, and among them.
const QString& ActivityScript();

// For the scripts that look at a page, which run apart from its own, and so speak to the one above
// by events: activity(wanted) has the members of a PageActivity. `wanted` are elements.
const QString& LookFunctions();
PageActivity ActivityIn(const Json& look);
int NumberIn(const Json& look, TextView name);

}  // namespace vantorel
