// Regular expressions over GBK texts: Perl syntax, "." also matches a line break, "^" and "$"
// match at line breaks. A matcher belongs to one thread.
//
// Only ASCII has letters here: "\w" and "\b" know no Chinese ones, and "\W" matches each of them.
// Ranges go by Unicode, not by GBK: all Chinese characters are "[一-龥]", and "[啊-齄]" lacks 中.
#pragma once

#include <vector>

#include "toolkit/text.h"

namespace vantorel {

struct RegexOptions {
  bool caseSensitive = false;
  bool multiLine = true;
  bool global = true;             // every match, not only the first
  bool quotePlaceholder = false;  // "#引号" in the pattern stands for a double quote
};

class RegexMatcher {
 public:
  // Runs the pattern once; what follows answers for this run. False when the pattern is
  // invalid. A search that costs out of proportion to the subject is given up and leaves the
  // matches found before.
  bool Create(TextView pattern, TextView subject, const RegexOptions& options = {});

  const Text& GetPattern() const { return pattern_; }
  // "$&" and "$1" to "$9" in `by` stand for the match and its parts.
  Text Replace(TextView by) const;
  size_t MatchCount() const { return matches_.size(); }
  size_t SubmatchCount() const;  // of the first match

  // Counted from 1; empty when there is none. `position` receives the byte offset from 0 and
  // stays as it is when there is none.
  Text MatchText(size_t match, size_t* position = nullptr) const;
  Text SubmatchText(size_t match, size_t submatch, size_t* position = nullptr) const;

 private:
  struct Span {
    size_t begin = 0, end = 0;
  };
  TextView Part(size_t match, size_t part) const;

  Text pattern_, subject_;
  std::vector<std::vector<Span>> matches_;  // the whole match, then its parts
};

// One run in any letter case: the first part in brackets of the first match, or nothing; and the
// text with every match replaced, as RegexMatcher::Replace does it.
Text FirstMatch(TextView text, TextView pattern);
Text ReplacePattern(TextView text, TextView pattern, TextView by);

}  // namespace vantorel
