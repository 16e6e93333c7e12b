#include "toolkit/links.h"

#include <algorithm>
#include <ranges>
#include <unordered_set>

#include "toolkit/encoding.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

bool IsBlank(char32_t c) { return c == U' ' || (c >= U'\t' && c <= U'\f') || c == U'\u3000'; }
bool IsDigit(char c) { return c >= '0' && c <= '9'; }
bool IsLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
bool IsOfName(char c) { return IsLetter(c) || IsDigit(c) || c == '-' || c == '_'; }

TextView BehindBlanks(TextView text) {
  for (TextView rest = text; !rest.empty() && IsBlank(TakeCharacter(rest));) text = rest;
  return text;
}

Text TrimBlanks(TextView text) { return Trim(Replace(text, "\t", " ")); }

bool BeginsWithScheme(TextView text) {
  return StartsWith(text, "http://", Letters::kAnyCase) ||
         StartsWith(text, "https://", Letters::kAnyCase);
}

TextView BehindName(TextView text) {
  return TextView(std::ranges::find_if_not(text, IsOfName), text.end());
}

// "http://a.com", "//a.com/1", "www.a.com", "a.com/1" and "a.com?id=1", but neither "2.5/3" nor
// "1.jpg".
bool BeginsAddress(TextView text) {
  if (BeginsWithScheme(text) || StartsWith(text, "www.", Letters::kAnyCase)) return true;
  if (text.starts_with("//")) text.remove_prefix(2);
  const auto isOfHost = [](char c) { return IsOfName(c) || c == '.'; };
  const TextView host(text.begin(), std::ranges::find_if_not(text, isOfHost));
  const Text domain = AfterLast(host, ".");
  text.remove_prefix(host.size());
  const bool hasQuery = text.starts_with('?') && BehindName(text.substr(1)).starts_with('=');
  return (text.starts_with('/') || hasQuery) && domain.size() > 1 &&
         std::ranges::all_of(domain, IsLetter);
}

// A blank has come into the middle of an address: "http://item. a.com/1", "…/offer/ 1.html",
// "…/item.htm ?id=1" or "…/item.htm?id= 1".
bool IsBroken(TextView address, TextView next) {
  if (next.starts_with('?') || next.starts_with('&')) {
    return BehindName(next.substr(1)).starts_with('=');
  }
  const TextView rest = BehindName(next);
  if (address.ends_with('?') || address.ends_with('&')) return rest.starts_with('=');
  if (address.ends_with('/')) return rest.starts_with(".htm") || address.ends_with("//");
  if (address.ends_with('.')) {
    return !Contains(After(HttpLink(address), "//"), "/") && rest.find_first_of("./") == 0;
  }
  return LowerCase(address).ends_with("id=") && IsDigit(next.front());
}

bool EndsWithItem(TextView address) {
  constexpr size_t kShortestNumber = 6;
  if (address.ends_with(".htm") || address.ends_with(".html")) return true;
  return address.size() > kShortestNumber &&
         std::ranges::all_of(address.substr(address.size() - kShortestNumber), IsDigit);
}

bool IsMark(TextView text) {
  constexpr std::u32string_view kMarks = U"，。：；！？、“”《》\"<>`";
  const char32_t c = TakeCharacter(text);
  return kMarks.find(c) != kMarks.npos ||
         ((c == U',' || c == U';') && StartsWith(text, "www.", Letters::kAnyCase));
}

// Words may stand right behind the number or page of an item: "…?id=600000000001这个", "…-红".
bool BeginsWords(TextView text, TextView address) {
  constexpr std::u32string_view kBrackets = U"…—～‘’（）【】「」『』";
  if (TextView rest = text; kBrackets.find(TakeCharacter(rest)) != kBrackets.npos) return true;
  const bool isFolder = text.starts_with('/') && !ContainsAny(address, {"?", ".htm"});
  const size_t word = text.find_first_not_of("-_+@:.?!~/");
  return EndsWithItem(address) && !isFolder && word != text.npos &&
         (text[word] < 0 || TextView("*,;(|").find(text[word]) != text.npos);
}

// "&page=2" or ".jpg", but not the price "9.90".
bool IsOfAddress(TextView text) {
  const TextView rest = BehindName(text.substr(1));
  return text.front() == '&' ? rest.starts_with('=')
                             : text.front() == '.' && text.size() - rest.size() > 3;
}

// Takes the address that the line begins with off it, and the marks behind it.
Text TakeAddress(TextView& line) {
  constexpr std::u32string_view kInAddress = U"=/?&#:%|_@";  // "…/?go=http://b.com" is one
  constexpr std::u32string_view kNeverLast = U",.;:!?~'(*}";
  Text address;
  size_t size = 0;  // without marks at its end
  // Words end it, unless more of the address follows them: "…/20240101红.jpg".
  TextView words;
  size_t sizeBeforeWords = 0;
  for (char32_t before = U'/'; !line.empty();) {
    if (const TextView next = BehindBlanks(line); next.size() < line.size()) {
      if (!words.empty() || next.empty() || !IsBroken(address, next)) break;
      line = next;
    }
    TextView rest = line;
    const char32_t c = TakeCharacter(rest);
    const bool isNext =
        BeginsWithScheme(line) && (!words.empty() || kInAddress.find(before) == kInAddress.npos);
    const bool closes =
        (c == U')' && !Contains(address, "(")) || (c == U']' && !Contains(address, "["));
    if (IsMark(line) || isNext || closes) break;
    if (words.empty() && BeginsWords(line, address)) {
      words = line;
      sizeBeforeWords = size;
    }
    if (IsOfAddress(line)) words = {};
    address += line.substr(0, line.size() - rest.size());
    if (kNeverLast.find(c) == kNeverLast.npos) size = address.size();
    line = rest;
    before = c;
  }
  if (!words.empty()) {
    line = words;
    size = sizeBeforeWords;
  }
  while (!line.empty() && (IsMark(line) || TextView(",;)]").find(line.front()) != kNotFound))
    TakeCharacter(line);
  return address.substr(0, size);
}

void AddLinkLines(TextView pasted, std::vector<Text>& lines) {
  const size_t first = lines.size();
  TextView line = BehindBlanks(pasted);
  // Its folders may look like addresses: "/packs/a.cn/1.csv".
  const bool isPath = line.starts_with('/') && !line.starts_with("//");
  Text title;
  for (bool beginsWord = true; !line.empty();) {
    const bool hasScheme = BeginsWithScheme(line);
    if (!hasScheme && (isPath || !beginsWord || !BeginsAddress(line))) {
      TextView rest = line;
      const char32_t c = TakeCharacter(rest);
      beginsWord = IsBlank(c) || c == U':' || c == U'：';
      title += line.substr(0, line.size() - rest.size());
      line = rest;
      continue;
    }
    title.erase(title.find_last_not_of("\"'<(") + 1);
    const Text path = TrimBlanks(title);
    if (IsPackPath(path)) lines.push_back(path);
    // Only a scheme tells later where a title ends.
    if (IsPackPath(path) || !hasScheme) title.clear();
    lines.push_back(TrimBlanks(title + TakeAddress(line)));
    title.clear();
    beginsWord = true;
  }
  if (lines.size() == first && !BehindBlanks(pasted).empty()) lines.push_back(TrimBlanks(pasted));
}

}  // namespace

Text RemoveDuplicateLines(TextView lines) {
  std::unordered_set<Text> seen = {""};
  std::vector<Text> kept;
  for (Text& line : Split(lines, "\r\n")) {
    if (seen.insert(Trim(line)).second || IsMarkerLine(line)) {
      kept.push_back(std::move(line));
    }
  }
  return Trim(Join(kept, "\r\n"));
}

bool IsMarkerLine(TextView line) {
  return Contains(line, kMarkerStart) && Contains(line, kMarkerEnd);
}

bool IsPackPath(TextView line) { return EndsWith(line, ".csv") && !Contains(line, "://"); }

bool HoldsLink(TextView line) {
  if (Contains(line, kMarkerEnd)) return false;
  return Contains(line, "://") || IsPackPath(line) || BeginsAddress(UpTo(Trim(line), "?") + "/");
}

std::vector<Text> LinkLines(TextView pasted) {
  std::vector<Text> lines;
  for (const Text& line : Split(Replace(Replace(pasted, "\r\n", "\n"), "\r", "\n"), "\n")) {
    TextView rest = line;
    for (size_t marker; (marker = Find(rest, kMarkerStart)) != kNotFound;) {
      const size_t end = Find(rest, kMarkerEnd, marker);
      if (end == kNotFound) break;
      AddLinkLines(rest.substr(0, marker), lines);
      rest.remove_prefix(marker);
      lines.emplace_back(rest.substr(0, end - marker + kMarkerEnd.size()));
      rest.remove_prefix(lines.back().size());
    }
    AddLinkLines(rest, lines);
  }
  return lines;
}

Text AddressIn(TextView typed) {
  const std::vector<Text> lines = LinkLines(typed);
  return lines.empty() ? Text() : WithoutTitle(lines.front());
}

Text WithoutTitle(TextView link) {
  if (BeginsAddress(link) || IsMarkerLine(link)) return Text(link);
  const size_t address = std::min(Find(link, "http://", 0, Letters::kAnyCase),
                                  Find(link, "https://", 0, Letters::kAnyCase));
  return Text(address == kNotFound ? link : link.substr(address));
}

Text HttpLink(TextView link) {
  const Text plain = Replace(link, "https://", "http://", Letters::kAnyCase);
  const bool hasFront = StartsWith(plain, "http://", Letters::kAnyCase) || StartsWith(plain, "//");
  const Text address = hasFront ? After(plain, "//") : plain;
  const size_t host = std::min(TextView(address).find_first_of("/?#"), address.size());
  return "http://" + LowerCase(address.substr(0, host)) + address.substr(host);
}

Text LinkKey(TextView link) {
  return Replace(LowerCase(WithoutTitle(TrimBlanks(link))), "https", "http");
}

Text TidyLinks(TextView links) {
  Text tidy;
  std::unordered_set<Text> known;
  for (const Text& line : LinkLines(links)) {
    if (known.insert(LinkKey(line)).second || IsMarkerLine(line)) tidy += line + "\r\n";
  }
  return tidy;
}

Text JoinedLinks(TextView a, TextView b) {
  const size_t endOfA = std::min(Find(a, kMarkerStart), a.size());
  const size_t endOfB = std::min(Find(b, kMarkerStart), b.size());
  return TidyLinks(Join({Text(a.substr(0, endOfA)), Text(b.substr(0, endOfB)),
                         Text(a.substr(endOfA)), Text(b.substr(endOfB))},
                        "\r\n"));
}

Text WithLinks(TextView list, TextView added) {
  std::unordered_set<Text> known;
  for (const Text& line : LinkLines(list)) known.insert(LinkKey(line));
  const auto isKnown = [&](const Text& line) { return known.contains(LinkKey(line)); };
  return JoinedLinks(list, Join(WithoutDone(LinkLines(added), isKnown), "\r\n"));
}

std::vector<Text> WithoutDone(const std::vector<Text>& lines,
                              const std::function<bool(const Text&)>& isDone) {
  std::vector<Text> kept;
  bool someDone = false, someLeft = false;  // below the next marker, from the end on
  for (const Text& line : lines | std::views::reverse) {
    const bool isMarker = IsMarkerLine(line);
    const bool goes = isMarker ? someDone && !someLeft : isDone(line);
    if (!goes) kept.push_back(line);
    someDone = !isMarker && (someDone || goes);
    someLeft = !isMarker && (someLeft || (!goes && HoldsLink(line)));
  }
  std::ranges::reverse(kept);
  return kept;
}

}  // namespace vantorel
