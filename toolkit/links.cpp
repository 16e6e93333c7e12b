#include "toolkit/links.h"

#include <algorithm>
#include <unordered_set>

#include "toolkit/encoding.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

bool IsBlank(char32_t c) { return c == U' ' || (c >= U'\t' && c <= U'\f') || c == U'\u3000'; }
bool IsLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }

// "http://a.com", "//a.com", "www.a.com" and "a.com/1", but neither "2.5/3" nor "1.jpg".
bool BeginsAddress(TextView word) {
  for (const TextView front : {"http://", "https://", "//", "www."}) {
    if (StartsWith(word, front, Letters::kAnyCase)) return true;
  }
  const auto isOfHost = [](char c) {
    return IsLetter(c) || (c >= '0' && c <= '9') || c == '-' || c == '.' || c == '_';
  };
  const TextView host(word.begin(), std::ranges::find_if_not(word, isOfHost));
  const Text domain = AfterLast(host, ".");
  return word.substr(host.size()).starts_with('/') && domain.size() > 1 &&
         std::ranges::all_of(domain, IsLetter);
}

// The next word is taken off the line, and so are the blanks in front of it.
TextView TakeWord(TextView& line, TextView& blanks) {
  const auto takeWhile = [&line](bool isBlank) {
    const TextView all = line;
    for (TextView rest = line; !rest.empty() && IsBlank(TakeCharacter(rest)) == isBlank;)
      line = rest;
    return all.substr(0, all.size() - line.size());
  };
  blanks = takeWhile(true);
  return takeWhile(false);
}

// A blank may also have come into the middle of an address: "http://item. taobao.com/1".
bool GoesOn(TextView address) {
  return EndsWith(address, "//") ||
         (!address.empty() && TextView(".=&?-%:").find(address.back()) != TextView::npos);
}

bool BeginsWithScheme(TextView text) {
  return StartsWith(text, "http://", Letters::kAnyCase) ||
         StartsWith(text, "https://", Letters::kAnyCase);
}

// In a chat addresses stand among words and marks, or one was pasted right behind the other:
// "看http://a.com/1，还有http://a.com/2http://a.com/3". Puts a blank in front of each further one,
// and a tab where the text behind one begins.
Text WithAddressesApart(TextView line) {
  constexpr std::u32string_view kMarks = U"，。；！？、“”《》【】「」\"<>";
  constexpr std::u32string_view kInAddress = U"=/?&#:%|_@";  // "…/?go=http://b.com" is one
  Text apart;
  bool inAddress = false, hasAddress = false;
  char32_t before = U' ';
  for (TextView rest = line; !rest.empty();) {
    const TextView here = rest;
    const char32_t c = TakeCharacter(rest);
    if (IsBlank(before)) {
      inAddress = BeginsAddress(here);
    } else if (BeginsWithScheme(here) && kInAddress.find(before) == kInAddress.npos) {
      if (hasAddress) apart += ' ';
      inAddress = true;
    }
    hasAddress |= inAddress;
    const bool isMark = kMarks.find(c) != kMarks.npos ||
                        ((c == U',' || c == U';') && StartsWith(rest, "www.", Letters::kAnyCase));
    const bool isText = c > 0x7F && (EndsWith(apart, ".html") || EndsWith(apart, ".htm"));
    const bool opens = (c == U'"' || c == U'<' || c == U'(') && BeginsWithScheme(rest);
    const bool ends = opens || (inAddress && (isMark || isText));
    if (ends) apart += '\t';
    if (!ends || (isText && !isMark)) apart += here.substr(0, here.size() - rest.size());
    before = apart.back() == '\t' ? U'\t' : c;
    inAddress &= !ends;
  }
  return apart;
}

bool HasChinese(TextView text) {
  return std::ranges::any_of(text, [](char c) { return c < 0; });
}

bool EndsInChinese(TextView text) {
  char32_t last = 0;
  while (!text.empty()) last = TakeCharacter(text);
  return last > 0x7F;
}

bool IsPrice(TextView word) {
  return Contains(word, ".") && word.find_first_not_of("0123456789.") == word.npos;
}

// Of "(http://a.com/1)," the last two. A bracket that opens in the address also closes there.
void DropMarksBehind(Text& link) {
  struct Mark {
    TextView mark, opening;
  };
  constexpr Mark kMarks[] = {{","}, {";"}, {"."}, {"'"}, {")", "("}, {"]", "["}};
  const auto isBehind = [&link](const Mark& row) {
    const bool isOpen = !row.opening.empty() && Contains(WithoutTitle(link), row.opening);
    return EndsWith(link, row.mark) && !isOpen;
  };
  while (std::ranges::any_of(kMarks, isBehind)) link.pop_back();
}

// Nearly all lines are.
bool IsOneAddress(TextView line) {
  return !HasChinese(line) && line.find_first_of(" \t\v\f\"<>,;") == line.npos && !line.empty() &&
         TextView(".')]").find(line.back()) == TextView::npos &&
         Find(line, "http", 1, Letters::kAnyCase) == kNotFound;
}

void AddLinkLines(TextView pasted, std::vector<Text>& lines) {
  if (IsOneAddress(pasted)) return void(lines.emplace_back(pasted));
  const size_t first = lines.size();
  const Text apart = WithAddressesApart(pasted);
  lines.emplace_back();
  bool hasLink = false;
  Text behind;  // a link: the title of the next one, or what else the line says
  TextView line = apart;
  for (TextView blanks, word = TakeWord(line, blanks); !word.empty();
       word = TakeWord(line, blanks)) {
    const bool beginsLink = BeginsAddress(word), hasScheme = Contains(word, "://");
    const bool goesOn = hasLink && behind.empty() && GoesOn(lines.back()) && !hasScheme;
    const bool isText = !goesOn && (HasChinese(word) || IsPrice(word));
    if (beginsLink && ((hasLink && !goesOn) || IsPackPath(lines.back()))) {
      lines.emplace_back(Trim(std::exchange(behind, {})));
    } else if (hasLink && (!behind.empty() || Contains(blanks, "\t") || isText)) {
      behind += Text(blanks) + word;
      continue;
    }
    // Only a scheme tells later where a title ends. A path may hold what looks like an address.
    const bool isPath = StartsWith(lines.back(), "/") || StartsWith(lines.back(), "~");
    if (beginsLink && !hasScheme && !goesOn && !isPath) lines.back().clear();
    if (!lines.back().empty()) lines.back() += blanks;
    lines.back() += word;
    hasLink |= beginsLink || hasScheme;
  }
  if (!Contains(behind, "\t") && EndsInChinese(lines.back())) lines.back() += behind;
  if (hasLink) std::for_each(lines.begin() + first, lines.end(), DropMarksBehind);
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
    const size_t marker = Find(line, kMarkerStart), markerEnd = Find(line, kMarkerEnd, marker);
    if (marker == kNotFound || markerEnd == kNotFound) {
      AddLinkLines(line, lines);
      continue;
    }
    const size_t behind = markerEnd + kMarkerEnd.size();
    if (marker > 0) AddLinkLines(TextView(line).substr(0, marker), lines);
    lines.emplace_back(line.substr(marker, behind - marker));
    if (behind < line.size()) AddLinkLines(TextView(line).substr(behind), lines);
  }
  return lines;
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

Text WithoutBlanks(TextView line) {
  const Text link = Trim(Remove(line, "\t"));
  return IsMarkerLine(link) || IsPackPath(link) ? link : RemoveBlanks(link);
}

Text LinkKey(TextView link) {
  return Replace(LowerCase(WithoutTitle(RemoveBlanks(Remove(link, "\t")))), "https", "http");
}

Text TidyLinks(TextView links) {
  Text tidy;
  std::unordered_set<Text> known = {""};
  for (const Text& piece : LinkLines(links)) {
    const Text line = WithoutBlanks(piece);
    if (known.insert(LinkKey(line)).second || IsMarkerLine(line)) tidy += line + "\r\n";
  }
  return tidy;
}

}  // namespace vantorel
