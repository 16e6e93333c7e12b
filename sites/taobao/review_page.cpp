#include "sites/taobao/review_page.h"

#include "sites/taobao/hosts.h"
#include "sites/taobao/picture_address.h"
#include "toolkit/html.h"
#include "toolkit/json.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// The first of these members that has a text.
Text Member(const Json& review, std::initializer_list<TextView> paths) {
  constexpr Rewrite kRows[] = {{"\r"}, {"\n", " "}, {"\"", "”"}, {"&nbsp;", " "}};
  for (TextView path : paths) {
    const Text text = review.At(path).text();
    if (!text.empty()) return StripHtmlTags(Rewritten(text, kRows));
  }
  return {};
}

// At any depth: what the buyer added later has pictures too.
void AddPictures(const Json& data, std::vector<Text>& pictures) {
  for (const auto& [key, value] : data.members()) {
    if (key == "url" && !value.text().empty()) pictures.push_back(value.text());  // Taobao
    if (key != "pics") continue;                                                  // Tmall
    for (const Text& address : value.texts()) pictures.push_back("//" + After(address, "//"));
  }
  for (const Json& part : data.items()) AddPictures(part, pictures);
}

Review ReviewIn(const Json& data) {
  Review review;
  review.time = Member(data, {"rateDate", "date"});
  review.comment = Member(data, {"rateContent", "content"});
  review.laterTime =
      Member(data, {"append.commentTime", "appendList.0.commentTime", "appendComment.commentTime"});
  review.laterComment =
      Member(data, {"append.content", "appendList.0.content", "appendComment.content"});
  review.buyer = Member(data, {"displayUserNick", "user.nick", "nick"});
  review.sku = Member(data, {"auctionSku", "auction.sku", "sku"});
  review.pictureTitle = review.sku + "_" + review.buyer;
  AddPictures(data, review.pictures);
  for (Text& picture : review.pictures) picture = FullSizePicture(picture);
  review.video = data.Find("cloudVideoUrl").text();
  return review;
}

constexpr TextView kLists[] = {"\"comments\"", "\"rateList\""};  // Taobao's, Tmall's

}  // namespace

Text ReviewPageAddress(TextView link, TextView itemId, TextView sellerId, int page, bool all) {
  if (Contains(link, kTmallLabel)) {
    return "https://" + Text(kTmallRateHost) + "/list_detail_rate.htm?itemId=" + itemId +
           "&sellerId=" + sellerId + "&order=3&currentPage=" + NumberText(page) +
           (all ? "" : "&picture=1");
  }
  return "https://" + Text(kTaobaoRateHost) + "/feedRateList.htm?auctionNumId=" + itemId +
         "&userNumId=" + sellerId + "&currentPageNum=" + NumberText(page) +
         "&pageSize=20&rateType=" + (all ? "" : "3");
}

bool IsReviewPage(const Text& reply) {
  return Json::OfReply(reply) && ContainsAny(reply, {kLists[0], kLists[1]});
}

std::vector<Review> ReviewsIn(TextView reply) {
  std::vector<Review> reviews;
  for (TextView list : kLists) {
    for (const Json& entry : Json::Behind(reply, list).items()) {
      Review review = ReviewIn(entry);
      if (!review.time.empty()) reviews.push_back(std::move(review));  // else it isn't one
    }
  }
  return reviews;
}

}  // namespace vantorel
