#include "toolkit/records.h"

#include <algorithm>
#include <limits>
#include <random>

#include "toolkit/search.h"

namespace vantorel {

Text ApplyPriceOperation(double price, TextView operation, double operand) {
  constexpr double kNothing = 0.0000001;
  if (operation == "加") price += operand;
  if (operation == "减") price -= operand;
  if (operation == "乘") price *= operand;
  if (operation == "除" && price > kNothing && operand > kNothing) price /= operand;
  return NumberText(price);
}

Text BuildCollectedItemsTable(TextView rows) {
  Text table = Replace(rows, "‘‘", "\"\"");
  while (Contains(table, "\"\"\"")) table = Replace(table, "\"\"\"", "\"\"");
  // Where fields stand between tabs already, a comma belongs to a title or an address.
  if (!Contains(table, "\t")) table = Replace(table, ",", "\t");
  return "店铺名称\t商品标题\t宝贝地址\t主图\t属性图\t价格\t货号\r\n" + table;
}

bool ContainsAnyKeyword(TextView text, TextView words) {
  const std::vector<Text> lines = Split(Remove(words, "\r"), "\n");
  return std::any_of(lines.begin(), lines.end(),
                     [&](const Text& word) { return !word.empty() && Contains(text, word); });
}

int RandomInRange(int low, int high) {
  thread_local std::mt19937 generator{std::random_device()()};
  constexpr int64_t kWidest = 32767;
  const int64_t most = high == 0 ? std::numeric_limits<int>::max() : std::max(low, high);
  return static_cast<int>(
      std::uniform_int_distribution<int64_t>(low, std::min(most, low + kWidest))(generator));
}

Text MakeRandomDigits(int count, Digits digits) {
  Text text;
  for (int i = 0; i < count; ++i) {
    const int digit = digits == Digits::kAny ? RandomInRange(0, 9) : 2 * RandomInRange(0, 4);
    text += static_cast<char>('0' + digit + (digits == Digits::kOdd ? 1 : 0));
  }
  return text;
}

}  // namespace vantorel
