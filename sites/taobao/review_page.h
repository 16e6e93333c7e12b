// The reviews of Taobao's and Tmall's items, as the sites' rating service tells them. Pure
// functions of text.
#pragma once

#include <vector>

#include "item/reviews.h"

namespace vantorel {

// Where a page of them is, counted from 1. All of them, or those with pictures alone.
Text ReviewPageAddress(TextView link, TextView itemId, TextView sellerId, int page, bool all);
bool IsReviewPage(const Text& reply);  // with reviews or without
std::vector<Review> ReviewsIn(TextView reply);

}  // namespace vantorel
