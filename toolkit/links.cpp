#include "toolkit/links.h"

#include <algorithm>
#include <ranges>
#include <unordered_set>

#include "toolkit/encoding.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

bool IsBlank(char32_t c) { return c == U' ' || (c >= U'\t' && c <= U'\f') || c == U'\u3000'; }
bool IsDigit(char c) { return c >= '0' && c <= '9'; }
bool IsLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
bool IsOfName(char c) { return IsLetter(c) || IsDigit(c) || c == '-' || c == '_'; }

bool BeginsWithOneOf(TextView text, TextView marks) {
  return !text.empty() && marks.find(text.front()) != marks.npos;
}

TextView BehindBlanks(TextView text) {
  for (TextView rest = text; !rest.empty() && IsBlank(TakeCharacter(rest));) text = rest;
  return text;
}

bool BeginsWithScheme(TextView text) {
  return StartsWith(text, "http://", Letters::kAnyCase) ||
         StartsWith(text, "https://", Letters::kAnyCase);
}

TextView BehindName(TextView text) {
  return TextView(std::ranges::find_if_not(text, IsOfName), text.end());
}

bool BeginsField(TextView text) {
  return BeginsWithOneOf(text, "?&") && BehindName(text.substr(1)).starts_with('=');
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
  return (text.starts_with('/') || BeginsField(text)) && domain.size() > 1 &&
         std::ranges::all_of(domain, IsLetter);
}

bool EndsWithItem(TextView address) {
  constexpr size_t kShortestNumber = 6;
  if (address.ends_with(".htm") || address.ends_with(".html")) return true;
  return address.size() > kShortestNumber &&
         std::ranges::all_of(address.substr(address.size() - kShortestNumber), IsDigit);
}

bool IsFolder(TextView text, TextView address) {
  return text.starts_with('/') && !ContainsAny(address, {"?", ".htm"});
}

// Words may stand right behind the number or page of an item: "…?id=600000000001这个", "…-红".
bool BeginsWords(TextView text, TextView address) {
  constexpr std::u32string_view kBrackets = U"…—～‘’（）【】「」『』";
  if (TextView rest = text; kBrackets.find(TakeCharacter(rest)) != kBrackets.npos) return true;
  if (!EndsWithItem(address) || IsFolder(text, address)) return false;
  while (BeginsWithOneOf(text, "-_+@:.?!~/")) text.remove_prefix(1);
  return BeginsWithOneOf(text, "*,;(|") || (!text.empty() && text.front() < 0);
}

// More of the address behind such words: "&page=2", ".jpg" or "/B07L4K79HN", but not "9.90".
bool GoesOn(TextView text, TextView address) {
  if (!BeginsWithOneOf(text, "?&./")) return false;
  const TextView rest = BehindName(text.substr(1));
  const TextView name(text.begin() + 1, rest.begin());
  return BeginsField(text) || (text.starts_with('.') && name.size() > 2) ||
         (IsFolder(text, address) && name.size() > 5 && std::ranges::any_of(name, IsDigit) &&
          !rest.starts_with("）"));
}

// A blank has come into the middle of an address: "http://item. a.com/1", "…/offer/ 1.html",
// "…/item.htm ?id=1" or "…/item.htm?id= 1".
bool IsBroken(TextView address, TextView next) {
  if (BeginsField(next)) return true;
  const TextView rest = BehindName(next);
  if (address.ends_with('?') || address.ends_with('&')) return rest.starts_with('=');
  if (address.ends_with('/')) return rest.starts_with(".htm") || address.ends_with("//");
  if (address.ends_with('.')) {
    return GetUrlHost(address).ends_with('.') && BeginsWithOneOf(rest, "./");
  }
  return EndsWith(address, "id=", Letters::kAnyCase) && !next.empty() && IsDigit(next.front());
}

bool IsMark(TextView text) {
  constexpr std::u32string_view kMarks = U"，。：；！？、“”《》\"<>`";
  const char32_t c = TakeCharacter(text);
  return kMarks.find(c) != kMarks.npos ||
         ((c == U',' || c == U';') && StartsWith(text, "www.", Letters::kAnyCase));
}

// At a mark, the next link or a bracket that the address hasn't opened. The value of a field may
// hold them: "…/?go=http://b.com", "…?q="red"&page=2", "…?q={"a":"b"}&id=1".
bool EndsAt(TextView text, TextView address) {
  const auto isOpen = [&](TextView opening, TextView closing) {
    return CountOccurrences(address, opening) > CountOccurrences(address, closing);
  };
  const auto isValue = [&] {
    const size_t field = address.find_last_of("?&#");
    return field != address.npos && address.find('=', field) == address.size() - 1;
  };
  const size_t bracket = TextView(")]}").find(text.front());
  const TextView next = text.substr(1);
  const bool hasWord = !next.empty() && (next.front() < 0 || IsOfName(next.front()));
  bool ends = IsMark(text);
  if (bracket != text.npos) ends = !isOpen(TextView("([{").substr(bracket, 1), text.substr(0, 1));
  if (text.starts_with('"')) ends = isValue() ? !hasWord : !BeginsField(next);
  if (BeginsWithScheme(text)) ends = !isValue() || GetUrlHost(text) == GetUrlHost(address);
  return ends && !(ContainsAny(address, {"={", "=["}) && (isOpen("{", "}") || isOpen("[", "]")));
}

// Takes the address that the line begins with off it, and the marks behind it.
Text TakeAddress(TextView& line) {
  constexpr TextView kNeverLast = ",.;:!?~'(*|&%@";
  size_t size = 1;  // without marks and words at its end
  bool inWords = false;
  for (TextView rest = line.substr(size); !rest.empty();) {
    const TextView address(line.begin(), rest.begin());
    if (const TextView next = BehindBlanks(rest); next.size() < rest.size()) {
      if (inWords || !IsBroken(address, next)) break;
      rest = next;
      continue;
    }
    if (EndsAt(rest, address)) break;
    inWords = !GoesOn(rest, address) && (inWords || BeginsWords(rest, address));
    const bool canBeLast = !inWords && !BeginsWithOneOf(rest, kNeverLast);
    TakeCharacter(rest);
    if (canBeLast) size = line.size() - rest.size();
  }
  const Text address = RemoveBlanks(line.substr(0, size));
  line.remove_prefix(size);
  while (!line.empty() && (IsMark(line) || BeginsWithOneOf(line, kNeverLast + Text(")]}"))))
    TakeCharacter(line);
  return address;
}

void AddLinkLines(TextView pasted, std::vector<Text>& lines) {
  const size_t first = lines.size();
  TextView line = BehindBlanks(pasted);
  // Its folders may look like addresses: "/packs/a.cn/1.csv".
  const bool isPath = line.starts_with('/') && !line.starts_with("//");
  const char* begin = line.begin();
  for (bool beginsWord = true; !line.empty();) {
    const bool hasScheme = BeginsWithScheme(line);
    if (!hasScheme && (isPath || !beginsWord || !BeginsAddress(line))) {
      const char32_t c = TakeCharacter(line);
      beginsWord = IsBlank(c) || c == U':' || c == U'：';
      continue;
    }
    TextView title(begin, line.begin());
    title = title.substr(0, title.find_last_not_of("\"'<(") + 1);
    const Text path = Trim(title);
    if (IsPackPath(path)) lines.push_back(path);
    // Only a scheme tells later where a title ends.
    if (IsPackPath(path) || !hasScheme) title = {};
    lines.push_back(Trim(title + TakeAddress(line)));
    begin = line.begin();
    beginsWord = true;
  }
  if (lines.size() == first && !BehindBlanks(pasted).empty()) lines.push_back(Trim(pasted));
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
  constexpr Rewrite kPlain[] = {{"\t", " "}, {"\r\n", "\n"}, {"\r", "\n"}};
  for (const Text& line : Split(Rewritten(pasted, kPlain), "\n")) {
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
  return Replace(LowerCase(WithoutTitle(Trim(link))), "https", "http");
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
