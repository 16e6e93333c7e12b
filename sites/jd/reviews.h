// The reviews of a JD item, saved as item/reviews.h tells. For the item's worker.
#pragma once

#include "item/item_download.h"

namespace vantorel {

void SaveJdReviews(ItemDownload& item, const Text& id);

}  // namespace vantorel
