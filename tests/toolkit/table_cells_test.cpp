#include "toolkit/table_cells.h"

#include <gtest/gtest.h>

#include "toolkit/encoding.h"

namespace vantorel {
namespace {

TEST(TableCells, NoTextBecomesAFormulaOrLeavesItsCell) {
  const struct {
    TextView text, cell, quoted;
  } cases[] = {
      {"红裙\t大码\r\n新款 ", "\"红裙 大码 新款\"", "\"红裙\t大码\r\n新款 \""},
      {"=A1", "'=A1", R"("'=A1")"},
      {"@a", "'@a", R"("'@a")"},
      {"+86 1", R"("'+86 1")", R"("'+86 1")"},
      {"-1+1", "'-1+1", R"("'-1+1")"},
      {"-12.5", "-12.5", R"("-12.5")"},
      {"1-2", "1-2", R"("1-2")"},
      {"\n　\t=1", "'=1", "\"'\n　\t=1\""},
      {"\v=1", "'\v=1", "\"'\v=1\""},
      {R"("=3+3")", R"("'""=3+3""")", R"("'""=3+3""")"},
      {R"("open)", R"("""open")", R"("""open")"},
      {R"(a",=1)", R"("a"",=1")", R"("a"",=1")"},
      {"1,299.00", R"("1,299.00")", R"("1,299.00")"},
      {"a;=1", R"("a;=1")", R"("a;=1")"},
      {"a\xB0", "a?", R"("a?")"},
      {"", "", R"("")"},
  };
  for (const auto& [text, cell, quoted] : cases) {
    EXPECT_EQ(TableCell(text), cell);
    EXPECT_EQ(QuotedCell(text), quoted);
  }
}

TEST(TableCells, ATableSaysItsEncoding) {
  const std::pair<TextView, std::string> cases[] = {
      {"表.xls", {"\xFF\xFE\x27\x59\xF6\0\x3D\xD8\0\xDE", 10}},
      {"表.csv", "\xEF\xBB\xBF\xE5\xA4\xA7\xC3\xB6\xF0\x9F\x98\x80"},
      {"评论.txt", "大ö😀"},
  };
  for (const auto& [name, content] : cases) {
    EXPECT_EQ(FileContent(name, "大ö😀").raw(), content);
    EXPECT_EQ(TextOfUserFile(FileContent(name, "大ö😀")), "大ö😀");
  }
}

}  // namespace
}  // namespace vantorel
