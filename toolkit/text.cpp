#include "toolkit/text.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <limits>

namespace vantorel {

Text TextOfBytes(const Bytes& bytes) {
  const std::string_view raw = bytes.raw();
  return Text(raw.substr(0, raw.find('\0')));
}

double NumberOf(TextView text) {
  while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
  // Only plain decimal numbers count: strtod alone would also read "inf", "nan" and "0x1f".
  const size_t end = text.find_first_not_of("0123456789+-.eE");
  const std::string number(text.substr(0, end));
  const double value = std::strtod(number.c_str(), nullptr);
  return std::isfinite(value) ? value : 0;
}

int64_t IntegerOf(TextView text) {
  const double value = std::trunc(NumberOf(text));
  // The largest double below 2^63; the cast of anything above it is undefined.
  constexpr double kMost = 9223372036854774784.0;
  if (value >= kMost) return std::numeric_limits<int64_t>::max();
  if (value <= -kMost) return std::numeric_limits<int64_t>::min();
  return static_cast<int64_t>(value);
}

Text NumberText(double number) {
  char digits[40];
  std::snprintf(digits, sizeof digits, "%.13g", number == 0 ? 0.0 : number);
  return digits;
}

Text PadLeftWithZeros(TextView text, size_t width) {
  return Text(std::string(width - std::min(width, text.size()), '0').append(text));
}

}  // namespace vantorel
