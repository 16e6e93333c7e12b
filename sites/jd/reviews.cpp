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
                .buyer = data["nickname"].text(),
                .sku = OnOneLine(OnOneLine(data["productColor"].text()) + " " +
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

}  // namespace

void SaveJdReviews(ItemDownload& item, const Text& id) {
  TextView list;  // the one that has answered
  int64_t lastPage = 0;
  const auto read = [&](TextView name, int page) {
    const Page reply =
        AskJd("https://" + Text(kReviewHost) + "/comment/" + name + ".action?productId=" + id +
                  "&score=" + (g_reviewAllReviews.on() ? "0" : "4") +
                  "&sortType=5&page=" + NumberText(page - 1) + "&pageSize=10&isShadowSku=0&fold=1",
              id);
    if (reply.trouble == Trouble::kNoConnection) item.Need(reply);
    const Json data = Json::OfReply(reply.text);
    std::vector<Review> reviews;
    for (const Json& review : data["comments"].items()) reviews.push_back(ReviewIn(review));
    if (!reviews.empty()) list = name;
    lastPage = IntegerOf(data["maxPage"].text());
    return reviews;
  };
  SaveReviews(item, id, [&](int page) {
    if (lastPage > 0 && page > lastPage) return std::vector<Review>();
    if (!list.empty()) return read(list, page);
    const std::vector<Review> reviews = read(kOfAllSkus, page);
    return reviews.empty() ? read(kOfThisSku, page) : reviews;
  });
}

}  // namespace vantorel
