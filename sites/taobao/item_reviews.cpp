#include "platform/web_requests.h"
#include "sites/taobao/hosts.h"
#include "sites/taobao/item_state.h"
#include "sites/taobao/review_page.h"
#include "toolkit/search.h"

namespace vantorel {

// Strangers are shown few reviews, if any; then there are none.
void SaveItemReviews(ItemDownloadState& state) {
  const Text& link = state.item.link();
  const bool hasReviews = Contains(link, ".taobao.") || Contains(link, kTmallLabel);
  if (!hasReviews || state.itemId.empty() || !state.item.Begin(Kind::kReview)) return;
  SaveReviews(state.item, state.itemId, [&](int page) {
    Text headers = "Referer: " + link;
    const Text address =
        ReviewPageAddress(link, state.itemId, state.facts.sellerId, page, g_reviewAllReviews.on());
    return ReviewsIn(WebRequestText(address, {.headers = &headers}));
  });
}

}  // namespace vantorel
