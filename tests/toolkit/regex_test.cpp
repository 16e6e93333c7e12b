#include "toolkit/regex.h"

#include <gtest/gtest.h>

namespace vantorel {
namespace {

TEST(Regex, FindsMatchesBetweenWholeCharacters) {
  RegexMatcher matcher;
  ASSERT_TRUE(
      matcher.Create("SRC=\"(.*?)\\.(jpg|png)\"", "图<img src=\"乗.jpg\">\r\nsrc=\"b.png\""));
  ASSERT_EQ(matcher.MatchCount(), 2u);
  EXPECT_EQ(matcher.SubmatchCount(), 2u);
  EXPECT_EQ(matcher.MatchText(2), "src=\"b.png\"");
  size_t position = 0;
  EXPECT_EQ(matcher.SubmatchText(1, 1, &position), "乗");
  EXPECT_EQ(position, 12u);
  EXPECT_EQ(matcher.Replace("$2:$1"), "图<img jpg:乗>\r\npng:b");
  EXPECT_EQ(matcher.MatchText(3), "");
  EXPECT_EQ(matcher.SubmatchText(1, 3), "");

  // Its second byte and the next first byte are the character "丂" of the pattern.
  ASSERT_TRUE(matcher.Create("\x81\x40", "\xB0\x81\x40"));
  EXPECT_EQ(matcher.MatchCount(), 0u);
}

TEST(Regex, Options) {
  const struct {
    const char* pattern;
    const char* subject;
    RegexOptions options;
    const char* rest;
  } cases[] = {
      {"(?:^\\r|\\n$)", "a\r\n\r\n\r\nb", {}, "a\r\nb"},
      {"^b", "a\nb", {.multiLine = false}, "a\nb"},
      {"a", "aA", {}, ""},
      {"a", "Aa", {.caseSensitive = true}, "A"},
      {"a", "aa", {.global = false}, "a"},
      {"id=#引号\\d+#引号", "<b id=\"12\">", {.quotePlaceholder = true}, "<b >"},
  };
  for (const auto& c : cases) {
    RegexMatcher matcher;
    ASSERT_TRUE(matcher.Create(c.pattern, c.subject, c.options));
    EXPECT_EQ(matcher.Replace(""), c.rest) << c.pattern;
  }
}

TEST(Regex, SurvivesBadPatternsAndTexts) {
  RegexMatcher matcher;
  EXPECT_FALSE(matcher.Create("(a", "a"));
  EXPECT_FALSE(matcher.Create(std::string(100'000, '('), "a"));
  EXPECT_EQ(matcher.MatchCount(), 0u);
  EXPECT_EQ(matcher.SubmatchCount(), 0u);
  EXPECT_EQ(matcher.Replace("x"), "a");

  ASSERT_TRUE(matcher.Create("b|(a+)+$", "b" + std::string(50, 'a') + "c"));
  EXPECT_EQ(matcher.MatchText(1), "b");
  EXPECT_TRUE(matcher.Create("(.|\\n)*x", std::string(2'000'000, 'a')));
}

}  // namespace
}  // namespace vantorel
