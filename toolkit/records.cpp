/*
 * Small helpers for item records: they work out prices, build the lines of a table, look for
 * keywords and draw random numbers. They share no state but the random generator, of which each
 * thread has its own.
 */
#include "toolkit/records.h"

#include <algorithm>
#include <limits>
#include <random>

#include "toolkit/search.h"
#include "toolkit/table_cells.h"

namespace vantorel {

Text ApplyPriceOperation(double price, TextView operation, double operand) {
  constexpr double kNothing = 0.0000001;
  if (operation == "加") price += operand;
  if (operation == "减") price -= operand;
  if (operation == "乘") price *= operand;
  // A price or operand that is zero, negative or next to nothing leaves the price undivided.
  if (operation == "除" && price > kNothing && operand > kNothing) price /= operand;
  return NumberText(price);
}

Text CollectedItemRow(std::vector<Text> texts) {
  for (Text& text : texts) {
    text = Replace(text, "‘‘", "\"\"");
    Text cell;  // with two quotes in a row at most
    for (const char c : text) {
      // A third quote in a row is dropped, so four become two.
      if (c != '"' || !cell.ends_with("\"\"")) cell += c;
    }
    text = TableCell(cell);
  }
  return TableLine(texts);
}

Text BuildCollectedItemsTable(TextView rows) {
  return TableLine({"店铺名称", "商品标题", "宝贝地址", "主图", "属性图", "价格", "货号"}) + rows;
}

bool ContainsAnyKeyword(TextView text, TextView words) {
  // Without this, words from lines ended by "\r\n" would keep a "\r" and not be found.
  const std::vector<Text> lines = Split(Remove(words, "\r"), "\n");
  return std::any_of(lines.begin(), lines.end(),
                     [&](const Text& word) { return !word.empty() && Contains(text, word); });
}

int RandomInRange(int low, int high) {
  thread_local std::mt19937 generator{std::random_device()()};
  constexpr int64_t kWidest = 32767;
  // A high below low gives low itself. 64 bits keep low + kWidest from overflowing when low is
  // near the largest int.
  const int64_t most = high == 0 ? std::numeric_limits<int>::max() : std::max(low, high);
  return static_cast<int>(
      std::uniform_int_distribution<int64_t>(low, std::min(most, low + kWidest))(generator));
}

Text MakeRandomDigits(int count, Digits digits) {
  Text text;
  for (int i = 0; i < count; ++i) {
    // Twice 0 to 4 gives 0 to 8, and one more makes it odd: 1 to 9.
    const int digit = digits == Digits::kAny ? RandomInRange(0, 9) : 2 * RandomInRange(0, 4);
    text += static_cast<char>('0' + digit + (digits == Digits::kOdd ? 1 : 0));
  }
  return text;
}

}  // namespace vantorel
