// Tables as files that a spreadsheet reads right. Any thread.
#pragma once

#include "platform/disk.h"
#include "toolkit/table_cells.h"

namespace vantorel {

// Outlasts a power failure at once, like every text.
inline bool WriteTable(TextView path, TextView table) {
  return WriteFile(path, FileContent(path, table).raw());
}

}  // namespace vantorel
