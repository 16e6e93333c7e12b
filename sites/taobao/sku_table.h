// "SKU记录.xls": the colours of each item with their pictures, and the sizes and prices that each
// comes in. It grows as long as the program runs, and each batch folder gets it as it stands then.
// For the item's worker.
#pragma once

namespace vantorel {

struct ItemDownloadState;

// When the user wants the detailed record.
void AddItemToSkuTable(const ItemDownloadState& state);

}  // namespace vantorel
