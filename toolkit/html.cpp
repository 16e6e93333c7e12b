#include "toolkit/html.h"

#include <algorithm>
#include <charconv>

#include "toolkit/encoding.h"
#include "toolkit/escapes.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// Puts each part that begins with the marker and ends before the next one through `change`.
template <typename ChangePart>
Text ChangeParts(TextView text, TextView marker, Letters letters, ChangePart change) {
  size_t begin = Find(text, marker, 0, letters);
  Text result = text.substr(0, begin);
  while (begin != kNotFound) {
    const size_t next = Find(text, marker, begin + marker.size(), letters);
    result += change(text.substr(begin, next - begin));
    begin = next;
  }
  return result;
}

Text ShortenSpaces(Text text) {
  const auto areSpaces = [](char a, char b) { return a == ' ' && b == ' '; };
  text.erase(std::unique(text.begin(), text.end(), areSpaces), text.end());
  return text;
}

bool HasAddress(TextView text) { return Contains(text, "http://") || Contains(text, "https://"); }

// Those of titles, colours and sizes. Most others stand for characters that GBK lacks.
struct Entity {
  TextView name, character;
};
constexpr size_t kLongestEntity = 9;
constexpr Entity kEntities[] = {
    {"&amp", "&"},    {"&lt", "<"},     {"&gt", ">"},     {"&quot", "\""},  {"&apos", "'"},
    {"&nbsp", " "},   {"&ensp", " "},   {"&emsp", " "},   {"&thinsp", " "}, {"&mdash", "—"},
    {"&ndash", "–"},  {"&hellip", "…"}, {"&middot", "·"}, {"&ldquo", "“"},  {"&rdquo", "”"},
    {"&lsquo", "‘"},  {"&rsquo", "’"},  {"&times", "×"},  {"&divide", "÷"}, {"&plusmn", "±"},
    {"&deg", "°"},    {"&prime", "′"},  {"&Prime", "″"},  {"&permil", "‰"}, {"&yen", "￥"},
    {"&phi", "φ"},    {"&Phi", "Φ"},    {"&alpha", "α"},  {"&beta", "β"},   {"&Omega", "Ω"},
    {"&mu", "μ"},     {"&le", "≤"},     {"&ge", "≥"},     {"&eacute", "é"}, {"&egrave", "è"},
    {"&agrave", "à"}, {"&aacute", "á"}, {"&uuml", "ü"},   {"&larr", "←"},   {"&rarr", "→"},
    {"&sect", "§"},
};

constexpr char32_t kLargestCharacter = 0x10FFFF;

// Of a part that begins with "&".
Text WithoutReference(TextView part) {
  const NumberedCharacter found = NumberedCharacterAt(part);
  if (!found.isClosed || found.character > kLargestCharacter) return part;
  const char32_t code = found.character == 0xA0 ? U' ' : found.character;
  const char16_t character = code > 0xFFFF ? u'?' : static_cast<char16_t>(code);
  return Utf16ToGbk({&character, 1}) + part.substr(found.size);
}

}  // namespace

Text RemoveElements(TextView html, TextView open, TextView close, Letters letters) {
  return ChangeParts(html, open, letters, [&](TextView part) {
    const size_t end = Find(part, close, open.size(), letters);
    return end == kNotFound ? part : part.substr(end + close.size());
  });
}

Text MarkupOf(TextView page) {
  return RemoveElements(RemoveElements(page, "<script", "</script>"), "<style", "</style>");
}

Text TitleOf(TextView page) {
  const size_t tag = Find(page, "<title", 0, Letters::kAnyCase);
  const size_t start = tag == kNotFound ? tag : Find(page, ">", tag);
  if (start == kNotFound) return {};
  return UpTo(page.substr(start + 1), "</");
}

Text WordsIn(TextView page, TextView mark) {
  return StripHtmlTags(InsideOf(page, mark).value_or(""));
}

Text StripHtmlTags(TextView html) {
  const auto behindTag = [](TextView part) { return After(part, ">"); };
  Text text = ChangeParts(html, "<", Letters::kExact, behindTag);
  for (const TextView unwanted : {">", "\r\n", "\t"}) text = Remove(text, unwanted);
  return Trim(Replace(ShortenSpaces(text), "&nbsp;", " ", Letters::kAnyCase));
}

Text TrimLineBreaks(TextView html) {
  Text text(html);
  for (const TextView unwanted : {"\t", "\r", "\n"}) text = Remove(text, unwanted);
  return Trim(ShortenSpaces(RemoveElements(text, "<", ">", Letters::kExact)));
}

Text RemoveLineBreaks(TextView text) {
  return Trim(Remove(Remove(Remove(text, "\r\n"), "\n"), "\t"));
}

Text StripDetailLinks(TextView html) {
  const Text unlinked = RemoveElements(html, "<a ", ">", Letters::kAnyCase);
  return RemoveElements(Remove(unlinked, "</a>", Letters::kAnyCase), "<map", "</map>",
                        Letters::kAnyCase);
}

Text CleanImageMaps(TextView html) {
  const Text text = Remove(Remove(html, "\\"), "<p></p>", Letters::kAnyCase);
  const Text unmapped = ChangeParts(text, "<img src=", Letters::kExact, [](TextView picture) {
    const size_t end = Find(picture, "</map>", Find(picture, "<map "));
    return end == kNotFound ? picture : picture.substr(end + TextView("</map>").size());
  });
  return RemoveElements(unmapped, "<a ", "</a>", Letters::kExact);
}

Text ClearUnlinkedListItems(TextView html, TextView opening, TextView closing) {
  if (!HasAddress(html)) return html;
  bool linked = false;
  const Text cleared = ChangeParts(html, opening, Letters::kExact, [&](TextView item) -> Text {
    const size_t end = Find(item, closing, opening.size());
    if (HasAddress(item.substr(0, end))) {
      linked = true;
      return item;
    }
    return Text(opening).append(item, std::min(end, item.size()));
  });
  return linked ? Remove(cleared, "【Vantorel】") : cleared;
}

Text QuotesAsSitesWriteThem(TextView html) {
  constexpr TextView kOpen = "=\"", kQuote = "&quot;";
  return ChangeParts(html, kOpen, Letters::kExact, [&](TextView part) {
    const size_t end = Find(part, "\"", kOpen.size());
    const TextView value = part.substr(0, end).substr(kOpen.size());
    if (end == kNotFound || !Contains(value, kQuote) || Contains(value, "'")) return Text(part);
    return "='" + Replace(value, kQuote, "\"") + "'" + Text(part.substr(end + 1));
  });
}

NumberedCharacter NumberedCharacterAt(TextView text) {
  if (!text.starts_with("&#")) return {};
  const bool isHex = StartsWith(text, "&#x", Letters::kAnyCase);
  const char* const end = text.data() + text.size();
  uint32_t code = 0;
  const auto [next, error] =
      std::from_chars(text.data() + (isHex ? 3 : 2), end, code, isHex ? 16 : 10);
  if (error == std::errc::result_out_of_range) code = kLargestCharacter + 1;
  if (code == 0) return {};
  const bool isClosed = next != end && *next == ';';
  return {code, static_cast<size_t>(next - text.data()) + (isClosed ? 1 : 0), isClosed};
}

Text DecodeHexEntities(TextView text) {
  const Text decoded = ChangeParts(text, "&#x", Letters::kExact, WithoutReference);
  return Contains(decoded, "%u") ? UnescapeViaScript(decoded) : decoded;
}

Text DecodeEntities(TextView text) {
  return ChangeParts(text, "&", Letters::kExact, [](TextView part) -> Text {
    const size_t end = part.substr(0, kLongestEntity).find(';');
    const auto named = std::ranges::find(kEntities, part.substr(0, end), &Entity::name);
    if (end == TextView::npos || named == std::end(kEntities)) return WithoutReference(part);
    return Text(named->character) + part.substr(end + 1);
  });
}

}  // namespace vantorel
