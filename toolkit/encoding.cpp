#include "toolkit/encoding.h"

#include <iconv.h>

#include <algorithm>
#include <array>
#include <cstring>
#include <memory>
#include <optional>

namespace vantorel {
namespace {

constexpr char32_t kNoCharacter = 0xFFFFFFFF;

uint8_t Byte(char c) { return static_cast<uint8_t>(c); }
bool IsLead(char c) { return Byte(c) >= 0x81 && Byte(c) <= 0xFE; }
bool IsDigit(char c) { return c >= '0' && c <= '9'; }

// One character at a time, for building the tables.
class Iconv {
 public:
  Iconv(const char* to, const char* from) : converter_(iconv_open(to, from)) {}
  ~Iconv() {
    if (converter_ != kFailed) iconv_close(converter_);
  }
  Iconv(const Iconv&) = delete;
  Iconv& operator=(const Iconv&) = delete;

  // The number of bytes written, 0 when there is no such character.
  size_t Convert(const void* character, size_t size, void* result, size_t room) const {
    if (converter_ == kFailed) return 0;
    char* in = static_cast<char*>(const_cast<void*>(character));
    char* out = static_cast<char*>(result);
    const size_t all = room;
    const bool converted = iconv(converter_, &in, &size, &out, &room) != static_cast<size_t>(-1);
    return converted && size == 0 ? all - room : 0;
  }

 private:
  inline static const iconv_t kFailed = reinterpret_cast<iconv_t>(-1);
  iconv_t converter_;
};

// Code page 936 with what GB18030 adds to it, so that every character survives the way to Unicode
// and back.
class GbkTables {
 public:
  GbkTables() {
    const Iconv fromGbk("UTF-16LE", "GB18030");
    for (int lead = 0x81; lead <= 0xFE; ++lead) {
      for (int second = 0x40; second <= 0xFE; ++second) {
        const char pair[2] = {static_cast<char>(lead), static_cast<char>(second)};
        char16_t unit = 0;
        if (fromGbk.Convert(pair, 2, &unit, sizeof unit) != sizeof unit) continue;
        unicode_[Index(pair)] = unit;
        gbk_[unit] = static_cast<uint16_t>(lead << 8 | second);
      }
    }
    gbk_[kEuro] = kEuroByte;
    const Iconv toGbk("GB18030", "UTF-16LE");
    for (uint32_t unit = 0x80; unit <= 0xFFFF; ++unit) {
      char four[4];
      if (gbk_[unit] > 0 || toGbk.Convert(&unit, 2, four, sizeof four) != sizeof four) continue;
      const size_t number = NumberOfFour(four);
      if (number >= fours_.size()) continue;
      fours_[number] = static_cast<char16_t>(unit);
      numbers_[unit] = static_cast<uint16_t>(number);
    }
  }

  // 0: there is none.
  char16_t Unicode(const char* pair) const { return unicode_[Index(pair)]; }
  uint16_t Gbk(char16_t unit) const { return gbk_[unit]; }

  // Characters of four bytes.
  char32_t UnicodeOfFour(const char* four) const {
    const size_t number = NumberOfFour(four);
    if (number >= kFirstBeyond) {
      const size_t character = number - kFirstBeyond + 0x10000;
      return character <= 0x10FFFF ? char32_t(character) : kNoCharacter;
    }
    return number < fours_.size() && fours_[number] != 0 ? fours_[number] : kNoCharacter;
  }
  void AppendFour(std::string& text, char32_t character) const {
    size_t number = character > 0xFFFF ? character - 0x10000 + kFirstBeyond : numbers_[character];
    char four[4];
    for (int i = 3; i >= 0; --i) {
      const int values = i % 2 ? 10 : 126;
      four[i] = static_cast<char>((i % 2 ? '0' : 0x81) + number % values);
      number /= values;
    }
    text.append(four, sizeof four);
  }

  static constexpr char16_t kEuro = 0x20AC;
  static constexpr uint8_t kEuroByte = 0x80;  // the one character of a single high byte

 private:
  static size_t Index(const char* pair) { return (Byte(pair[0]) & 0x7F) << 8 | Byte(pair[1]); }
  // They are counted through, and those beyond the first 65536 characters begin at a number.
  static constexpr size_t kFirstBeyond = 189000;
  static size_t NumberOfFour(const char* four) {
    return (((Byte(four[0]) - 0x81) * 10 + four[1] - '0') * 126 + Byte(four[2]) - 0x81) * 10 +
           four[3] - '0';
  }

  std::array<char16_t, 0x8000> unicode_{};
  std::array<uint16_t, 0x10000> gbk_{};
  std::array<char16_t, 39420> fours_{};  // by their number
  std::array<uint16_t, 0x10000> numbers_{};
};

const GbkTables& Tables() {
  static const auto tables = std::make_unique<const GbkTables>();
  return *tables;
}

// Readers take the next character off the front of what is left, kNoCharacter for bytes that
// are none. Writers append one.

class GbkReader {
 public:
  char32_t operator()(TextView& rest) const {
    const char* at = rest.data();
    const size_t left = rest.size();
    size_t size = 1;
    char32_t character = kNoCharacter;
    if (Byte(at[0]) < 0x80) {
      character = Byte(at[0]);
    } else if (Byte(at[0]) == GbkTables::kEuroByte) {
      character = GbkTables::kEuro;
    } else if (left >= 2 && IsLead(at[0]) && tables_.Unicode(at) != 0) {
      character = tables_.Unicode(at);
      size = 2;
    } else if (left >= 4 && IsLead(at[0]) && IsDigit(at[1]) && IsLead(at[2]) && IsDigit(at[3])) {
      character = tables_.UnicodeOfFour(at);
      size = 4;
    }
    rest.remove_prefix(size);
    return character;
  }

 private:
  const GbkTables& tables_ = Tables();
};

struct Utf8Reader {
  char32_t operator()(TextView& rest) const {
    const uint8_t lead = Byte(rest.front());
    rest.remove_prefix(1);
    if (lead < 0x80) return lead;
    const int more = lead >= 0xF0 ? 3 : lead >= 0xE0 ? 2 : 1;
    if (lead < 0xC2 || lead > 0xF4) return kNoCharacter;
    char32_t character = lead & (0x3F >> more);
    for (int i = 0; i < more; ++i) {
      if (rest.empty() || (rest.front() & 0xC0) != 0x80) return kNoCharacter;
      character = character << 6 | (rest.front() & 0x3F);
      rest.remove_prefix(1);
    }
    constexpr char32_t kLeast[] = {0, 0x80, 0x800, 0x10000};
    const bool surrogate = character >= 0xD800 && character < 0xE000;
    return character < kLeast[more] || character > 0x10FFFF || surrogate ? kNoCharacter : character;
  }
};

struct Utf16Reader {
  char32_t operator()(std::u16string_view& rest) const {
    const char16_t unit = rest.front();
    rest.remove_prefix(1);
    if (unit < 0xD800 || unit >= 0xE000) return unit;
    if (unit >= 0xDC00 || rest.empty() || (rest.front() & 0xFC00) != 0xDC00) return kNoCharacter;
    const char32_t low = rest.front() & 0x3FF;
    rest.remove_prefix(1);
    return 0x10000 + ((unit & 0x3FF) << 10 | low);
  }
};

// Pages are full of these two, and GBK has their like.
char32_t AlikeOf(char32_t character) {
  switch (character) {
    case U'\u00A0':  // a space at which no line breaks
      return U' ';
    case U'¥': return U'￥';
    default: return character;
  }
}

class GbkWriter {
 public:
  explicit GbkWriter(Alike alike) : alike_(alike) {}

  void operator()(std::string& text, char32_t character) const {
    if (alike_ == Alike::kReplaced) character = AlikeOf(character);
    const uint16_t code = character <= 0xFFFF ? tables_.Gbk(static_cast<char16_t>(character)) : 0;
    if (character < 0x80) {
      text += static_cast<char>(character);
    } else if (character == kNoCharacter) {
      text += '?';
    } else if (code > 0xFF) {
      text += {static_cast<char>(code >> 8), static_cast<char>(code)};
    } else if (code > 0) {
      text += static_cast<char>(code);
    } else {
      tables_.AppendFour(text, character);
    }
  }

 private:
  const GbkTables& tables_ = Tables();
  const Alike alike_;
};

struct Utf8Writer {
  void operator()(std::string& utf8, char32_t character) const {
    if (character == kNoCharacter) character = '?';
    if (character < 0x80) {
      utf8 += static_cast<char>(character);
      return;
    }
    const int more = character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
    utf8 += static_cast<char>(0xFF00 >> (more + 1) | character >> 6 * more);
    for (int i = more - 1; i >= 0; --i) {
      utf8 += static_cast<char>(0x80 | (character >> 6 * i & 0x3F));
    }
  }
};

struct Utf16Writer {
  void operator()(std::u16string& utf16, char32_t character) const {
    if (character == kNoCharacter) character = '?';
    if (character < 0x10000) {
      utf16 += static_cast<char16_t>(character);
    } else {
      utf16 += static_cast<char16_t>(0xD7C0 + (character >> 10));
      utf16 += static_cast<char16_t>(0xDC00 | (character & 0x3FF));
    }
  }
};

// How many ASCII characters stand in front; pages consist of them for the greater part.
size_t AsciiRun(TextView text) {
  size_t run = 0;
  for (uint64_t bytes; run + sizeof bytes <= text.size(); run += sizeof bytes) {
    std::memcpy(&bytes, text.data() + run, sizeof bytes);
    if (bytes & 0x8080808080808080) break;
  }
  while (run < text.size() && Byte(text[run]) < 0x80) ++run;
  return run;
}
size_t AsciiRun(std::u16string_view) { return 0; }

template <typename Result, typename View, typename Reader, typename Writer>
Result Convert(View rest, const Reader& read, const Writer& write) {
  Result result;
  result.reserve(rest.size());
  while (!rest.empty()) {
    if (const size_t run = AsciiRun(rest)) {
      result.append(rest.begin(), rest.begin() + run);
      rest.remove_prefix(run);
    } else {
      write(result, read(rest));
    }
  }
  return result;
}

constexpr TextView kUtf8Mark = "\xEF\xBB\xBF";

}  // namespace

Text Utf8BytesToGbkText(const Bytes& utf8, Alike alike) {
  TextView text = utf8.raw();
  if (text.find('\0') != text.npos) {
    return Utf8BytesToGbkText(BytesOfText(TextOfBytes(utf8)), alike);
  }
  if (text.starts_with(kUtf8Mark)) text.remove_prefix(kUtf8Mark.size());
  return Convert<std::string>(text, Utf8Reader(), GbkWriter(alike));
}

Text Utf16BytesToAnsiText(const Bytes& utf16) {
  const TextView raw = utf16.raw();
  std::u16string units((raw.size() + 1) / 2, 0);  // an odd last byte is a unit of its own
  for (size_t i = 0; i < raw.size(); ++i) units[i / 2] |= char16_t(Byte(raw[i]) << i % 2 * 8);
  return Utf16ToGbk(units);
}

Text Utf16ToGbk(std::u16string_view utf16, Alike alike) {
  std::u16string withoutZeros;
  if (utf16.find(u'\0') != utf16.npos) {
    withoutZeros = utf16;
    std::erase(withoutZeros, u'\0');
    utf16 = withoutZeros;
  }
  if (utf16.starts_with(u'\xFEFF')) utf16.remove_prefix(1);
  return Convert<std::string>(utf16, Utf16Reader(), GbkWriter(alike));
}

bool IsUtf8(const Bytes& bytes) {
  if (bytes.raw().starts_with(kUtf8Mark)) return true;
  // Some words of GBK are valid UTF-8 as well, but as two-byte characters, which Chinese never is
  // in UTF-8. Sites that cut texts after so many bytes send halves of characters in either.
  size_t longOnes = 0, broken = 0;
  for (TextView rest = bytes.raw(); !rest.empty(); rest.remove_prefix(AsciiRun(rest))) {
    if (Byte(rest.front()) < 0x80) continue;
    const char32_t character = Utf8Reader()(rest);
    broken += character == kNoCharacter;
    longOnes += character != kNoCharacter && character >= 0x800;
  }
  return longOnes > broken;
}

Text TextOfUserFile(const Bytes& content) {
  const Text plain = content.raw().starts_with("\xFF\xFE") ? Utf16BytesToAnsiText(content)
                     : IsUtf8(content)                     ? Utf8BytesToGbkText(content)
                                                           : TextOfBytes(content);
  Text text;
  for (const char c : plain) {
    if (c == '\n' && !text.ends_with('\r')) text += '\r';
    text += c;
  }
  return text;
}

Bytes GbkToUtf8(TextView text) {
  return Bytes(Convert<std::string>(text, GbkReader(), Utf8Writer()));
}

std::u16string GbkToUtf16(TextView text) {
  return Convert<std::u16string>(text, GbkReader(), Utf16Writer());
}

Text TextOfCharacter(char32_t character) {
  std::string text;
  const bool exists = character <= 0x10FFFF && (character < 0xD800 || character >= 0xE000);
  GbkWriter(Alike::kReplaced)(text, exists ? character : kNoCharacter);
  return text;
}

Text WithoutLacking(TextView text, const std::function<Text(char32_t)>& other) {
  Text plain;
  plain.reserve(text.size());
  while (!text.empty()) {
    TextView rest = text.substr(AsciiRun(text));
    const TextView next = rest;
    const char32_t character = rest.empty() ? U' ' : TakeCharacter(rest);
    const bool isLacking = next.size() - rest.size() == 4;
    plain += text.substr(0, text.size() - (isLacking ? next : rest).size());
    if (isLacking) plain += other(character);
    text = rest;
  }
  return plain;
}

Text WithReferences(TextView html) {
  return WithoutLacking(html, [](char32_t c) { return "&#" + NumberText(uint32_t{c}) + ";"; });
}

char32_t TakeCharacter(TextView& text) {
  const char32_t character = GbkReader()(text);
  return character == kNoCharacter ? U'?' : character;
}

}  // namespace vantorel
