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
  const TextView host = word.substr(0, Find(word, "/"));
  const Text domain = AfterLast(host, ".");
  return host.size() < word.size() && domain.size() > 1 && std::ranges::all_of(domain, IsLetter) &&
         std::ranges::all_of(host, [](char c) {
           return IsLetter(c) || (c >= '0' && c <= '9') || c == '-' || c == '.';
         });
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

void AddLinkLines(TextView line, std::vector<Text>& lines) {
  // Nearly all lines are one word. 0xA1 begins the wide blank, and other characters.
  if (line.find_first_of(" \t\v\f\xA1") == line.npos) return void(lines.emplace_back(line));
  lines.emplace_back();
  bool hasLink = false;
  Text behind;  // a link: the title of the next one, or what else the line says
  for (TextView blanks, word = TakeWord(line, blanks); !word.empty();
       word = TakeWord(line, blanks)) {
    const bool beginsLink = BeginsAddress(word), hasScheme = Contains(word, "://");
    const bool goesOn = behind.empty() && GoesOn(lines.back()) && !hasScheme;
    if (beginsLink && ((hasLink && !goesOn) || EndsWith(lines.back(), ".csv"))) {
      lines.emplace_back(Trim(std::exchange(behind, {})));
    } else if (hasLink && (!behind.empty() || Contains(blanks, "\t") || word[0] < 0)) {
      behind += Text(blanks) + word;
      continue;
    }
    if (!lines.back().empty()) lines.back() += blanks;
    lines.back() += word;
    hasLink |= beginsLink || hasScheme;
  }
  if (!Contains(behind, "\t")) lines.back() += behind;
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
  if (StartsWith(plain, "http://", Letters::kAnyCase)) return "http://" + After(plain, "//");
  return (StartsWith(plain, "//") ? "http:" : "http://") + plain;
}

Text WithoutBlanks(TextView line) {
  const Text link = Trim(Remove(line, "\t"));
  return IsMarkerLine(link) || EndsWith(link, ".csv") ? link : RemoveBlanks(link);
}

Text LinkKey(TextView link) {
  return Replace(LowerCase(RemoveBlanks(Remove(link, "\t"))), "https", "http");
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
