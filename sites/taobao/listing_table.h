// "Vantorel.xls", the table of the listing mode: one row for each item, one for each of its SKUs
// and one for each size of those. It grows as long as the program runs, and each batch folder gets
// it as it stands then. For the item's worker.
#pragma once

#include "sites/taobao/item_state.h"

namespace vantorel {

// The first place on the page that tells a price.
Text ListingPriceOn(TextView page);

// The item's own row without a SKU name. Nothing happens outside the listing mode.
void AddListingRow(const ItemDownloadState& state, TextView skuName = {}, TextView size = {});

}  // namespace vantorel
