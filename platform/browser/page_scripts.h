// The scripts that run in pages are the .js files of this folder, which the build puts into the
// program. What they reply, as the types of browser_view.h.
#pragma once

#include <QStringList>

#include "platform/browser_view.h"

namespace vantorel {

// The text of NAME.js.
QString PageScript(const QString& name);
// A call of the function `run` of NAME.js, which may use what `helpers` define.
QString CallOfScript(const QString& name, const QStringList& texts,
                     const QStringList& helpers = {});

PartOfPage PartIn(const Text& reply);  // of look_at_part.js
ListOnPage ListIn(const Text& reply);  // of look_at_list.js

}  // namespace vantorel
