// The reviews of an item, page by page, as the review settings want them: their pictures and
// videos, their texts in "评论内容.txt" and a table of them. Ends early when the user stops the
// batch, and tells that reviews are missing then. For the item's worker.
#pragma once

#include <functional>
#include <vector>

#include "fetch/replies.h"
#include "toolkit/text.h"

namespace vantorel {

class ItemDownload;

// A review with all that the site gives; what the user has hidden is left out later.
struct Review {
  Text time;
  Text day;  // stands in place of the time where the user doesn't want that; may be empty
  Text buyer, sku, comment;
  Text laterTime, laterComment;  // what the buyer added later
  Text pictureTitle;             // goes into the names of the pictures
  std::vector<Text> pictures;
  Text video;
};

struct ReviewPages {
  std::function<Page(int page)> read;  // counted from 1
  Sign sign;                           // of a page of reviews, with entries or without
  std::function<std::vector<Review>(const Text& page)> reviewsOn;
  // How many pages there are, where a page tells it; else 0. None behind the last is asked for.
  std::function<int64_t(const Text& page)> pageCount;
};

// A page that bears the sign and has no reviews ends them, and so does status 404. Any other reply
// without the sign is told as the item's trouble; what has arrived before it stays.
void SaveReviews(ItemDownload& item, TextView itemId, const ReviewPages& pages);

}  // namespace vantorel
