#pragma once

#include "toolkit/text.h"

namespace vantorel {

class ItemDownload;

// The reviews of an item, page by page, by the review settings: their pictures, their texts in
// "评论内容.txt" and a table of them. Ends early when the user stops the batch.
void DownloadPinduoduoReviews(ItemDownload& item, TextView goodsId);

}  // namespace vantorel
