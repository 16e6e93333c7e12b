#include "toolkit/links.h"

#include <algorithm>
#include <array>
#include <optional>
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
bool IsOfHost(char c) { return IsOfName(c) || c == '.'; }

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

}  // namespace

bool BeginsAddress(TextView text) {
  if (BeginsWithScheme(text) || StartsWith(text, "www.", Letters::kAnyCase)) return true;
  if (text.starts_with("//")) text.remove_prefix(2);
  const TextView host(text.begin(), std::ranges::find_if_not(text, IsOfHost));
  const Text domain = AfterLast(host, ".");
  text.remove_prefix(host.size());
  return (text.starts_with('/') || BeginsField(text)) && domain.size() > 1 &&
         std::ranges::all_of(domain, [](char c) { return c >= 'a' && c <= 'z'; });
}

namespace {

// An address as far as it has been read. What the next sign means depends on all that stands in
// front of it; to search that anew for each sign would take minutes for a very long address.
class Beginning {
 public:
  explicit Beginning(TextView text) : text_(text) {}

  void Take(TextView& rest) {
    const char sign = rest.front();
    TakeCharacter(rest);
    GoOnAt(rest);
    for (size_t i = 0; i < open_.size(); ++i) open_[i] += (sign == "([{"[i]) - (sign == ")]}"[i]);
    inFolders_ = inFolders_ && sign != '?' && !EndsWith(text_, ".htm", Letters::kAnyCase);
    holdsData_ = holdsData_ || text_.ends_with("={") || text_.ends_with("=[");
  }
  void GoOnAt(TextView rest) { text_ = TextView(text_.begin(), rest.begin()); }

  TextView text() const { return text_; }
  const Text& host() {
    if (!host_) host_ = GetUrlHost(text_);
    return *host_;
  }
  bool inFolders() const { return inFolders_; }
  bool IsOpen(char closing) const { return open_[TextView(")]}").find(closing)] > 0; }
  // Its last field has a name and no value yet: "…?go=".
  bool AwaitsValue() const {
    if (!text_.ends_with('=')) return false;
    const size_t before = text_.substr(0, text_.size() - 1).find_last_of("?&#=");
    return before != text_.npos && text_[before] != '=';
  }
  // "…?q={"a":"b"", whose marks and links are its own.
  bool IsInData() const { return holdsData_ && (IsOpen('}') || IsOpen(']')); }

 private:
  TextView text_;
  std::optional<Text> host_;
  std::array<int, 3> open_ = {};  // brackets, each kind
  bool inFolders_ = true;         // no page nor field yet
  bool holdsData_ = false;
};

// "www.amazon.com/dp/B0C6HXLPJP": "B0" and eight capitals and digits. Shops and categories have
// longer numbers.
bool EndsWithAmazonNumber(Beginning& address) {
  constexpr size_t kSigns = 10;
  TextView front = address.text();
  if (front.size() <= kSigns) return false;
  const TextView number = front.substr(front.size() - kSigns);
  front.remove_suffix(kSigns);
  return front.ends_with('/') && number.starts_with("B0") &&
         std::ranges::all_of(number, [](char c) { return IsDigit(c) || (c >= 'A' && c <= 'Z'); }) &&
         address.host().starts_with("www.amazon.");
}

bool EndsWithItem(TextView address) {
  constexpr size_t kShortestNumber = 6;
  if (address.ends_with(".htm") || address.ends_with(".html")) return true;
  return address.size() > kShortestNumber &&
         std::ranges::all_of(address.substr(address.size() - kShortestNumber), IsDigit);
}

// Words may stand right behind the number or page of an item: "…?id=600000000001这个", "…-红". Only
// Amazon's numbers have an end of their own, also in front of letters.
bool BeginsWords(TextView text, Beginning& address) {
  constexpr std::u32string_view kBrackets = U"…—～‘’（）【】「」『』";
  if (TextView rest = text; kBrackets.find(TakeCharacter(rest)) != kBrackets.npos) return true;
  const bool isAmazon = EndsWithAmazonNumber(address);
  if (isAmazon && !BeginsWithOneOf(text, "/?&#")) return true;
  const bool isFolder = text.starts_with('/') && address.inFolders();
  if (!isAmazon && (isFolder || !EndsWithItem(address.text()))) return false;
  while (BeginsWithOneOf(text, "-_+@:.?!~/")) text.remove_prefix(1);
  return BeginsWithOneOf(text, "*,;(|") || (!text.empty() && text.front() < 0);
}

// More of the address behind such words: "&page=2", ".jpg" or "/B07L4K79HN", but not "9.90".
bool GoesOn(TextView text, const Beginning& address) {
  if (!BeginsWithOneOf(text, "?&./")) return false;
  const TextView rest = BehindName(text.substr(1));
  const TextView name(text.begin() + 1, rest.begin());
  return BeginsField(text) || (text.starts_with('.') && name.size() > 2) ||
         (text.starts_with('/') && address.inFolders() && name.size() > 5 &&
          std::ranges::any_of(name, IsDigit) && !rest.starts_with("）"));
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

// "【www.a.cn" and "和a.cn/2", but neither a file of the address in front of it ("红1.jpg?w=800")
// nor the rest of a European name ("żabka.pl/1").
bool BeginsNextAddress(TextView text) {
  constexpr char32_t kBehindLetters = 0x2000;
  const char32_t c = TakeCharacter(text);
  if (c != U',' && c != U';' && c < kBehindLetters) return false;
  const TextView host(text.begin(), std::ranges::find_if_not(text, IsOfHost));
  return !host.starts_with('.') && BeginsAddress(text.substr(0, host.size() + 1));
}

bool IsMark(TextView text) {
  constexpr std::u32string_view kMarks = U"，。：；！？、“”《》\"<>`";
  const char32_t c = TakeCharacter(text);
  return kMarks.find(c) != kMarks.npos ||
         ((c == U',' || c == U';') && StartsWith(text, "www.", Letters::kAnyCase));
}

// At a mark, the next link or a bracket that the address hasn't opened. The value of a field may
// hold them: "…/?go=http://b.com", "…?q="red"&page=2", "…?q={"a":"b"}&id=1", "…?q=官网www.b.com".
bool EndsAt(TextView text, Beginning& address, bool inWords) {
  const TextView next = text.substr(1);
  const bool hasWord = !next.empty() && (next.front() < 0 || IsOfName(next.front()));
  bool ends = IsMark(text) || ((inWords || address.inFolders()) && BeginsNextAddress(text));
  if (BeginsWithOneOf(text, ")]}")) ends = !address.IsOpen(text.front());
  if (text.starts_with('"')) ends = address.AwaitsValue() ? !hasWord : !BeginsField(next);
  if (BeginsWithScheme(text)) ends = !address.AwaitsValue() || GetUrlHost(text) == address.host();
  return ends && !address.IsInData();
}

// Takes the address that the line begins with off it, and the marks behind it.
Text TakeAddress(TextView& line) {
  constexpr TextView kNeverLast = ",.;:!?~'(*|&%@";
  constexpr size_t kLongestTitle = 1000;  // whose words may stand in the midst of an address
  size_t size = 1;                        // without marks and words at its end
  Beginning address(line.substr(0, size));
  bool inWords = false;
  for (TextView rest = line.substr(size); !rest.empty();) {
    if (const TextView next = BehindBlanks(rest); next.size() < rest.size()) {
      if (inWords || !IsBroken(address.text(), next)) break;
      rest = next;
      address.GoOnAt(rest);
      continue;
    }
    inWords = !GoesOn(rest, address) && (inWords || BeginsWords(rest, address));
    if (EndsAt(rest, address, inWords) || address.text().size() > size + kLongestTitle) break;
    const bool canBeLast = !inWords && !BeginsWithOneOf(rest, kNeverLast);
    address.Take(rest);
    if (canBeLast) size = address.text().size();
  }
  const Text taken = RemoveBlanks(line.substr(0, size));
  line.remove_prefix(size);
  while (!line.empty() && (IsMark(line) || BeginsWithOneOf(line, kNeverLast + Text(")]}"))))
    TakeCharacter(line);
  return taken;
}

// Amazon's adverts end in the address of the product: "https://aax-eu.amazon.de/x/c/…/https://…".
bool LeadsOn(TextView address) {
  const Text host = GetUrlHost(address);
  return address.ends_with('/') && host.starts_with("aax-") && Contains(host, "amazon");
}

void AddLinkLines(TextView pasted, std::vector<Text>& lines) {
  constexpr std::u32string_view kInFront = U":,;|\"'`([{<";  // of an address without a scheme
  const size_t first = lines.size();
  TextView line = BehindBlanks(pasted);
  // Its folders may look like addresses: "/packs/a.cn/1.csv".
  const bool isPath = line.starts_with('/') && !line.starts_with("//");
  const char* begin = line.begin();
  for (bool beginsWord = true; !line.empty();) {
    const bool hasScheme = BeginsWithScheme(line);
    if (!hasScheme && (isPath || !beginsWord || !BeginsAddress(line))) {
      const char32_t c = TakeCharacter(line);
      beginsWord = IsBlank(c) || c > 0x7F || kInFront.find(c) != kInFront.npos;
      continue;
    }
    TextView title(begin, line.begin());
    title = title.substr(0, title.find_last_not_of("\"'<(") + 1);
    const Text path = Trim(title);
    if (IsPackPath(path)) lines.push_back(path);
    // Only a scheme tells later where a title ends.
    if (IsPackPath(path) || !hasScheme) title = {};
    Text address = TakeAddress(line);
    while (LeadsOn(address) && BeginsWithScheme(line)) address = TakeAddress(line);
    lines.push_back(Trim(title + address));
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

bool IsPackPath(TextView line) {
  const bool isLink = Contains(line, "://") || (Contains(line, "?") && BeginsAddress(line));
  return EndsWith(line, ".csv") && !isLink;
}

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

TextView FirstLineOf(TextView text) {
  constexpr std::u32string_view kBreaks = U"\n\v\f\r\u0085\u2028\u2029\uFDD0\uFDD1";
  for (TextView rest = text; !rest.empty();) {
    const size_t at = text.size() - rest.size();
    if (kBreaks.find(TakeCharacter(rest)) != kBreaks.npos) return text.substr(0, at);
  }
  return text;
}

Text LinkKey(TextView link) { return LowerCase(HttpLink(WithoutTitle(Trim(link)))); }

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
