#include "batch/batch_report.h"

#include <gtest/gtest.h>

#include "toolkit/search.h"

namespace vantorel {
namespace {

TEST(BatchReport, SaysTheMainThingsOnALineThatFitsAndAllInItsTip) {
  BatchReport report(3);
  const auto add = [&](int links, const LineOutcome& outcome) {
    for (int i = 0; i < links; ++i) report.Add("http://a.com/1", outcome);
  };
  add(90, {.trouble = Trouble::kLoginNeeded});
  add(60, {.trouble = Trouble::kMissing, .words = "没有找到主图"});
  add(29, {.trouble = Trouble::kGone, .remarks = {{"的表格缺少价格"}, {"张动图保持原样", 2}}});
  EXPECT_EQ(
      report.ClosingLine("200/200", BatchEnd::kLastLink),
      "179个地址未下载成功（200/200）：需要登录或验证等。29 个商品有备注。鼠标停在此处可查看。");
  report.Add("http://a.com/full", {.trouble = Trouble::kCannotWrite});
  EXPECT_EQ(report.ClosingLine("200/200", BatchEnd::kStopped),
            "180个地址未下载成功，已停止下载（200/200）：文件无法保存等。29 个商品有备注。"
            "鼠标停在此处可查看。");
  const Text tip = report.Details();
  EXPECT_TRUE(
      tip.starts_with("1 个地址：文件无法保存，请检查保存位置和磁盘空间\r\n"
                      "90 个地址：需要登录或验证，请用“程序 → 先登录再下图”\r\n"
                      "60 个地址：没有找到主图\r\n"
                      "29 个地址：页面已不存在\r\n"
                      "29 个商品的表格缺少价格\r\n"
                      "58 张动图保持原样\r\n"
                      "3 个地址以前下载过，已跳过\r\n"
                      "文件无法保存，请检查保存位置和磁盘空间：http://a.com/full\r\n"))
      << tip;
  EXPECT_EQ(CountOccurrences(tip, "\r\n表格缺少价格：http://a.com/1"), 29u);
  EXPECT_EQ(CountOccurrences(tip, "\r\n2 张动图保持原样：http://a.com/1"), 29u);
}

TEST(BatchReport, SaysAllOnTheLineWhereItFits) {
  BatchReport report;
  EXPECT_EQ(report.ClosingLine("1/1", BatchEnd::kLastLink), "（1/1）全部下载完毕！");
  EXPECT_EQ(report.Details(), "");
  report.Add("http://a.com/1", {.remarks = {{"张动图保持原样", 2}}});
  EXPECT_EQ(report.ClosingLine("2/2", BatchEnd::kLastLink),
            "（2/2）全部下载完毕！2 张动图保持原样。鼠标停在此处可查看。");
  report = BatchReport();
  report.Add("http://a.com/2", {.trouble = Trouble::kLoginNeeded});
  EXPECT_EQ(report.ClosingLine("2/2", BatchEnd::kLastLink),
            "1个地址未下载成功（2/2）：需要登录或验证，请用“程序 → 先登录再下图”。"
            "鼠标停在此处可查看。");
}

}  // namespace
}  // namespace vantorel
