// The script behind BrowserView::PageSource.
#pragma once

#include <QString>

namespace vantorel {

// A function that returns the HTML of the page, or "" while only a part of it is there.
const QString& PageSourceScript();

}  // namespace vantorel
