#include "toolkit/escapes.h"

#include <openssl/evp.h>

#include <algorithm>
#include <cctype>
#include <cstring>
#include <optional>

#include "toolkit/encoding.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr char kHexDigits[] = "0123456789ABCDEF";

uint8_t Byte(char c) { return static_cast<uint8_t>(c); }
bool IsDigitOrLetter(char c) {
  return (c >= '0' && c <= '9') || ((c | 0x20) >= 'a' && (c | 0x20) <= 'z');
}

void AppendEscaped(Text& text, char c) {
  text += {'%', kHexDigits[Byte(c) >> 4], kHexDigits[Byte(c) & 15]};
}

// The number that the text begins with, in exactly that many digits.
std::optional<char16_t> Number(std::u16string_view text, size_t digits, int base) {
  if (text.size() < digits) return std::nullopt;
  int number = 0;
  for (const char16_t c : text.substr(0, digits)) {
    const char* digit = c < 0x80 ? std::strchr(kHexDigits, std::toupper(c)) : nullptr;
    if (c == 0 || !digit || digit - kHexDigits >= base) return std::nullopt;
    number = number * base + static_cast<int>(digit - kHexDigits);
  }
  return static_cast<char16_t>(number);
}

// What a script engine makes of the text between two quotes.
std::u16string LiteralValue(std::u16string_view text) {
  std::u16string value;
  value.reserve(text.size());
  while (!text.empty()) {
    const char16_t c = text.front();
    text.remove_prefix(1);
    if (c != '\\' || text.empty()) {
      value += c;
      continue;
    }
    const char16_t escape = text.front();
    size_t size = 1;
    if (const auto hex = escape == 'x' ? Number(text.substr(1), 2, 16) : std::nullopt) {
      value += *hex;
      size = 3;
    } else if (escape >= '0' && escape <= '7') {
      size = escape <= '3' ? 3 : 2;
      while (!Number(text, size, 8)) --size;
      value += *Number(text, size, 8);
    } else if (escape != '\n') {  // a literal that goes on in the next line
      constexpr std::u16string_view kLetters = u"bfnrtv", kMeanings = u"\b\f\n\r\t\v";
      const size_t known = kLetters.find(escape);
      value += known == kLetters.npos ? escape : kMeanings[known];
    }
    text.remove_prefix(size);
  }
  return value;
}

// What the script function of that name returns.
std::u16string Unescape(std::u16string_view text) {
  std::u16string result;
  result.reserve(text.size());
  while (!text.empty()) {
    size_t size = 1;
    char16_t c = text.front();
    if (c == '%') {
      const bool wide = text.substr(1).starts_with(u'u');
      const size_t front = wide ? 2 : 1, digits = wide ? 4 : 2;
      const auto code = text.size() > front ? Number(text.substr(front), digits, 16) : std::nullopt;
      if (code) {
        c = *code;
        size = front + digits;
      }
    }
    result += c;
    text.remove_prefix(size);
  }
  return result;
}

}  // namespace

Text UrlEncodeGbk(TextView text) {
  Text encoded;
  for (size_t i = 0; i < text.size(); ++i) {
    if (Byte(text[i]) >= 0x7F) {
      AppendEscaped(encoded, text[i]);
      if (++i < text.size()) AppendEscaped(encoded, text[i]);
    } else if (IsDigitOrLetter(text[i]) || text[i] == '.' || text[i] == '-' || text[i] == '_') {
      encoded += text[i];
    } else {
      AppendEscaped(encoded, text[i]);
    }
  }
  return encoded;
}

Text UrlEncodeGbk(const Bytes& utf8) { return UrlEncodeGbk(utf8.raw()); }

Text UrlEncodeText(TextView text, const UrlEncoding& encoding) {
  const Bytes bytes = encoding.utf8 ? GbkToUtf8(text) : BytesOfText(text);
  Text encoded;
  for (const char c : bytes.raw()) {
    if (encoding.keepSafe && (IsDigitOrLetter(c) || c == '.' || c == '-')) {
      encoded += c;
    } else {
      AppendEscaped(encoded, c);
    }
  }
  return encoded;
}

Text EncodeBase64(const Bytes& bytes) {
  Text encoded((bytes.size() + 2) / 3 * 4, '\0');  // OpenSSL's closing zero lands on the text's own
  EVP_EncodeBlock(reinterpret_cast<unsigned char*>(encoded.data()),
                  reinterpret_cast<const unsigned char*>(bytes.raw().data()), int(bytes.size()));
  return encoded;
}

Text UnescapeViaScript(TextView text) {
  std::u16string script = GbkToUtf16(text);
  if (script.starts_with(u'\r') && !script.starts_with(u"\r\n")) script.erase(0, 1);
  // Also behind another backslash, as in texts that were escaped twice.
  for (size_t at = 0; (at = script.find(u"\\u", at)) != script.npos;) script[at] = u'%';
  const Text plain = Utf16ToGbk(Unescape(LiteralValue(script)));
  return Replace(Replace(plain, "’", "'"), "{$}", "\r\n");
}

Text UnescapeIfUnicode(TextView text) {
  return Contains(text, "\\u") ? UnescapeViaScript(text) : Text(text);
}

}  // namespace vantorel
