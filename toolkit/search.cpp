#include "toolkit/search.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstring>
#include <unordered_set>

#include "toolkit/proportion.h"

namespace vantorel {
namespace {

constexpr TextView kFullWidthSpace = "　";

// The high bytes that begin no two-byte character; the other one means nothing in GBK.
constexpr char kEuro = '\x80', kNothing = '\xFF';

bool IsHigh(char c) { return static_cast<uint8_t>(c) >= 0x80; }
bool IsLead(char c) { return IsHigh(c) && c != kEuro && c != kNothing; }
bool IsSecondByte(char c) { return static_cast<uint8_t>(c) >= 0x40 && c != 0x7F; }
bool IsDigit(char c) { return c >= '0' && c <= '9'; }
bool IsLetter(char c) { return (c | 0x20) >= 'a' && (c | 0x20) <= 'z'; }

size_t CharacterSize(TextView text, size_t at) {
  if (!IsLead(text[at]) || at + 1 >= text.size()) return 1;
  if (IsSecondByte(text[at + 1])) return 2;
  const bool isFour = at + 3 < text.size() && IsDigit(text[at + 1]) && IsLead(text[at + 2]) &&
                      IsDigit(text[at + 3]);
  return isFour ? 4 : 1;
}

// The first place from `at` on where a character begins; one is known to begin at `known`, not
// behind `at`.
size_t NextCharacter(TextView text, size_t known, size_t at) {
  if (!IsSecondByte(text[at]) && !IsDigit(text[at])) return at;
  // Inside a character there are high bytes, and in one of four bytes a digit behind each.
  size_t start = at;
  bool isPlain = true;  // pairs, the last of which `at` may complete
  for (;;) {
    constexpr uint64_t kHigh = 0x8080808080808080;
    for (uint64_t bytes; start - known >= sizeof bytes; start -= sizeof bytes) {
      std::memcpy(&bytes, text.data() + start - sizeof bytes, sizeof bytes);
      if ((bytes & kHigh) != kHigh) break;
    }
    while (start > known && IsHigh(text[start - 1])) --start;
    const bool mayGoOn = start - known >= 2 && IsHigh(text[start - 2]) &&
                         IsDigit(text[start - 1]) && IsHigh(text[start]) &&
                         start + 1 < text.size() && IsDigit(text[start + 1]);
    if (!mayGoOn) break;
    isPlain = false;
    --start;
  }
  if (isPlain && std::memchr(text.data() + start, kEuro, at - start) == nullptr &&
      std::memchr(text.data() + start, kNothing, at - start) == nullptr) {
    start = at - (at - start) % 2;
  }
  while (start < at) start += CharacterSize(text, start);
  return start;
}

bool BeginsCharacter(TextView text, size_t known, size_t at) {
  return NextCharacter(text, known, at) == at;
}

// Whether the bytes at `text` are `what`. A second byte that looks like a letter is none.
bool Matches(const char* text, TextView what, Letters letters) {
  if (letters == Letters::kExact) return std::memcmp(text, what.data(), what.size()) == 0;
  for (size_t i = 0; i < what.size(); ++i) {
    if (text[i] == what[i]) continue;
    if ((text[i] ^ what[i]) != 0x20 || !IsLetter(what[i]) || !BeginsCharacter(what, 0, i)) {
      return false;
    }
  }
  return true;
}

// Turns the letters from `first` to `last` into the other case.
Text ChangeLetters(TextView text, char first, char last) {
  Text changed(text);
  for (size_t at = 0; at < text.size(); at += CharacterSize(text, at)) {
    if (text[at] >= first && text[at] <= last) changed[at] ^= 0x20;
  }
  return changed;
}

// Compares many places of a text at once with the first and the last byte of `what`.
class Ends {
 public:
  static constexpr size_t kPlaces = 16;

  Ends(TextView what, Letters letters)
      : distance_(what.size() - 1),
        firstFold_(Everywhere(Fold(what.front(), letters))),
        lastFold_(Everywhere(Fold(what.back(), letters))),
        first_(Everywhere(what.front()) | firstFold_),
        last_(Everywhere(what.back()) | lastFold_) {}

  // Calls found(i) for each of the kPlaces places where both bytes fit, until it returns true.
  template <typename Found>
  bool Visit(const char* text, Found found) const {
    const Block hits =
        ((Load(text) | firstFold_) == first_) & ((Load(text + distance_) | lastFold_) == last_);
    const auto halves = std::bit_cast<std::array<uint64_t, 2>>(hits);
    if ((halves[0] | halves[1]) == 0) return false;
    for (size_t half = 0; half < 2; ++half) {
      for (uint64_t rest = halves[half] & 0x8080808080808080; rest != 0; rest &= rest - 1) {
        if (found(half * 8 + std::countr_zero(rest) / 8)) return true;
      }
    }
    return false;
  }

 private:
  using Block [[gnu::vector_size(kPlaces)]] = uint8_t;
  static_assert(std::endian::native == std::endian::little);

  static Block Load(const char* text) {
    Block block;
    std::memcpy(&block, text, sizeof block);
    return block;
  }
  static Block Everywhere(uint8_t byte) { return Block{} + byte; }
  // The bit that makes capitals small.
  static uint8_t Fold(char c, Letters letters) {
    return letters == Letters::kAnyCase && IsLetter(c) ? 0x20 : 0;
  }

  size_t distance_;
  Block firstFold_, lastFold_, first_, last_;
};

// A long text that is searched for comes out of a page, which can make it fit almost at every
// place. This search (Knuth, Morris and Pratt) never goes back in the text.
size_t FindLong(TextView text, TextView what, size_t from, Letters letters) {
  const auto take = [letters](TextView of, size_t& at) {
    const char first = of[at];
    const size_t size = CharacterSize(of, at);
    uint32_t character = 0;
    for (size_t i = 0; i < size; ++i) character = character << 8 | static_cast<uint8_t>(of[at + i]);
    at += size;
    return letters == Letters::kAnyCase && IsLetter(first) ? character | 0x20 : character;
  };
  std::vector<uint32_t> wanted;
  for (size_t at = 0; at < what.size();) wanted.push_back(take(what, at));
  std::vector<size_t> stillFit(wanted.size());  // when the character behind the n-th doesn't fit
  const auto advance = [&](size_t fit, uint32_t character) {
    while (fit > 0 && wanted[fit] != character) fit = stillFit[fit - 1];
    return fit + (wanted[fit] == character);
  };
  for (size_t i = 1; i < wanted.size(); ++i) stillFit[i] = advance(stillFit[i - 1], wanted[i]);
  for (size_t at = from, fit = 0; at < text.size();) {
    fit = advance(fit, take(text, at));
    if (fit == wanted.size()) return at - what.size();
  }
  return kNotFound;
}

}  // namespace

size_t Find(TextView text, TextView what, size_t from, Letters letters) {
  if (from >= text.size()) return kNotFound;
  if (what.empty()) return from;
  if (what.size() > text.size() - from) return kNotFound;
  constexpr size_t kLong = 256;
  if (what.size() > kLong) return FindLong(text, what, from, letters);

  const size_t end = text.size() - what.size() + 1;
  size_t known = from;  // where a character begins; spares looking at the same bytes twice
  const auto isMatch = [&](size_t at) {
    if (!Matches(text.data() + at, what, letters)) return false;
    if (at < known) return false;
    known = NextCharacter(text, known, at);
    return known == at;
  };

  const Ends ends(what, letters);
  size_t at = from;
  for (; at + Ends::kPlaces <= end; at += Ends::kPlaces) {
    size_t place = 0;
    if (ends.Visit(text.data() + at, [&](size_t i) { return isMatch(place = at + i); })) {
      return place;
    }
  }
  for (; at < end; ++at) {
    if (isMatch(at)) return at;
  }
  return kNotFound;
}

size_t FindLast(TextView text, TextView what, size_t before, Letters letters) {
  size_t last = kNotFound;
  size_t at = Find(text, what, 0, letters);
  while (at < before) {
    last = at;
    at = Find(text, what, at + CharacterSize(text, at), letters);
  }
  return last;
}

bool Contains(TextView text, TextView what, Letters letters) {
  return Find(text, what, 0, letters) != kNotFound;
}

bool ContainsAny(TextView text, std::initializer_list<TextView> words, Letters letters) {
  return std::ranges::any_of(words, [&](TextView word) { return Contains(text, word, letters); });
}

bool StartsWith(TextView text, TextView what, Letters letters) {
  return text.size() >= what.size() && Matches(text.data(), what, letters);
}

bool EndsWith(TextView text, TextView what, Letters letters) {
  if (text.size() < what.size()) return false;
  const size_t at = text.size() - what.size();
  return Matches(text.data() + at, what, letters) && (what.empty() || BeginsCharacter(text, 0, at));
}

bool SameText(TextView a, TextView b, Letters letters) {
  return a.size() == b.size() && Matches(a.data(), b, letters);
}

size_t CountOccurrences(TextView text, TextView part, bool caseSensitive) {
  if (part.empty()) return 0;
  const Letters letters = caseSensitive ? Letters::kExact : Letters::kAnyCase;
  size_t count = 0;
  for (size_t at = 0; (at = Find(text, part, at, letters)) != kNotFound; at += part.size()) {
    ++count;
  }
  return count;
}

Text Replace(TextView text, TextView what, TextView by, Letters letters) {
  Text result;
  size_t done = 0;
  if (!what.empty()) {
    for (size_t at; (at = Find(text, what, done, letters)) != kNotFound; done = at + what.size()) {
      result.append(text, done, at - done).append(by);
    }
  }
  result.append(text, done);
  return result;
}

Text Remove(TextView text, TextView what, Letters letters) {
  return Replace(text, what, {}, letters);
}

Text Rewritten(TextView text, std::span<const Rewrite> rows) {
  Text result(text);
  for (const Rewrite& row : rows) result = Replace(result, row.what, row.by, row.letters);
  return result;
}

std::vector<Text> Split(TextView text, TextView separator) {
  std::vector<Text> pieces;
  while (!text.empty()) {
    const size_t end = separator.empty() ? kNotFound : Find(text, separator);
    pieces.emplace_back(text.substr(0, end));
    if (end == kNotFound) break;
    text.remove_prefix(end + separator.size());
  }
  return pieces;
}

Text Join(const std::vector<Text>& pieces, TextView separator) {
  Text joined;
  for (const Text& piece : pieces) {
    if (&piece != &pieces.front()) joined += separator;
    joined += piece;
  }
  return joined;
}

Text Trim(TextView text) {
  for (;;) {
    if (text.starts_with(' ')) {
      text.remove_prefix(1);
    } else if (text.starts_with(kFullWidthSpace)) {
      text.remove_prefix(kFullWidthSpace.size());
    } else {
      break;
    }
  }
  size_t end = text.size();
  for (;;) {
    const TextView rest = text.substr(0, end);
    if (rest.ends_with(' ')) {
      end -= 1;
    } else if (rest.ends_with(kFullWidthSpace)) {
      end -= kFullWidthSpace.size();
    } else {
      break;
    }
  }
  // The last character may end in what looked like half a full-width space.
  if (end < text.size() && !BeginsCharacter(text, 0, end)) ++end;
  return text.substr(0, end);
}

Text RemoveBlanks(TextView text) { return Remove(Remove(text, " "), kFullWidthSpace); }

Text LowerCase(TextView text) { return ChangeLetters(text, 'A', 'Z'); }
Text UpperCase(TextView text) { return ChangeLetters(text, 'a', 'z'); }

Text GetTextBetween(TextView text, TextView left, TextView right, size_t from, Letters letters) {
  const Text leftMarker = Replace(left, "#引号", "\"");
  const Text rightMarker = Replace(right, "#引号", "\"");
  size_t begin = Find(text, leftMarker, from, letters);
  if (begin == kNotFound) return {};
  begin = leftMarker.empty() ? 0 : begin + leftMarker.size();
  const size_t end = Find(text, rightMarker, begin, letters);
  return end == kNotFound ? Text() : Text(text.substr(begin, end - begin));
}

Text Piece(TextView text, TextView start, TextView end, size_t n) {
  for (; n > 0; --n) {
    const size_t at = start.empty() ? kNotFound : Find(text, start);
    if (at == kNotFound) return {};
    text.remove_prefix(at + start.size());
  }
  const TextView piece = text.substr(0, Find(text, start));
  return end.empty() ? Text(piece) : UpTo(piece, end);
}

std::vector<Text> Pieces(TextView text, TextView start, TextView end) {
  std::vector<Text> pieces = Split(text, start);
  if (!pieces.empty()) pieces.erase(pieces.begin());
  for (Text& piece : pieces) {
    if (!end.empty()) piece = UpTo(piece, end);
  }
  return pieces;
}

std::vector<Text> CutAllBetween(TextView text, TextView left, TextView right,
                                const CutOptions& options) {
  std::vector<Text> texts;
  size_t room = MostToReadOf(text);  // for the texts that hold another one
  size_t end = 0;
  size_t next = left.empty() ? kNotFound : Find(text, left, options.from, options.letters);
  while (next != kNotFound) {
    const size_t begin = next + left.size();
    next = Find(text, left, begin, options.letters);
    if (end < begin) end = Find(text, right, begin, options.letters);
    if (end == kNotFound) break;
    const TextView between = text.substr(begin, end - begin);
    if (next < end && next + left.size() <= end) {
      if (between.size() > room) continue;
      room -= between.size();
    }
    Text cut = options.prefix + between + options.suffix;
    if (options.keepLeft) cut.insert(0, left);
    if (options.keepRight) cut += right;
    if (options.lengthLimit == 0 || cut.size() < options.lengthLimit) {
      texts.push_back(std::move(cut));
    }
  }
  return texts;
}

Text UpTo(TextView text, TextView marker) {
  return text.substr(0, marker.empty() ? kNotFound : Find(text, marker));
}

Text After(TextView text, TextView marker) {
  const size_t at = Find(text, marker);
  return at == kNotFound ? Text() : Text(text.substr(at + marker.size()));
}

Text AfterLast(TextView text, TextView marker) {
  const size_t at = FindLast(text, marker);
  return at == kNotFound ? Text() : Text(text.substr(at + marker.size()));
}

Text CutBetweenFromEnd(TextView text, TextView end, TextView start) {
  const size_t last = end.empty() ? kNotFound : FindLast(text, end);
  if (last == kNotFound) return {};
  const TextView front = text.substr(0, last);
  return start.empty() ? Text(front) : AfterLast(front, start);
}

Text RemoveDuplicateParts(TextView text, TextView separator) {
  std::unordered_set<Text> seen;
  std::vector<Text> parts;
  for (Text& part : Split(text, separator)) {
    if (seen.insert(part).second) parts.push_back(std::move(part));
  }
  return Join(parts, separator);
}

}  // namespace vantorel
