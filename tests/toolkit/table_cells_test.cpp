#include "toolkit/table_cells.h"

#include <gtest/gtest.h>

namespace vantorel {
namespace {

TEST(TableCells, NoTextBecomesAFormulaOrLeavesItsCell) {
  const struct {
    TextView text, betweenTabs, betweenCommas, quoted;
  } cases[] = {
      {"红裙\t大码\r\n新款 ", "红裙 大码 新款", "红裙 大码 新款", "\"红裙\t大码\r\n新款 \""},
      {"=A1", "'=A1", "'=A1", R"("'=A1")"},
      {"@a", "'@a", "'@a", R"("'@a")"},
      {"+86 1", "'+86 1", "'+86 1", R"("'+86 1")"},
      {"-1+1", "'-1+1", "'-1+1", R"("'-1+1")"},
      {"-12.5", "-12.5", "-12.5", R"("-12.5")"},
      {"1-2", "1-2", "1-2", R"("1-2")"},
      {"\n　\t=1", "'=1", "'=1", "\"'\n　\t=1\""},
      {"\v=1", "'\v=1", "'\v=1", "\"'\v=1\""},
      {R"("=3+3")", R"('"=3+3")", R"("'""=3+3""")", R"("'""=3+3""")"},
      {R"("open)", R"("""open")", R"("""open")", R"("""open")"},
      {R"(a",=1)", R"(a",=1)", R"("a"",=1")", R"("a"",=1")"},
      {"a;=1", "a;=1", R"("a;=1")", R"("a;=1")"},
      {"a\xB0", "a?", "a?", R"("a?")"},
      {"", "", "", R"("")"},
  };
  for (const auto& [text, betweenTabs, betweenCommas, quoted] : cases) {
    EXPECT_EQ(TableCell(text), betweenTabs);
    EXPECT_EQ(CsvCell(text), betweenCommas);
    EXPECT_EQ(QuotedCell(text), quoted);
  }
}

}  // namespace
}  // namespace vantorel
