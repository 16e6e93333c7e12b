#include "toolkit/text.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <iterator>
#include <limits>

namespace vantorel {
namespace {

constexpr char kWideLead = '\xA3';  // of full-width forms; the byte behind it tells the plain one

// "１２．５" is what a Chinese keyboard may type.
Text WithPlainDigits(TextView text) {
  Text plain;
  for (size_t i = 0; i < text.size(); ++i) {
    const bool isWide = text[i] == kWideLead && i + 1 < text.size() && text[i + 1] < 0;
    plain += isWide ? static_cast<char>(text[++i] & 0x7F) : text[i];
  }
  return plain;
}

}  // namespace

Text TextOfBytes(const Bytes& bytes) {
  Text text(bytes.raw());
  if (bytes.raw().find('\0') != TextView::npos) std::erase(text, '\0');
  return text;
}

// Not strtod and printf: they take and write a comma where the system's language has one.
double NumberOf(TextView text) {
  while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
  if (text.starts_with('+')) text.remove_prefix(1);
  double value = 0;
  const char* const end = text.data() + text.size();
  const char* const behind = std::from_chars(text.data(), end, value).ptr;
  if (behind != end && *behind == kWideLead) {
    constexpr size_t kLongest = 40;
    const Text plain = WithPlainDigits(text.substr(0, kLongest));
    std::from_chars(plain.data(), plain.data() + plain.size(), value);
  }
  return std::isfinite(value) ? value : 0;  // it reads "inf" and "nan" as well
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
  const auto end = std::to_chars(digits, std::end(digits), number == 0 ? 0.0 : number,
                                 std::chars_format::general, 13);
  return TextView(digits, end.ptr - digits);
}

Text PadLeftWithZeros(TextView text, size_t width) {
  return Text(std::string(width - std::min(width, text.size()), '0').append(text));
}

}  // namespace vantorel
