#include "item/reviews.h"

#include <set>

#include "item/item_download.h"
#include "platform/disk.h"
#include "platform/worker.h"
#include "toolkit/names.h"
#include "toolkit/records.h"
#include "toolkit/search.h"
#include "toolkit/table_cells.h"

namespace vantorel {
namespace {

Text InBrackets(const Text& text) { return text.empty() ? text : "（" + text + "）"; }

// `place` is page + "_" + position.
Text Number(const Text& place) { return g_reviewNumberMatch.on() ? InBrackets(place) : Text(); }

bool IsWanted(TextView comment) {
  const Text excluded = g_reviewExcludeWords;
  if (comment.empty() || ContainsAnyKeyword(comment, excluded)) return false;
  return !g_reviewFilterLength.on() || static_cast<int>(comment.size()) >= g_reviewMinLength.get();
}

void LeaveOutWhatIsHidden(Review& review) {
  if (!g_reviewShowTime.on()) review.time = review.day;
  if (!g_reviewShowSku.on()) review.sku.clear();
  if (!g_reviewShowBuyer.on()) review.buyer.clear();
}

void AddLines(const Review& review, const Text& place, std::set<Text>& known, Text& lines) {
  const Text head = Number(place) + InBrackets(review.sku) + InBrackets(review.buyer);
  if (known.insert(review.comment).second || !g_reviewFilterRepeats.on()) {
    lines += review.time + head + review.comment + "\r\n";
  }
  if (!review.laterComment.empty()) {
    lines += review.laterTime + head + review.laterComment + "\r\n";
  }
  lines += "\r\n";
}

Text TableRow(const Review& review, const Text& place) {
  const auto quoted = [](TextView text) { return QuotedCell(WithoutBreaks(text)); };
  return TableLine({quoted(place), TableCell(review.time), quoted(review.buyer), quoted(review.sku),
                    quoted(review.comment), quoted(review.laterTime), quoted(review.laterComment)});
}

// New reviews push the older ones down, and many buyers are called "匿名用户": without these digits
// a later run would replace the file of another review. The same address gives the same
// digits, so that nothing is saved twice.
Text DigitsOf(TextView address) {
  constexpr size_t kDigits = 5;
  Text digits = Md5Hex(BytesOfText(address));
  std::erase_if(digits, [](char c) { return c < '0' || c > '9'; });
  return PadLeftWithZeros(digits.substr(0, kDigits), kDigits);
}

void SaveMedia(ItemDownload& item, const Review& review, const Text& place) {
  const Text name = Number(place) + CleanTitleForFileName(review.pictureTitle) + "_" + place;
  std::vector<PictureToSave> pictures;
  for (const Text& address : review.pictures) {
    const Text whole = WholeAddress(address);
    pictures.push_back({whole, name + "_" + NumberText(pictures.size() + 1) + DigitsOf(whole)});
  }
  item.SaveNamed(pictures);
  item.SaveVideo(review.video, name + ".mp4", "正在下载评论视频");
}

}  // namespace

void SaveReviews(ItemDownload& item, TextView itemId, const ReviewPages& pages) {
  Text lines, table;
  std::set<Text> comments;
  int64_t pageCount = 0;
  bool isCutShort = false;  // by the user's stop
  for (int page = g_reviewStartPage; page <= g_reviewEndPage && !isCutShort; ++page) {
    if (pageCount > 0 && page > pageCount) break;
    isCutShort = WindingDown();
    if (isCutShort) break;
    const Text text = item.NeedIfAny(pages.read(page), pages.sign);
    if (pages.pageCount) pageCount = pages.pageCount(text);
    std::vector<Review> reviews = pages.reviewsOn(text);
    if (reviews.empty()) break;
    for (size_t i = 0; i < reviews.size() && !isCutShort; ++i) {
      Review& review = reviews[i];
      const Text place = NumberText(page) + "_" + NumberText(i + 1);
      LeaveOutWhatIsHidden(review);
      if (IsWanted(review.comment)) {
        AddLines(review, place, comments, lines);
        table += TableRow(review, place);
      }
      SaveMedia(item, review, place);
      isCutShort = WindingDown() && i + 1 < reviews.size();
    }
    item.WriteText(item.kindFolder(), "评论内容.txt", lines);
  }
  if (isCutShort) item.progress().CountMissing(Trouble::kMissing, KindOf(Kind::kReview).name);
  if (table.empty()) return;
  item.WriteText(item.kindFolder(), "评论表格" + SafeName(itemId) + ".xls",
                 "对应编号\t评论时间\t买家\tsku名称\t评论内容\t追评时间\t追评内容\r\n" + table);
}

}  // namespace vantorel
