#include "toolkit/html.h"

#include <algorithm>
#include <cctype>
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

bool IsHexNumber(TextView text) {
  for (const char c : text) {
    if (!isxdigit(static_cast<unsigned char>(c))) return false;
  }
  return !text.empty();
}

}  // namespace

Text RemoveElements(TextView html, TextView open, TextView close, Letters letters) {
  return ChangeParts(html, open, letters, [&](TextView part) {
    const size_t end = Find(part, close, open.size(), letters);
    return end == kNotFound ? part : part.substr(end + close.size());
  });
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

Text DecodeHexEntities(TextView text) {
  constexpr TextView kEntity = "&#x";
  const Text escaped = ChangeParts(text, kEntity, Letters::kExact, [&](TextView part) -> Text {
    const Text digits = UpTo(part.substr(kEntity.size()), ";");
    if (digits.size() > 4 || !IsHexNumber(digits) || !Contains(part, ";")) return part;
    return "%u" + Text(4 - digits.size(), '0') + digits + After(part, ";");
  });
  return Contains(escaped, "%u") ? UnescapeViaScript(escaped) : escaped;
}

Text DecodeEntities(TextView text) {
  constexpr Rewrite kNamed[] = {{"&amp;", "&"},   {"&lt;", "<"},   {"&gt;", ">"},
                                {"&quot;", "\""}, {"&apos;", "'"}, {"&nbsp;", " "}};
  return ChangeParts(text, "&", Letters::kExact, [&](TextView part) -> Text {
    for (const Rewrite& named : kNamed) {
      if (part.starts_with(named.what)) return Text(named.by) + part.substr(named.what.size());
    }
    if (!part.starts_with("&#")) return part;
    const bool isHex = StartsWith(part, "&#x", Letters::kAnyCase);
    const char* const end = part.data() + part.size();
    uint32_t code = 0;
    const char* next =
        std::from_chars(part.data() + (isHex ? 3 : 2), end, code, isHex ? 16 : 10).ptr;
    if (code == 0 || next == end || *next != ';') return part;
    const char16_t character = code == 0xA0 ? u' ' : code > 0xFFFF ? u'?' : char16_t(code);
    return Utf16ToGbk({&character, 1}) + TextView(next + 1, end);
  });
}

}  // namespace vantorel
