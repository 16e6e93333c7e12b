// What a batch has to tell at its end: a line for the window, and a tip that holds everything.
#pragma once

#include <vector>

#include "item/batch_line.h"

namespace vantorel {

enum class BatchEnd { kLastLink, kStopped };

class BatchReport {
 public:
  BatchReport() = default;
  // So many links were left out, for the history has them.
  explicit BatchReport(int passedOver) : passedOver_(passedOver) {}
  void Add(TextView link, const LineOutcome& outcome);

  bool allWhole() const { return failed_ == 0; }
  // False when all that was pasted has come whole, and there is nothing to remark.
  bool hasMoreToTell() const { return !groups_.empty() || passedOver_ > 0; }
  int newFiles() const { return newFiles_; }
  // "（4/4）全部下载完毕！2 个商品缺少手机详情。", or the number of failures and what most of them
  // are due to: "3个地址未下载成功（4/4）：网络连接失败等。". It fits the smallest window.
  Text ClosingLine(TextView progressLabel, BatchEnd end) const;
  // All reasons and remarks, each with its links; a full disk comes first, then what is most
  // frequent.
  Text Details() const;

 private:
  // The links that have one reason or remark in common.
  struct Group {
    Text words;
    bool isFailure = false;
    bool isUrgent = false;
    int pictures = 0;         // that the remark counts, else it counts items
    std::vector<Text> lines;  // one for each link: "表格缺少价格：http://…"

    Text Sum() const;
  };
  Group& GroupOf(const Text& words, bool isFailure);
  std::vector<Group> Sorted() const;

  std::vector<Group> groups_;
  int passedOver_ = 0, failed_ = 0, remarked_ = 0;  // links
  int newFiles_ = 0;
};

}  // namespace vantorel
