#include "toolkit/links.h"

#include <gtest/gtest.h>

namespace vantorel {
namespace {

TEST(Links, KeepsTheFirstOfEqualLines) {
  const std::pair<Text, Text> cases[] = {
      {"a\r\nb\r\na\r\n", "a\r\nb"},
      {"id=12\r\nid=1\r\nID=1", "id=12\r\nid=1\r\nID=1"},  // contained in another is not equal
      {"\r\n\r\n a \r\n　\r\nb\r\na\r\n", "a \r\nb"},
      {"\r\n\r\n", ""},
      {"", ""},
  };
  for (const auto& [lines, kept] : cases) EXPECT_EQ(RemoveDuplicateLines(lines), kept);
}

TEST(Links, LinksStayBelowTheirSubfolder) {
  const Text lines =
      "-------->红<--------\r\n1\r\n"
      "-------->蓝<--------\r\n2\r\n"
      "-------->红<--------\r\n3";
  EXPECT_EQ(RemoveDuplicateLines(lines), lines);
}

TEST(Links, TidyingKeepsEachLinkOnce) {
  const std::pair<Text, Text> cases[] = {
      {"a\r\n\r\n b \r\n\ta", "a\r\nb\r\n"},
      {"http://x.cn/?id=12\r\nhttp://x.cn/?id=1", "http://x.cn/?id=12\r\nhttp://x.cn/?id=1\r\n"},
      {"http://x.cn/A\r\nhttps://X.cn/a\r\nhttp://x.cn/ b", "http://x.cn/A\r\nhttp://x.cn/b\r\n"},
      {"-------->红 色<--------\r\n1\r\n-------->红 色<--------",
       "-------->红 色<--------\r\n1\r\n-------->红 色<--------\r\n"},
      {"/my packs/a 1.csv ", "/my packs/a 1.csv\r\n"},
      {" \r\n\t", ""},
  };
  for (const auto& [links, tidy] : cases) EXPECT_EQ(TidyLinks(links), tidy);
}

}  // namespace
}  // namespace vantorel
