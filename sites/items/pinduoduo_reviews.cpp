#include "sites/items/pinduoduo_reviews.h"

#include <set>

#include "batch/batch_stop.h"
#include "batch/hosts.h"
#include "batch/item_download.h"
#include "batch/relay.h"
#include "platform/disk.h"
#include "toolkit/dates.h"
#include "toolkit/names.h"
#include "toolkit/records.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr TextView kReviewStart = "{\"uin\":";

struct Review {
  Text place;  // page + "_" + position
  Text time, buyer, sku, comment;
  Text laterTime, laterComment;  // what the buyer added later

  bool wanted = false;
};

Text ReadReviews(TextView goodsId, int page) {
  const Text address = "http://" + Text(kPinduoduoReviewHost) + "/reviews/" + goodsId +
                       "/list?page=" + NumberText(page) +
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

bool IsWanted(TextView comment) {
  const Text excluded = g_reviewExcludeWords;
  if (comment.empty() || ContainsAnyKeyword(comment, excluded)) return false;
  return !g_reviewFilterLength.on() || static_cast<int>(comment.size()) >= g_reviewMinLength.get();
}

Review ReadReview(TextView text, Text place) {
  Review review{.place = std::move(place)};
  review.time = g_reviewShowTime.on() ? TimeText(text, ",\"time\":")
                                      : GetTextBetween(text, "review/", "/");
  review.comment = GetTextBetween(text, "comment\":\"", "\"");
  const Text later = GetTextBetween(text, "{\"time\":", "}");
  review.laterComment = GetTextBetween(later, "comment\":\"", "\"");
  if (!review.laterComment.empty()) review.laterTime = TimeText(text, "{\"time\":");
  if (g_reviewShowSku.on()) review.sku = Trim(Join(Pieces(text, "spec_value\":\"", "\""), " "));
  if (g_reviewShowBuyer.on()) review.buyer = GetTextBetween(text, "\"name\":\"", "\"");
  review.wanted = IsWanted(review.comment);
  return review;
}

Text InBrackets(const Text& text) { return text.empty() ? text : "（" + text + "）"; }

Text Number(const Review& review) {
  return g_reviewNumberMatch.on() ? InBrackets(review.place) : Text();
}

void AddLines(const Review& review, std::set<Text>& known, Text& lines) {
  const Text head = Number(review) + InBrackets(review.sku) + InBrackets(review.buyer);
  if (known.insert(review.comment).second || !g_reviewFilterRepeats.on()) {
    lines += review.time + head + review.comment + "\r\n";
  }
  if (!review.laterComment.empty()) {
    lines += review.laterTime + head + review.laterComment + "\r\n";
  }
  lines += "\r\n";
}

Text TableRow(const Review& review) {
  const auto quoted = [](TextView cell) {
    return "\"" + Replace(TableCell(cell), "\"", "\"\"") + "\"";
  };
  return quoted(review.place) + "\t" + review.time + "\t" + quoted(review.buyer) + "\t" +
         quoted(review.sku) + "\t" + quoted(review.comment) + "\t" + quoted(review.laterTime) +
         "\t" + quoted(review.laterComment) + "\r\n";
}

void SavePictures(ItemDownload& item, TextView text, const Review& review) {
  const Text who = CleanTitleForFileName(GetTextBetween(text, "spec_value\":\"", "\"") + "_" +
                                         GetTextBetween(text, "name\":\"", "\""));
  std::vector<PictureToSave> pictures;
  for (const Text& address : Pieces(text, "\"url\":\"", "\"")) {
    const Text position = NumberText(pictures.size() + 1);
    pictures.push_back(
        {WholeAddress(address), Number(review) + who + "_" + review.place + "_" + position});
  }
  item.SaveNamed(pictures);
}

}  // namespace

void DownloadPinduoduoReviews(ItemDownload& item, TextView goodsId) {
  Text lines, table;
  std::set<Text> comments;
  for (int page = g_reviewStartPage; page <= g_reviewEndPage && !BatchStopRequested(); ++page) {
    const std::vector<Text> reviews = Pieces(ReadReviews(goodsId, page), kReviewStart);
    if (reviews.empty()) break;
    for (size_t i = 0; i < reviews.size() && (i == 0 || !BatchStopRequested()); ++i) {
      const Review review = ReadReview(reviews[i], NumberText(page) + "_" + NumberText(i + 1));
      if (review.wanted) {
        AddLines(review, comments, lines);
        table += TableRow(review);
      }
      SavePictures(item, reviews[i], review);
    }
    WriteFile(item.kindFolder() + "评论内容.txt", lines);
  }
  if (table.empty()) return;
  WriteFile(item.kindFolder() + "评论表格" + SafeName(goodsId) + ".xls",
            "对应编号\t评论时间\t买家\tsku名称\t评论内容\t追评时间\t追评内容\r\n" + table);
}

}  // namespace vantorel
