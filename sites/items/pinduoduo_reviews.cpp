#include "sites/items/pinduoduo_reviews.h"

#include "fetch/relay.h"
#include "item/item_download.h"
#include "item/reviews.h"
#include "toolkit/dates.h"
#include "toolkit/escapes.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr TextView kPinduoduoReviewHost = "apiv3.yangkeduo.com";

constexpr TextView kReviewStart = "{\"uin\":";

Text ReadPage(TextView goodsId, int page) {
  const Text address = "http://" + Text(kPinduoduoReviewHost) + "/reviews/" +
                       UrlEncodeGbk(goodsId) + "/list?page=" + NumberText(page) +
                       "&size=20&picture=" + (g_reviewAllReviews.on() ? "0" : "1");
  Text reviews = ReadPlain(address);
  if (reviews.empty() || Contains(reviews, "<title>登录</title>", Letters::kAnyCase) ||
      Contains(reviews, "error_code", Letters::kAnyCase)) {
    reviews = FetchThroughRelay(address);
  }
  reviews = Replace(Remove(Replace(reviews, "\\n", " "), "\\"), "{\"uid\":", kReviewStart);
  return Contains(reviews, kReviewStart) ? reviews : Replace(reviews, "\"specs\":", kReviewStart);
}

Text TimeText(TextView review, TextView marker) {
  const int64_t stamp = IntegerOf(GetTextBetween(review, marker, ","));
  return FormatDateTime(UnixTimeToDateTime(stamp));
}

Review ReviewIn(TextView text) {
  Review review;
  review.time = TimeText(text, ",\"time\":");
  review.day = GetTextBetween(text, "review/", "/");
  review.comment = GetTextBetween(text, "comment\":\"", "\"");
  const Text later = GetTextBetween(text, "{\"time\":", "}");
  review.laterComment = GetTextBetween(later, "comment\":\"", "\"");
  if (!review.laterComment.empty()) review.laterTime = TimeText(text, "{\"time\":");
  review.sku = Trim(Join(Pieces(text, "spec_value\":\"", "\""), " "));
  review.buyer = GetTextBetween(text, "\"name\":\"", "\"");
  review.pictureTitle =
      GetTextBetween(text, "spec_value\":\"", "\"") + "_" + GetTextBetween(text, "name\":\"", "\"");
  review.pictures = Pieces(text, "\"url\":\"", "\"");
  return review;
}

}  // namespace

void DownloadPinduoduoReviews(ItemDownload& item, TextView goodsId) {
  SaveReviews(item, goodsId, [&](int page) {
    std::vector<Review> reviews;
    for (const Text& text : Pieces(ReadPage(goodsId, page), kReviewStart)) {
      reviews.push_back(ReviewIn(text));
    }
    return reviews;
  });
}

}  // namespace vantorel
