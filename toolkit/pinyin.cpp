#include "toolkit/pinyin.h"

#include <unicode/translit.h>
#include <unicode/uchar.h>

#include <algorithm>
#include <mutex>

#include "toolkit/encoding.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// Tone marks go; "ü" becomes "v", as it is typed.
constexpr char16_t kRules[] = uR"(::Han-Latin; ::NFD; u \u0308 > v; ::[:Mn:] Remove;)";

// Empty for a character that has none.
Text ReadingOf(char32_t character) {
  // Making it takes a fifth of a second, and it serves one thread at a time.
  static std::mutex mutex;
  static const icu::Transliterator* const toLatin = [] {
    UParseError where;
    UErrorCode error = U_ZERO_ERROR;
    return icu::Transliterator::createFromRules(u"pinyin", kRules, UTRANS_FORWARD, where, error);
  }();
  if (!toLatin || !u_hasBinaryProperty(UChar32(character), UCHAR_IDEOGRAPHIC)) return {};

  icu::UnicodeString latin{UChar32(character)};
  const std::lock_guard lock(mutex);
  toLatin->transliterate(latin);
  std::string reading;
  latin.toUTF8String(reading);
  const bool isRead = std::ranges::all_of(reading, [](char c) { return c >= 'a' && c <= 'z'; });
  return isRead ? reading : std::string();
}

}  // namespace

Text TextToPinyin(TextView text) {
  std::vector<Text> readings;
  while (!text.empty()) {
    Text reading = ReadingOf(TakeCharacter(text));
    if (!reading.empty()) readings.push_back(std::move(reading));
  }
  return Join(readings, " ");
}

}  // namespace vantorel
