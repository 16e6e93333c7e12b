#include "toolkit/text.h"

#include <gtest/gtest.h>

namespace vantorel {
namespace {

TEST(Text, LiteralsAreGbk) { EXPECT_EQ(Text("下载"), "\xCF\xC2\xD4\xD8"); }

TEST(Text, ReadsTheNumberThatATextBeginsWith) {
  const std::pair<const char*, double> cases[] = {
      {"12.5元", 12.5}, {" 7", 7},  {"-3", -3},   {"", 0},      {"abc", 0},
      {"0x1f", 0},      {"nan", 0}, {"1e999", 0}, {"+.5", 0.5}, {"１２．５元", 12.5}};
  for (const auto& [text, number] : cases) EXPECT_EQ(NumberOf(text), number) << text;
  EXPECT_EQ(IntegerOf("-2.9"), -2);
  EXPECT_EQ(IntegerOf("99999999999999999999"), INT64_MAX);
}

TEST(Text, WritesNumbersShort) {
  EXPECT_EQ(NumberText(12.5), "12.5");
  EXPECT_EQ(NumberText(10.0), "10");
  EXPECT_EQ(NumberText(10.0 / 3), "3.333333333333");
  EXPECT_EQ(NumberText(-0.0), "0");
  EXPECT_EQ(NumberText(size_t{120}), "120");
}

}  // namespace
}  // namespace vantorel
