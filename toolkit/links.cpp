#include "toolkit/links.h"

#include <unordered_set>

#include "toolkit/search.h"

namespace vantorel {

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

Text LinkKey(TextView link) {
  return Replace(LowerCase(RemoveBlanks(Remove(link, "\t"))), "https", "http");
}

Text TidyLinks(TextView links) {
  Text tidy;
  std::unordered_set<Text> known = {""};
  for (const Text& piece : Split(links, "\r\n")) {
    const Text line = Trim(Remove(piece, "\t"));
    const bool marker = IsMarkerLine(line);
    if (!known.insert(LinkKey(line)).second && !marker) continue;
    tidy += (marker || EndsWith(line, ".csv") ? line : RemoveBlanks(line)) + "\r\n";
  }
  return tidy;
}

}  // namespace vantorel
