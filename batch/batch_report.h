// What a batch has to tell at its end.
#pragma once

#include <vector>

#include "item/batch_line.h"

namespace vantorel {

enum class BatchEnd { kLastLink, kStopped };

class BatchReport {
 public:
  void Add(TextView link, const LineOutcome& outcome);

  bool allWhole() const { return failures_.empty(); }
  bool hasRemarks() const { return !remarks_.empty(); }
  int newFiles() const { return newFiles_; }
  // "（4/4）全部下载完毕！", or
  // "3个地址未下载成功（4/4）：网络连接失败（2个）；页面已不存在（1个）。…"
  // Behind either may stand "3 个商品的数据包缺少价格。".
  Text ClosingLine(TextView progressLabel, BatchEnd end) const;
  // A line for each link that failed, with its reason.
  Text FailedLinks() const;

 private:
  struct Failure {
    Text link, reason;
  };
  std::vector<Failure> failures_;
  int newFiles_ = 0;
  struct Remarked {
    int items = 0, pictures = 0;
  };
  std::map<Text, Remarked> remarks_;
};

}  // namespace vantorel
