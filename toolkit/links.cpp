#include "toolkit/links.h"

#include <unordered_set>

#include "toolkit/search.h"

namespace vantorel {

Text RemoveDuplicateLines(TextView lines) {
  std::unordered_set<Text> seen = {""};
  std::vector<Text> kept;
  for (Text& line : Split(lines, "\r\n")) {
    if (seen.insert(Trim(line)).second || Contains(line, "-------->")) {
      kept.push_back(std::move(line));
    }
  }
  return Trim(Join(kept, "\r\n"));
}

}  // namespace vantorel
