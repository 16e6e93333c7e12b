#include "batch/batch_report.h"

#include <algorithm>

#include "toolkit/search.h"

namespace vantorel {
namespace {

// A disk that takes nothing matters more than whatever else is known of the link.
Text ReasonOf(const LineOutcome& outcome) {
  if (outcome.words.empty() || outcome.trouble == Trouble::kCannotWrite) {
    return TroubleText(outcome.trouble);
  }
  constexpr TextView kEnd = "！";
  const TextView words = outcome.words;
  return EndsWith(words, kEnd) ? words.substr(0, words.size() - kEnd.size()) : words;
}

}  // namespace

void BatchReport::Add(TextView link, const LineOutcome& outcome) {
  newFiles_ += outcome.newFiles;
  for (const ItemRemark& remark : outcome.remarks) {
    Remarked& said = remarks_[remark.words];
    ++said.items;
    said.pictures += remark.pictures;
  }
  if (outcome.trouble != Trouble::kNone) failures_.push_back({link, ReasonOf(outcome)});
}

Text BatchReport::ClosingLine(TextView progressLabel, BatchEnd end) const {
  const bool stopped = end == BatchEnd::kStopped;
  const Text progress = "（" + Text(progressLabel) + "）";
  Text lacking;
  for (const auto& [words, said] : remarks_) {
    lacking +=
        said.pictures > 0 ? NumberText(said.pictures) + " " : NumberText(said.items) + " 个商品";
    lacking += words + "。";
  }
  if (allWhole()) return progress + (stopped ? "已停止下载！" : "全部下载完毕！") + lacking;

  std::map<Text, int> counts;
  std::vector<Text> reasons;
  for (const Failure& failure : failures_) {
    if (++counts[failure.reason] == 1) reasons.push_back(failure.reason);
  }
  // The most frequent first: the end of the line may not fit the window.
  std::ranges::stable_sort(reasons, std::greater(), [&](const Text& why) { return counts[why]; });
  if (reasons.size() > 1) {
    for (Text& reason : reasons) reason += "（" + NumberText(counts[reason]) + "个）";
  }
  return NumberText(failures_.size()) + "个地址未下载成功" + (stopped ? "，已停止下载" : "") +
         progress + "：" + Join(reasons, "；") + "。地址已保留，鼠标停在此处可逐个查看。" + lacking;
}

Text BatchReport::FailedLinks() const {
  Text lines;
  for (const Failure& failure : failures_) lines += failure.reason + "：" + failure.link + "\r\n";
  return lines;
}

}  // namespace vantorel
