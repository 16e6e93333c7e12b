#include "toolkit/pinyin.h"

#include <gtest/gtest.h>

namespace vantorel {
namespace {

TEST(Pinyin, OnlyChineseCharactersAreReadAndWithoutTones) {
  const std::pair<TextView, TextView> cases[] = {
      {"猫咪", "mao mi"}, {"绿女装", "lv nv zhuang"}, {"3d 猫，é咪Ａ!", "mao mi"}, {"", ""}};
  for (const auto& [text, pinyin] : cases) EXPECT_EQ(TextToPinyin(text), Text(pinyin));
}

}  // namespace
}  // namespace vantorel
