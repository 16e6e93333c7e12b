// "Vantorel.xls", the table of the listing mode: one row for each item, one for each of its SKUs
// and one for each size of those. It grows as long as the program runs, and each batch folder gets
// it as it stands then. For the item's worker.
#pragma once

#include "sites/taobao/item_state.h"

namespace vantorel {

// Nothing happens outside the listing mode. The row is the item's own without a SKU name.
void AddListingRow(const ItemDownloadState& state, TextView skuName = {}, TextView size = {});
void WriteListingTable(const ItemDownloadState& state);

}  // namespace vantorel
