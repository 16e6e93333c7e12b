// 苏宁易购
#include <set>

#include "browser/item_reader.h"
#include "fetch/notices.h"
#include "item/item_download.h"
#include "item/page_parts.h"
#include "item/reviews.h"
#include "item/signs.h"
#include "item/sources_in_turn.h"
#include "shell/options.h"
#include "toolkit/escapes.h"
#include "toolkit/json.h"
#include "toolkit/regex.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

constexpr TextView kProductHost = "product.suning.com", kReviewHost = "review.suning.com";
constexpr TextView kReviewPictures = "https://image.suning.cn/uimg/ZR/share_order/";
constexpr TextView kSuningItself = "0000000000";
constexpr TextView kDescription = "id=\"productDetail\"";
constexpr TextView kColour = "clr-item";
constexpr TextView kVideoFile = R"(((?:https?:)?//[^"'\s<>]+\.mp4[^"'\s<>]*))";
constexpr size_t kPartDigits = 18, kSkusAtOnce = 20;
constexpr int kLastReviewPage = 50;

// As its interfaces want them.
struct Numbers {
  Text vendor, part, cluster;
};

Text ValueOf(TextView page, TextView key) {
  return Trim(FirstBehind(page, "\"" + Text(key) + "\"").text());
}

// "Ab.jpg_800w_800h_4e" is a copy of "Ab.jpg"; older pictures have their size in their names.
Text FullSize(const Text& address) {
  const Text whole =
      ReplacePattern(SecureAddress(address), R"((\.(?:jpe?g|png|gif))[_?].*$)", "$1");
  return ReplacePattern(whole, R"(_\d+x\d+(\.\w+)$)", "_800x800$1");
}

// The thumbnail of a video repeats the first picture, at times from another host.
std::vector<Text> MainPictures(TextView block) {
  std::vector<Text> pictures;
  std::set<Text> known;
  for (const Text& listed : AttributesIn(block, "src-large")) {
    const Text address = FullSize(listed);
    if (!address.empty() && known.insert(GetUrlPath(address)).second) pictures.push_back(address);
  }
  return pictures;
}

// The first picture of each of these SKUs, by its part number.
std::map<Text, Text> AskForPictures(ItemDownload& item, const std::vector<Text>& parts,
                                    const Text& vendor) {
  constexpr TextView kList = "\"mainPictureResponseList\"";
  std::map<Text, Text> pictures;
  for (size_t first = 0; first < parts.size(); first += kSkusAtOnce) {
    std::vector<Text> asked;
    for (size_t i = first; i < std::min(parts.size(), first + kSkusAtOnce); ++i) {
      asked.push_back(vendor + "-" + UrlEncodeGbk(parts[i]));
    }
    const Text reply =
        item.ReadIfAny("https://" + Text(kProductHost) + "/pds-web/ajax/batchMainPicutures/" +
                           Join(asked, "_") + "/clusterPicCallBack.html",
                       AnyOf({kList, IsOrderlyJson}));
    for (const Json& sku : Json::Behind(reply, kList).items()) {
      const Json picture = sku["mainPictureList"][0];
      const Text domain = FirstNotEmpty({picture["domain"].text(), sku["domain"].text()});
      pictures[PadLeftWithZeros(sku["cmmdtyCode"].text(), kPartDigits)] =
          WholeAddress(picture["pictureUrl"].text(), domain);
    }
  }
  return pictures;
}

std::vector<PictureToSave> SkuPictures(ItemDownload& item, TextView page, const Text& vendor) {
  std::vector<PictureToSave> pictures;
  std::vector<Text> parts;  // of those whose picture the page doesn't name, else empty
  for (const Text& choice : ElementsWith(ElementWith(page, "colorItemList"), kColour)) {
    const Text address = SourceOf(ElementWith(choice, "<img"), {"src2", "lazy-src"});
    const Text part = AttributeOf(choice, "sku");
    pictures.push_back({address, FirstNotEmpty({TextOfElementWith(choice, "<span"),
                                                AttributeOf(choice, "title")})});
    parts.push_back(address.empty() && !part.empty() ? PadLeftWithZeros(part, kPartDigits)
                                                     : Text());
  }
  std::map<Text, Text> told = AskForPictures(item, Distinct(parts), vendor);
  for (size_t i = 0; i < parts.size(); ++i) {
    if (!parts[i].empty()) pictures[i].address = told[parts[i]];
  }
  return Each(std::move(pictures), FullSize);
}

void SaveDescription(ItemDownload& item, TextView page, const Text& id) {
  const Text block = item.Inside(page, kDescription);
  RegexMatcher videos;  // also those that only a player's script or its settings name
  videos.Create(kVideoFile, Replace(Replace(block, "\\/", "/"), "&quot;", "\""));
  std::vector<Text> addresses;
  for (size_t i = 1; i <= videos.MatchCount(); ++i)
    addresses.push_back(SecureAddress(videos.MatchText(i)));
  int position = 0;
  for (const Text& address : Distinct(addresses)) {
    const Text number = ++position > 1 ? NumberText(position) : Text();
    item.SaveVideo(Replace(address, "&amp;", "&"), id + "_B" + number + ".mp4", "正在下载描述视频");
  }
  const Text html =
      WithPlainPictures(block, [](const Text& img) { return SourceOf(img, {"src2"}); });
  item.SaveDescription(html, {.rewrites = {}, .isPicture = HasPictureEnding, .everyImg = true});
}

// The site leaves out the ending, and at times all but the picture's number.
Text ReviewPicture(const Text& told) {
  const Text address = SecureAddress(told, kReviewPictures);
  return HasPictureEnding(address) ? FullSize(address) : address + ".jpg";
}

Text VideoAnywhereIn(const Json& data) {
  Text address = FirstMatch(data.text(), kVideoFile);
  for (const Json& part : data.items()) {
    if (address.empty()) address = VideoAnywhereIn(part);
  }
  return SecureAddress(address);
}

Review ReviewIn(const Json& data) {
  const Json goods = data["commodityInfo"], later = data["againReview"];
  Review review{
      .time = data["publishTime"].text(),
      .buyer = OnOneLine(data.At("userInfo.nickName").text()),
      .sku = OnOneLine(goods["charaterDesc1"].text() + " " + goods["charaterDesc2"].text()),
      .comment = OnOneLine(data["content"].text()),
      .laterTime = later["publishTime"].text(),
      .laterComment = OnOneLine(later["againContent"].text()),
      .pictures = data.At("picVideInfo.imageInfo").texts("url"),
      .video = VideoAnywhereIn(data["picVideInfo"])};
  review.pictureTitle = review.sku + "_" + review.buyer;
  for (const Text& id : data.Find("againReviewImgList").texts("imgId"))
    review.pictures.push_back(id);
  review.pictures = Distinct(Each(std::move(review.pictures), ReviewPicture));
  // The list has all reviews. One that isn't wanted stays as a blank, since a page without reviews
  // would end the reading.
  const bool isWanted =
      g_reviewAllReviews.on() || !review.pictures.empty() || !review.video.empty();
  return isWanted ? review : Review();
}

bool IsReviewList(const Text& reply) {
  return Json::OfReply(reply) && ContainsAny(reply, {"\"commodityReviews\"", "无评价数据"});
}

std::vector<Review> ReviewsOn(const Text& reply) {
  std::vector<Review> reviews;
  for (const Json& review : Json::OfReply(reply)["commodityReviews"].items()) {
    reviews.push_back(ReviewIn(review));
  }
  return reviews;
}

// The reviews are in one of four lists, and nothing on the page tells in which.
void SaveItemReviews(ItemDownload& item, const Text& id, const Numbers& numbers) {
  std::vector<TextView> lists = {"cluster", "general", "style", "package"};
  const auto read = [&](int page) {
    SourcesInTurn sources(item);
    for (size_t i = 0; i < lists.size() && page <= kLastReviewPage; ++i) {
      const Text request =
          Join({lists[i], numbers.cluster, numbers.part, numbers.vendor, "total", NumberText(page)},
               "-");
      const Page reply = ReadOnce("https://" + Text(kReviewHost) + "/ajax/cluster_review_lists/" +
                                  request + "-default-10-----reviewList.htm?callback=reviewList");
      if (ReviewsOn(sources.TakeIfAny(reply, IsReviewList)).empty()) continue;
      lists = {lists[i]};
      return reply;
    }
    sources.TellRefusal();
    return Page{.trouble = Trouble::kGone};  // no list has such a page
  };
  SaveReviews(item, id, {.read = read, .sign = IsReviewList, .reviewsOn = ReviewsOn});
}

Trouble Barrier(const Page& page) { return SaysItemIsGone(page) ? Trouble::kGone : Trouble::kNone; }

}  // namespace

void ScrapeSuningItem(ItemDownload& item) {
  const auto holdsItem = [](const Text& page) {
    return ContainsAny(page, {"src-large", kDescription});
  };
  const Text page = item.UsePage(ReadOrAskUser(item.link(), {holdsItem, Barrier}));
  const Text path = item.bareLink();
  const Text id = FirstMatch(path, R"(/(\d+)\.html)");
  const Numbers numbers{
      .vendor = FirstNotEmpty({FirstMatch(path, R"(/(\w{10})/\d+\.html)"), kSuningItself}),
      .part = UrlEncodeGbk(
          FirstNotEmpty({ValueOf(page, "partNumber"), PadLeftWithZeros(id, kPartDigits)})),
      .cluster = UrlEncodeGbk(ValueOf(page, "clusterId"))};
  item.Name({.title = FirstNotEmpty({ValueOf(page, "itemDisplayName"),
                                     TextOfElementWith(page, "itemDisplayName"), TitleOf(page)}),
             .id = id,
             .folder = "苏宁易购{id}_Vantorel",
             .shortcut = "苏宁易购ID：{id}"});
  if (item.Begin(Kind::kMain)) {
    const Text video =
        FirstNotEmpty({AttributeOf(ElementWith(page, "imgzoom_video_con"), "data-playUrl"),
                       ValueOf(page, "videoUrl")});
    if (Contains(video, "//") && !Contains(video, ".m3u8")) {
      item.SaveVideo(SecureAddress(video), id + "_A.mp4", "正在下载主图视频");
    }
    item.SaveMain(MainPictures(item.InsideList(page, "imgzoom-thumb-main")));
  }
  if (Contains(page, kColour) && item.Begin(Kind::kSku)) {
    item.SaveSku(SkuPictures(item, page, numbers.vendor), {.shrunk = true, .repeatsToo = true});
  }
  if (item.Begin(Kind::kDetail)) SaveDescription(item, page, id);
  if (item.IsRecognised() && !id.empty() && item.Begin(Kind::kReview))
    SaveItemReviews(item, id, numbers);
}

}  // namespace vantorel
