#include "sites/taobao/review_page.h"

#include "sites/taobao/hosts.h"
#include "sites/taobao/picture_address.h"
#include "toolkit/encoding.h"
#include "toolkit/html.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// The objects of a script's text, but not those inside them. Braces in its strings don't count.
std::vector<Text> Objects(TextView script) {
  std::vector<Text> objects;
  int depth = 0;
  bool quoted = false;
  size_t start = 0;
  for (TextView rest = script; !rest.empty();) {
    const size_t at = script.size() - rest.size();
    const char32_t c = TakeCharacter(rest);
    if (c == '\\' && !rest.empty()) {
      TakeCharacter(rest);
    } else if (c == '"') {
      quoted = !quoted;
    } else if (!quoted && c == '{' && depth++ == 0) {
      start = at;
    } else if (!quoted && c == '}' && depth > 0 && --depth == 0) {
      objects.emplace_back(script.substr(start, at + 1 - start));
    }
  }
  return objects;
}

// The first member of these names that has a text.
Text Member(TextView object, std::initializer_list<TextView> names) {
  for (TextView name : names) {
    const Text text = GetTextBetween(object, "\"" + Text(name) + "\":\"", "\"", 0, Letters::kExact);
    if (!text.empty()) return StripHtmlTags(Replace(text, "&nbsp;", " "));
  }
  return {};
}

std::vector<Text> PicturesOf(TextView review) {
  std::vector<Text> pictures;
  for (const Text& picture : Pieces(review, "\"url\":\"", "\"")) {  // Taobao
    pictures.push_back(FullSizePicture(picture));
  }
  for (const Text& list : Pieces(review, "\"pics\":[", "]")) {  // Tmall
    for (const Text& picture : Pieces(list, "//", "\"")) {
      pictures.push_back(FullSizePicture("//" + picture));
    }
  }
  return pictures;
}

Review ReviewIn(TextView text) {
  Text own(text);  // without what others say in it
  for (const Text& part : Objects(text.substr(1))) own = Remove(own, part);
  Text later;
  for (TextView start : {"\"append\":{", "\"appendList\":[{", "\"appendComment\":{"}) {
    if (later.empty()) later = After(text, start);
  }
  Review review;
  review.time = Member(own, {"rateDate", "date"});
  review.comment = Member(own, {"rateContent", "content"});
  review.laterTime = Member(later, {"commentTime"});
  review.laterComment = Member(later, {"content"});
  review.buyer = Member(text, {"displayUserNick", "nick"});
  review.sku = Member(text, {"auctionSku", "sku"});
  review.pictureTitle = review.sku + "_" + review.buyer;
  review.pictures = PicturesOf(text);
  review.video = Member(text, {"cloudVideoUrl"});
  return review;
}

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

std::vector<Review> ReviewsIn(TextView reply) {
  constexpr Rewrite kRows[] = {{"\\n", " "}, {"\\r"}, {"\\\"", "”"}, {"\\/", "/"}};
  const Text plain = Rewritten(reply, kRows);
  std::vector<Review> reviews;
  for (TextView list : {"\"comments\":[", "\"rateList\":["}) {
    for (const Text& object : Objects(After(plain, list))) {
      Review review = ReviewIn(object);
      if (!review.time.empty()) reviews.push_back(std::move(review));  // else it isn't one
    }
  }
  return reviews;
}

}  // namespace vantorel
