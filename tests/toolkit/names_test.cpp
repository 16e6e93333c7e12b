#include "toolkit/names.h"

#include <gtest/gtest.h>

namespace vantorel {
namespace {

TEST(Names, TitlesBecomeNames) {
  const std::pair<Text, Text> cases[] = {
      {"美的电饭煲-淘宝网", "美的电饭煲"},
      {"Foo-TMALL.COM天猫", "Foo"},
      {"连衣裙 - 美丽说", "连衣裙"},
      {"A/B 3*4", "A-B 3X4"},
      {"x%20y 100%", "x_y 100"},
      {"外套(新款)", "外套 新款"},
      {"Tom's &quot;Tom&quot; Women&#39;s", "Tom’s ’Tom’ Women’s"},
      {"a - b a-b", "ab a-b"},
      {"C:\\temp\\x", "C＼temp＼x"},
      {" 【全球购】　&amp; ", ""},
      {"⭐Gr&ouml;&#223;e m²", "⭐Größe m²"},
      {"\r\n第一行\r\n第二行\t", "第一行第二行"},
  };
  for (const auto& [title, name] : cases) EXPECT_EQ(CleanTitleForFileName(title), name);
}

TEST(Names, NothingThatLeadsElsewhere) {
  const std::pair<Text, Text> cases[] = {
      {".#.", ""},          {".#. .", ""},         {"con", "con_"},
      {"AUX", "AUX_"},      {"nul.线", "nul_.线"}, {"Com1", "Com1_"},
      {"common", "common"}, {"abc\xB0", "abc"},  // would take the "\" behind the name along
  };
  for (const auto& [title, name] : cases) EXPECT_EQ(CleanTitleForFileName(title), name);
}

TEST(Names, LongTitlesEndInAWholeCharacter) {
  Text forty, letters(69, 'a');
  for (int i = 0; i < 40; ++i) forty += "长";
  EXPECT_EQ(CleanTitleForFileName(forty), forty.substr(0, 70));
  EXPECT_EQ(CleanTitleForFileName(letters + "中文"), letters);
  EXPECT_EQ(CleanTitleForFileName(letters.substr(1) + "💩💩"), letters.substr(1) + "💩");
}

TEST(Names, OnlyIllegalCharactersGo) {
  EXPECT_EQ(RemoveIllegalFileChars(" a<b>:c|d?\"\\/*\t "), " abcd ");
}

}  // namespace
}  // namespace vantorel
