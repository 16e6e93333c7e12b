/*
 * Collects how the links of a batch ended and words the result. Add sorts each outcome into groups
 * that share a reason or remark; Sorted puts the gravest first, and both ClosingLine and Details
 * read the groups in that order. The counters count links, while a group's lines can name one link
 * under several remarks.
 */
#include "batch/batch_report.h"

#include <algorithm>
#include <tuple>

#include "toolkit/search.h"

namespace vantorel {
namespace {

// The status line beside the maker's labels holds some fifty characters of two bytes.
constexpr size_t kRoom = 100;
constexpr TextView kFullStop = "。";

// A disk that takes nothing matters more than whatever else is known of the link.
Text ReasonOf(const LineOutcome& outcome) {
  if (outcome.words.empty() || outcome.trouble == Trouble::kCannotWrite) {
    return TroubleText(outcome.trouble);
  }
  // ClosingLine puts its own full stop behind the reason. Without the cut, a reason with the mark
  // and the same one without it would also form two groups.
  constexpr TextView kEnd = "！";
  const TextView words = outcome.words;
  return EndsWith(words, kEnd) ? words.substr(0, words.size() - kEnd.size()) : words;
}

// "需要登录或验证" of "需要登录或验证，请用…"
Text InShort(TextView reason) { return UpTo(UpTo(reason, "，"), "（"); }

}  // namespace

void BatchReport::Add(TextView link, const LineOutcome& outcome) {
  newFiles_ += outcome.newFiles;
  if (outcome.trouble != Trouble::kNone) {
    ++failed_;
    Group& group = GroupOf(ReasonOf(outcome), true);
    group.lines.push_back(group.words + "：" + link);
    group.isUrgent = outcome.trouble == Trouble::kCannotWrite;
  }
  // Counts the link once, however many remarks it has. A failed link can have remarks too and then
  // counts in both numbers.
  if (!outcome.remarks.empty()) ++remarked_;
  for (const ItemRemark& remark : outcome.remarks) {
    Group& group = GroupOf(remark.words, false);
    group.pictures += remark.pictures;
    const Text count = remark.pictures > 0 ? NumberText(remark.pictures) + " " : Text();
    // Sum puts "商品" in front of such words, which the leading "的" needs; in a link's line that
    // noun is missing, so it goes.
    const Text words = StartsWith(remark.words, "的") ? After(remark.words, "的") : remark.words;
    group.lines.push_back(count + words + "：" + link);
  }
}

// The same words as a failure and as a remark make two groups. The reference holds only until the
// next new group, which may move the vector's elements.
BatchReport::Group& BatchReport::GroupOf(const Text& words, bool isFailure) {
  const auto same = std::ranges::find_if(groups_, [&](const Group& group) {
    return group.words == words && group.isFailure == isFailure;
  });
  return same != groups_.end() ? *same : groups_.emplace_back(words, isFailure);
}

std::vector<BatchReport::Group> BatchReport::Sorted() const {
  std::vector<Group> groups = groups_;
  // Descending: failures, among them urgent ones, then the group with more lines. Failures of 2
  // and 3 links and a remark on 9 come out as 3, 2, 9. Equal groups keep the order in which they
  // first appeared.
  std::ranges::stable_sort(groups, std::greater(), [](const Group& group) {
    return std::tuple(group.isFailure, group.isUrgent, group.lines.size());
  });
  return groups;
}

Text BatchReport::Group::Sum() const {
  const Text items = NumberText(lines.size()) + " 个";
  if (isFailure) return items + "地址：" + words;
  return (pictures > 0 ? NumberText(pictures) + " " : items + "商品") + words;
}

Text BatchReport::ClosingLine(TextView progressLabel, BatchEnd end) const {
  const bool stopped = end == BatchEnd::kStopped;
  const Text progress = "（" + Text(progressLabel) + "）";
  const std::vector<Group> groups = Sorted();
  const auto line = [&](bool inShort) {
    Text text;
    if (allWhole()) {
      text = progress + (stopped ? "已停止下载！" : "全部下载完毕！");
    } else {
      // There is a first group here and it is a failure, since Add makes a group for each link
      // that it counts as failed.
      const Text& reason = groups[0].words;
      const bool hasOthers = groups.size() > 1 && groups[1].isFailure;
      text = NumberText(failed_) + "个地址未下载成功" + (stopped ? "，已停止下载" : "") + progress +
             "：" + (inShort ? InShort(reason) : reason) + (hasOthers ? "等" : "") + kFullStop;
    }
    const bool hasOneRemark =
        remarked_ > 0 && std::ranges::count(groups, false, &Group::isFailure) == 1;
    // Remarks sort behind failures, so the single remark group is the last one.
    if (hasOneRemark && !inShort) {
      text += groups.back().Sum() + kFullStop;
    } else if (remarked_ > 0) {
      text += NumberText(remarked_) + " 个商品有备注。";
    }
    if (passedOver_ > 0 && (allWhole() || !inShort)) {
      text += "另有 " + NumberText(passedOver_) + " 个地址以前下载过，已跳过。";
    }
    return groups.empty() ? text : text + "鼠标停在此处可查看。";
  };
  const Text whole = line(false);
  // The short form cuts the reason at its first comma or bracket, only counts the remarks, and
  // leaves out skipped links if something failed. It isn't measured again.
  return whole.size() <= kRoom ? whole : line(true);
}

Text BatchReport::Details() const {
  const std::vector<Group> groups = Sorted();
  Text sums, lines;
  for (const Group& group : groups) {
    sums += group.Sum() + "\r\n";
    lines += Join(group.lines, "\r\n") + "\r\n";
  }
  // Skipped links alone give no tip, and ClosingLine doesn't point to one then either.
  if (groups.empty()) return {};
  if (passedOver_ > 0) sums += NumberText(passedOver_) + " 个地址以前下载过，已跳过\r\n";
  // One group is told by its lines.
  return (groups.size() > 1 || passedOver_ > 0 ? sums : Text()) + lines;
}

}  // namespace vantorel
