// Text and Bytes: the two kinds of character data that the program knows.
//
// A Text is 8-bit GBK and ends at no particular byte; a byte above 0x80
// begins a character of two bytes, or of four with digits as its second and
// fourth if GBK lacks it. Bytes are what came from outside (a page body, a
// file) and has not been converted yet: they can't be searched or shown, so a
// page in another encoding can't be cut by accident. encoding.h converts.
#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace vantorel {

// Argument type for GBK text. Search it with search.h, never with its own find().
using TextView = std::string_view;

// Storage and operators are those of std::string; its byte-wise searches are
// hidden, because they would match on the second half of a character.
class Text : public std::string {
 public:
  using std::string::string;
  Text() = default;
  Text(std::string text) noexcept : std::string(std::move(text)) {}
  Text(TextView text) : std::string(text) {}

  template <class... A>
  void find(const A&...) const = delete;
  template <class... A>
  void rfind(const A&...) const = delete;
  template <class... A>
  void find_first_of(const A&...) const = delete;
  template <class... A>
  void find_last_of(const A&...) const = delete;
  template <class... A>
  void replace(const A&...) = delete;
};

// A Text joined with anything that is text gives a Text.
template <class A, class B>
requires(std::same_as<std::remove_cvref_t<A>, Text> ||
         std::same_as<std::remove_cvref_t<B>, Text>) &&
    std::convertible_to<A, TextView>&& std::convertible_to<B, TextView> Text operator+(A&& a,
                                                                                       B&& b) {
  const TextView front(a), back(b);
  if constexpr (std::same_as<A, Text>) {  // a temporary grows in place
    a.append(back);
    return std::move(a);
  } else {
    Text joined;
    joined.reserve(front.size() + back.size());
    joined.append(front).append(back);
    return joined;
  }
}

class Bytes {
 public:
  Bytes() = default;
  explicit Bytes(std::string data) noexcept : data_(std::move(data)) {}
  Bytes(const void* data, size_t size) : data_(static_cast<const char*>(data), size) {}

  const char* data() const { return data_.data(); }
  size_t size() const { return data_.size(); }
  bool empty() const { return data_.empty(); }
  void Append(const void* data, size_t size) { data_.append(static_cast<const char*>(data), size); }
  void Append(const Bytes& more) { data_ += more.data_; }

  // The raw bytes, for conversions, digests and file formats.
  std::string_view raw() const { return data_; }

  friend bool operator==(const Bytes&, const Bytes&) = default;

 private:
  std::string data_;
};

// The bytes of a GBK text, and bytes that are known to be GBK taken as text.
// Zero bytes are left out of such a text; what follows them stays.
inline Bytes BytesOfText(TextView text) { return Bytes(text.data(), text.size()); }
Text TextOfBytes(const Bytes& bytes);

// The number that the text begins with (blanks in front are skipped), else 0.
double NumberOf(TextView text);
// NumberOf without its fraction, kept within the range of the type.
int64_t IntegerOf(TextView text);
// At most 13 significant digits, no trailing zeros: 12.5, 10, 3.333333333333.
Text NumberText(double number);
template <std::integral N>
Text NumberText(N number) {
  return Text(std::to_string(number));
}
// Zeros in front up to that many bytes; a longer text stays as it is.
Text PadLeftWithZeros(TextView text, size_t width);

}  // namespace vantorel

template <>
struct std::hash<vantorel::Text> {
  size_t operator()(const vantorel::Text& text) const noexcept {
    return std::hash<std::string_view>()(text);
  }
};
