// Saving what a result list shows as a table or as lines of text. Any thread.
#pragma once

#include "platform/window.h"

namespace vantorel {

// The selected rows without the first and the last column, as a table that Excel opens. Asks
// for the file, says in the tip that it was written, and opens it.
void ExportListRows(ListView& list, BalloonTip& tip, TextView suggestedName, Window* owner);

// Title and address (third and second column) of the ticked rows, one row a line.
void ExportCategoryTree(const ListView& list, Window* owner);

}  // namespace vantorel
