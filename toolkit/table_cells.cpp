#include "toolkit/table_cells.h"

#include <algorithm>

#include "toolkit/encoding.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// "-12.5" is one, "-1+1" is none.
bool IsSignedNumber(TextView text) {
  return (text.starts_with('-') || text.starts_with('+')) &&
         text.find_first_not_of(".0123456789", 1) == TextView::npos;
}

bool MayBeFormula(TextView text) {
  if (IsSignedNumber(text)) return false;
  const Text bare = RemoveBlanks(text);
  const auto first = std::ranges::find_if(bare, [](uint8_t c) { return c > ' ' && c != '"'; });
  return first != bare.end() && TextView("=+-@").find(*first) != TextView::npos;
}

Text Harmless(TextView text) {
  // Half a character becomes "?": a spreadsheet would take the quote or tab behind it for the rest.
  const Text whole = Utf8BytesToGbkText(GbkToUtf8(text), Alike::kKept);
  return MayBeFormula(whole) ? "'" + whole : whole;
}

Text InQuotes(TextView cell) { return "\"" + Replace(cell, "\"", "\"\"") + "\""; }

}  // namespace

Text TableCell(TextView text) {
  const Text cell = Harmless(WithoutBreaks(text));
  return ContainsAny(cell, {",", ";", " ", "\""}) ? InQuotes(cell) : cell;
}

Text QuotedCell(TextView text) { return InQuotes(Harmless(text)); }

Text WithoutBreaks(TextView text) {
  constexpr Rewrite kBreaks[] = {{"\t", " "}, {"\r\n", " "}, {"\n", " "}, {"\r", " "}};
  return Trim(Rewritten(text, kBreaks));
}

Text TableLine(const std::vector<Text>& cells) { return Join(cells, "\t") + "\r\n"; }

Bytes FileContent(TextView name, TextView text) {
  if (EndsWith(name, ".csv")) {
    Bytes content(std::string("\xEF\xBB\xBF"));
    content.Append(GbkToUtf8(text));
    return content;
  }
  if (!EndsWith(name, ".xls")) return BytesOfText(text);
  std::string content("\xFF\xFE");
  for (const char16_t unit : GbkToUtf16(text)) {
    content += {static_cast<char>(unit), static_cast<char>(unit >> 8)};
  }
  return Bytes(std::move(content));
}

}  // namespace vantorel
