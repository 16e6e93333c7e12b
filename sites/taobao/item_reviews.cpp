#include "sites/taobao/hosts.h"
#include "sites/taobao/item_state.h"
#include "sites/taobao/review_page.h"
#include "toolkit/search.h"

namespace vantorel {

void SaveItemReviews(ItemDownloadState& state) {
  const Text& link = state.item.link();
  const bool hasReviews = Contains(link, ".taobao.") || Contains(link, kTmallLabel);
  if (!hasReviews || state.itemId.empty() || !state.item.Begin(Kind::kReview)) return;
  const auto read = [&](int page) {
    return ReadDocument(
        ReviewPageAddress(link, state.itemId, state.facts.sellerId, page, g_reviewAllReviews.on()),
        {.headers = "Referer: " + link});
  };
  SaveReviews(state.item, state.itemId,
              {.read = read, .sign = IsReviewPage, .reviewsOn = ReviewsIn});
}

}  // namespace vantorel
