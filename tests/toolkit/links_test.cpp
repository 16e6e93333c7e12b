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

}  // namespace
}  // namespace vantorel
