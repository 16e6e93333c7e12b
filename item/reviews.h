// The reviews of an item, page by page, as the review settings want them: their pictures and
// videos, their texts in "评论内容.txt" and a table of them. Ends early when the user stops the
// batch. For the item's worker.
#pragma once

#include <functional>
#include <vector>

#include "toolkit/text.h"

namespace vantorel {

class ItemDownload;

// As its site tells it, whatever of it the user wants to see.
struct Review {
  Text time;
  Text day;  // stands in place of the time where the user doesn't want that; may be empty
  Text buyer, sku, comment;
  Text laterTime, laterComment;  // what the buyer added later
  Text pictureTitle;             // goes into the names of the pictures
  std::vector<Text> pictures;
  Text video;
};

// `read` hands over a page of reviews, counted from 1, and none behind the last one.
void SaveReviews(ItemDownload& item, TextView itemId,
                 const std::function<std::vector<Review>(int page)>& read);

}  // namespace vantorel
