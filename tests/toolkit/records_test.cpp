#include "toolkit/records.h"

#include <gtest/gtest.h>

namespace vantorel {
namespace {

TEST(Records, PriceRule) {
  const std::tuple<double, const char*, double, const char*> cases[] = {
      {10, "加", 2.5, "12.5"},         {10, "减", 12.5, "-2.5"}, {100, "乘", 0.8, "80"},
      {10, "除", 3, "3.333333333333"}, {100, "除", 0, "100"},    {10, "", 5, "10"}};
  for (const auto& [price, operation, operand, result] : cases) {
    EXPECT_EQ(ApplyPriceOperation(price, operation, operand), result) << operation;
  }
}

TEST(Records, TableOfItems) {
  EXPECT_EQ(BuildCollectedItemsTable(CollectedItemRow({"红,蓝", "x\"\"\"\"y", "a‘‘b", "‘‘=1+1"})),
            "店铺名称\t商品标题\t宝贝地址\t主图\t属性图\t价格\t货号\r\n"
            "\"红,蓝\"\t\"x\"\"\"\"y\"\t\"a\"\"\"\"b\"\t\"'\"\"\"\"=1+1\"\r\n");
}

TEST(Records, Keywords) {
  for (const char* words : {"红色\r\n蓝色", "红色\r\n\r\n蓝色\r\n", "红色\n蓝色\n"}) {
    EXPECT_TRUE(ContainsAnyKeyword("深蓝色款", words));
    EXPECT_FALSE(ContainsAnyKeyword("绿色", words));
  }
}

TEST(Records, RandomNumbersStayInTheirRange) {
  bool low = false, high = false;
  for (int i = 0; i < 1000; ++i) {
    const int digit = RandomInRange(1, 5);
    low |= digit == 1;
    high |= digit == 5;
    ASSERT_TRUE(digit >= 1 && digit <= 5);
    const int wide = RandomInRange(100, 99999);
    ASSERT_TRUE(wide >= 100 && wide <= 32867);
    ASSERT_GE(RandomInRange(), 0);
  }
  EXPECT_TRUE(low && high);
  EXPECT_EQ(MakeRandomDigits(0), "");
  for (const char digit : MakeRandomDigits(200, Digits::kOdd)) EXPECT_EQ((digit - '0') % 2, 1);
  for (const char digit : MakeRandomDigits(200, Digits::kEven)) EXPECT_EQ((digit - '0') % 2, 0);
}

}  // namespace
}  // namespace vantorel
