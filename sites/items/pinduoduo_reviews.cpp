#include "sites/items/pinduoduo_reviews.h"

#include "fetch/relay.h"
#include "item/item_download.h"
#include "item/page_parts.h"
#include "item/reviews.h"
#include "toolkit/dates.h"
#include "toolkit/escapes.h"
#include "toolkit/json.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr TextView kPinduoduoReviewHost = "apiv3.yangkeduo.com";

constexpr TextView kReviewStart = "{\"uin\":", kSpecs = "\"specs\":", kLater = "{\"time\":";

// The text of each review. Where they name no buyer's number, they begin at their SKU.
std::vector<Text> ReviewTexts(TextView reply) {
  const Text text = Replace(reply, "{\"uid\":", kReviewStart);
  if (Contains(text, kReviewStart)) return Pieces(text, kReviewStart);
  return Each(Pieces(text, kSpecs), [](const Text& behind) { return Text(kSpecs) + behind; });
}

bool IsReviewPage(const Text& reply) {
  const Json data = Json::OfReply(reply);
  if (!data) return false;
  const bool isError = data["error_code"] || data["success"].text() == "false";
  return !ReviewTexts(reply).empty() || (data["data"].IsList() && !isError);
}

Page ReadPage(TextView goodsId, int page) {
  const Text address = "http://" + Text(kPinduoduoReviewHost) + "/reviews/" +
                       UrlEncodeGbk(goodsId) + "/list?page=" + NumberText(page) +
                       "&size=20&picture=" + (g_reviewAllReviews.on() ? "0" : "1");
  const Page reply = ReadOnce(address);
  if (IsReviewPage(reply.text)) return reply;
  const Page relayed{FetchThroughRelay(address)};
  return IsReviewPage(relayed.text) ? relayed : reply;
}

// The first string behind the key, as the buyer typed it: `\"` and `\u4e2d` are characters.
Text Words(TextView text, TextView key) {
  const size_t at = Find(text, Text(key) + ":\"", 0, Letters::kAnyCase);
  return at == kNotFound ? Text() : OnOneLine(Json::Parse(text, at + key.size() + 1).text());
}

std::vector<Text> AllTexts(TextView text, TextView key) {
  std::vector<Text> texts;
  for (const Json& value : Json::AllBehind(text, key)) texts.push_back(value.text());
  return texts;
}

Text TimeText(TextView review, TextView marker) {
  const int64_t stamp = IntegerOf(GetTextBetween(review, marker, ","));
  return FormatDateTime(UnixTimeToDateTime(stamp));
}

Review ReviewIn(TextView text) {
  Review review;
  review.time = TimeText(text, ",\"time\":");
  review.day = GetTextBetween(Remove(text, "\\"), "review/", "/");
  review.comment = Words(text, "comment\"");
  review.laterComment =
      OnOneLine(Json::Parse(Text(kLater) + After(text, kLater))["comment"].text());
  if (!review.laterComment.empty()) review.laterTime = TimeText(text, kLater);
  // "specs" is a list, or a string that holds one.
  const std::vector<Text> specs =
      AllTexts(FirstNotEmpty({Words(text, "\"specs\""), Text(text)}), "\"spec_value\"");
  review.sku = OnOneLine(Join(specs, " "));
  review.buyer = Words(text, "\"name\"");
  review.pictureTitle = (specs.empty() ? Text() : specs[0]) + "_" + Words(text, "name\"");
  review.pictures = AllTexts(text, "\"url\"");
  return review;
}

std::vector<Review> ReviewsOn(const Text& reply) {
  std::vector<Review> reviews;
  for (const Text& text : ReviewTexts(reply)) reviews.push_back(ReviewIn(text));
  return reviews;
}

}  // namespace

void DownloadPinduoduoReviews(ItemDownload& item, TextView goodsId) {
  SaveReviews(item, goodsId,
              {.read = [&](int page) { return ReadPage(goodsId, page); },
               .sign = IsReviewPage,
               .reviewsOn = ReviewsOn});
}

}  // namespace vantorel
