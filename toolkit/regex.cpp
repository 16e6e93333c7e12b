/*
 * Runs Boost's wide-character expressions over GBK texts. Create decodes pattern and subject into
 * one element a character, searches, and turns each match back into byte offsets of its own copy
 * of the subject. The other methods only read these offsets, so they answer for the latest Create.
 */
#include "toolkit/regex.h"

#include <boost/iterator/iterator_adaptor.hpp>
#include <boost/regex.hpp>
#include <stdexcept>

#include "toolkit/encoding.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// One element a character, so that no match begins or ends inside of one.
struct Characters {
  // For "a中b" the offsets are 0, 1, 3 and 4: a match of 中 runs from character 1 to 2, which is
  // bytes 1 to 3. The last offset is needed for matches that reach the end of the text.
  explicit Characters(TextView text) {
    const size_t size = text.size();
    while (!text.empty()) {
      offsets.push_back(size - text.size());
      characters += static_cast<wchar_t>(TakeCharacter(text));
    }
    offsets.push_back(size);
  }
  std::wstring characters;
  std::vector<size_t> offsets;  // of each character in the text, and the text's size
};

// A place among the characters that counts how often the search looks at one, and ends it when no
// look is left. The library's own limit grows with the square of the text, and for each match anew.
class Place : public boost::iterator_adaptor<Place, const wchar_t*> {
 public:
  Place() = default;
  // The count lies outside, because the search copies its iterators and all copies must draw on
  // the same one.
  Place(const wchar_t* at, size_t* looksLeft) : iterator_adaptor(at), looksLeft_(looksLeft) {}

 private:
  friend boost::iterator_core_access;
  const wchar_t& dereference() const {
    if (--*looksLeft_ == 0) throw std::runtime_error("too many steps");
    return *base();
  }

  size_t* looksLeft_ = nullptr;
};

}  // namespace

bool RegexMatcher::Create(TextView pattern, TextView subject, const RegexOptions& options) {
  pattern_ = options.quotePlaceholder ? vantorel::Replace(pattern, "#引号", "\"") : Text(pattern);
  subject_ = subject;
  // Cleared before the pattern is compiled, so an invalid one leaves no matches of an earlier run.
  matches_.clear();

  boost::wregex expression;
  boost::wregex::flag_type flags = boost::wregex::perl;
  if (!options.caseSensitive) flags |= boost::wregex::icase;
  // Boost lets "^" and "$" match at line breaks unless told otherwise, so the flag is set to turn
  // that off.
  if (!options.multiLine) flags |= boost::wregex::no_mod_m;
  try {
    expression.assign(Characters(pattern_).characters, flags);
  } catch (const std::runtime_error&) {
    return false;
  }

  const Characters text(subject_);
  // One allowance for all matches together: 1000 characters get 70,000 looks.
  size_t looksLeft = 50 * text.characters.size() + 20'000;
  const Place begin(text.characters.data(), &looksLeft);
  try {
    for (boost::regex_iterator<Place, wchar_t>
             match(begin, begin + std::ssize(text.characters), expression),
         end;
         match != end; ++match) {
      std::vector<Span>& spans = matches_.emplace_back();
      for (const auto& part : *match) {
        // A part that took no share in the match becomes an empty span, so the numbers of the
        // parts behind it stay right.
        spans.push_back(
            part.matched ? Span{text.offsets[part.first - begin], text.offsets[part.second - begin]}
                         : Span{});
      }
      if (!options.global) break;
    }
  } catch (const std::runtime_error&) {  // too many steps
  }
  return true;
}

// Copies the text between matches and puts `by` in place of each: "a1b2" with the pattern "(\d)"
// and "<$1>" gives "a<1>b<2>". Without matches the subject comes back unchanged.
Text RegexMatcher::Replace(TextView by) const {
  Text result;
  size_t from = 0;
  for (size_t match = 1; match <= matches_.size(); ++match) {
    const Span& whole = matches_[match - 1][0];
    result.append(subject_, from, whole.begin - from);
    for (size_t i = 0; i < by.size(); ++i) {
      // Any other "$", as in "$0" or at the end of `by`, stands for itself.
      const char next = by[i] == '$' && i + 1 < by.size() ? by[i + 1] : 0;
      if (next == '&' || (next >= '1' && next <= '9')) {
        result += Part(match, next == '&' ? 0 : next - '0');
        ++i;
      } else {
        result += by[i];
      }
    }
    from = whole.end;
  }
  return result.append(subject_, from);
}

size_t RegexMatcher::SubmatchCount() const { return matches_.empty() ? 0 : matches_[0].size() - 1; }

Text RegexMatcher::MatchText(size_t match, size_t* position) const {
  return SubmatchText(match, 0, position);
}

Text RegexMatcher::SubmatchText(size_t match, size_t submatch, size_t* position) const {
  const TextView part = Part(match, submatch);
  if (position && part.data()) *position = part.data() - subject_.data();
  return part;
}

TextView RegexMatcher::Part(size_t match, size_t part) const {
  // Numbers out of range give a view without data, by which SubmatchText knows to leave `position`
  // alone.
  if (match < 1 || match > matches_.size() || part >= matches_[match - 1].size()) return {};
  const Span& span = matches_[match - 1][part];
  return TextView(subject_).substr(span.begin, span.end - span.begin);
}

Text FirstMatch(TextView text, TextView pattern) {
  RegexMatcher matcher;
  matcher.Create(pattern, text, {.global = false});
  return matcher.SubmatchText(1, 1);
}

Text ReplacePattern(TextView text, TextView pattern, TextView by) {
  RegexMatcher matcher;
  // The result can be ignored: an invalid pattern leaves no matches, and Replace then returns the
  // text as it was.
  matcher.Create(pattern, text);
  return matcher.Replace(by);
}

}  // namespace vantorel
