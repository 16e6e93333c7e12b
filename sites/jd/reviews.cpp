#include "sites/jd/reviews.h"

#include "item/page_parts.h"
#include "item/reviews.h"
#include "sites/jd/item_page.h"
#include "sites/jd/picture_address.h"
#include "toolkit/json.h"

namespace vantorel {
namespace {

constexpr TextView kReviewHost = "club.jd.com";
constexpr TextView kReviewBucket = "shaidan";
constexpr TextView kOfAllSkus = "productPageComments", kOfThisSku = "skuProductPageComments";

Text Comment(const Json& content) {
  const Text text = OnOneLine(content.text());
  return text == "此用户未填写评价内容" ? Text() : text;
}

Review ReviewIn(const Json& data) {
  const Json later = data["afterUserComment"];
  Review review{.time = data["creationTime"].text(),
                .buyer = OnOneLine(data["nickname"].text()),
                .sku = Trim(OnOneLine(data["productColor"].text()) + " " +
                            OnOneLine(data["productSize"].text())),
                .comment = Comment(data["content"]),
                .laterTime = later["created"].text(),
                .laterComment = FirstNotEmpty(
                    {Comment(later["content"]), Comment(later.At("hAfterUserComment.content"))}),
                .video = SecureAddress(data.At("videos.0.remark").text())};
  review.pictureTitle = review.sku + "_" + review.buyer;
  for (const Json& list : {data["images"], data["afterImages"], later["afterImages"]}) {
    for (const Text& address : list.texts("imgUrl")) {
      review.pictures.push_back(JdPictureIn(kReviewBucket, address));
    }
  }
  review.pictures = Distinct(std::move(review.pictures));
  return review;
}

std::vector<Review> ReviewsOn(const Text& reply) {
  std::vector<Review> reviews;
  for (const Json& review : Json::OfReply(reply)["comments"].items()) {
    reviews.push_back(ReviewIn(review));
  }
  return reviews;
}

int64_t PageCountOn(const Text& reply) { return IntegerOf(Json::OfReply(reply)["maxPage"].text()); }

}  // namespace

void SaveJdReviews(ItemDownload& item, const Text& id) {
  TextView list;  // the one that has the reviews
  int64_t pageCount = 0;
  const auto ask = [&](TextView name, int page) {
    const Page reply =
        AskJd("https://" + Text(kReviewHost) + "/comment/" + name + ".action?productId=" + id +
                  "&score=" + (g_reviewAllReviews.on() ? "0" : "4") +
                  "&sortType=5&page=" + NumberText(page - 1) + "&pageSize=10&isShadowSku=0&fold=1",
              id);
    if (!ReviewsOn(reply.text).empty()) {
      list = name;
      pageCount = PageCountOn(reply.text);
    }
    return reply;
  };
  // "{}" is a list without reviews, unless an earlier page has told that more are to come.
  const auto isList = [&](const Text& reply) {
    const Json data = Json::OfReply(reply);
    return data["comments"].IsList() || data["maxPage"] || (Trim(reply) == "{}" && pageCount == 0);
  };
  const auto read = [&](int page) {
    if (!list.empty()) return ask(list, page);
    const Page all = ask(kOfAllSkus, page);
    // The reviews of one SKU are only some of all, so they don't make up for a refusal.
    const bool hasNone = all.trouble == Trouble::kGone || (list.empty() && isList(all.text));
    return hasNone ? ask(kOfThisSku, page) : all;
  };
  SaveReviews(item, id,
              {.read = read, .sign = isList, .reviewsOn = ReviewsOn, .pageCount = PageCountOn});
}

}  // namespace vantorel
