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

// Quotes, blanks and angle brackets are never the second byte of a character.
constexpr TextView kWhiteSpace = " \t\r\n";

// The tag that the text begins with. A quoted value may hold a ">".
TextView StartTagOf(TextView html) {
  size_t at = 0;
  while ((at = html.find_first_of("<>=", at + 1)) != TextView::npos && html[at] == '=') {
    const size_t quote = html.find_first_not_of(kWhiteSpace, at + 1);
    if (quote == TextView::npos || (html[quote] != '"' && html[quote] != '\'')) continue;
    if (const size_t end = html.find(html[quote], quote + 1); end != TextView::npos) at = end;
  }
  return at == TextView::npos ? html : html.substr(0, html[at] == '>' ? at + 1 : at);
}

// The end tag of an element that was opened in front of the text.
size_t FindEndTag(TextView inside, TextView name) {
  const auto isNameAt = [&](size_t at) {
    const size_t end = at + name.size();
    return end < inside.size() && SameText(inside.substr(at, name.size()), name) &&
           !isalnum(static_cast<unsigned char>(inside[end]));
  };
  int depth = 1;
  for (size_t at = inside.find('<'); at != TextView::npos; at = inside.find('<', at + 1)) {
    if (isNameAt(at + 1)) ++depth;
    if (inside.substr(at + 1).starts_with('/') && isNameAt(at + 2) && --depth == 0) return at;
  }
  return kNotFound;
}

}  // namespace

Text RemoveElements(TextView html, TextView open, TextView close, Letters letters) {
  return ChangeParts(html, open, letters, [&](TextView part) {
    const size_t end = Find(part, close, open.size(), letters);
    return end == kNotFound ? part : part.substr(end + close.size());
  });
}

Text InsideDiv(TextView page, TextView marker) {
  const size_t tag = Find(page, marker);
  const size_t tagEnd = tag == kNotFound ? tag : Find(page, ">", tag);
  if (tagEnd == kNotFound) return {};
  const TextView inside = page.substr(tagEnd + 1);
  return inside.substr(0, FindEndTag(inside, "div"));
}

std::vector<Text> ElementsWith(TextView page, TextView word) {
  if (!Contains(page, word)) return {};
  const Text markup =
      RemoveElements(RemoveElements(page, "<script", "</script>"), "<style", "</style>");
  std::vector<Text> elements;
  for (size_t at = Find(markup, "<"); at != kNotFound; at = Find(markup, "<", at + 1)) {
    const TextView rest = TextView(markup).substr(at);
    const TextView tag = StartTagOf(rest);
    if (!Contains(tag, word)) {
      at += tag.size() - 1;  // a "<" in a quoted value begins no tag
      continue;
    }
    const TextView name = tag.substr(1, tag.find_first_of(" \t\r\n/<>", 1) - 1);
    const bool isEmpty = SameText(name, "img") || SameText(name, "meta") || tag.ends_with("/>");
    TextView element = tag;
    if (!isEmpty) {
      const TextView inside = rest.substr(tag.size());
      const size_t end = inside.find('>', FindEndTag(inside, name));
      element = end == TextView::npos ? rest : rest.substr(0, tag.size() + end + 1);
    }
    elements.emplace_back(element);
    at += element.size() - 1;
  }
  return elements;
}

Text AttributeOf(TextView element, TextView name) {
  const TextView tag = StartTagOf(element);
  for (size_t at = 0; (at = Find(tag, name, at + 1, Letters::kAnyCase)) != kNotFound;) {
    const size_t sign = tag.find_first_not_of(kWhiteSpace, at + name.size());
    const bool isWhole = kWhiteSpace.find(tag[at - 1]) != TextView::npos;
    if (!isWhole || sign == TextView::npos || tag[sign] != '=') continue;
    TextView value = tag.substr(std::min(tag.find_first_not_of(kWhiteSpace, sign + 1), tag.size()));
    if (value.starts_with('"') || value.starts_with('\'')) {
      value = value.substr(1, value.find(value.front(), 1) - 1);
    } else {
      value = value.substr(0, value.find_first_of(" \t\r\n>"));
    }
    return Replace(value, "&amp;", "&");
  }
  return {};
}

Text TitleOf(TextView page) {
  const size_t tag = Find(page, "<title", 0, Letters::kAnyCase);
  const size_t start = tag == kNotFound ? tag : Find(page, ">", tag);
  if (start == kNotFound) return {};
  return UpTo(page.substr(start + 1), "</");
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
