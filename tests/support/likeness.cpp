/*
 * Tells two texts apart line by line, or two listings file by file, with Fits deciding whether a
 * line or name matches its pattern. DifferenceOfTrees cuts both listings into files, pairs them by
 * name and lets DifferenceOfLines compare the contents of each pair.
 */
#include "tests/support/likeness.h"

#include <algorithm>

#include "toolkit/search.h"

namespace vantorel {
namespace {

std::vector<Text> LinesOf(TextView text) {
  std::vector<Text> lines = Split(Remove(text, "\r"), "\n");
  while (!lines.empty() && lines.back().empty()) lines.pop_back();
  return lines;
}

Text Marked(TextView mark, const std::vector<Text>& lines) {
  Text marked;
  for (const Text& line : lines) marked += mark + line + "\n";
  return marked;
}

struct File {
  Text head, lines;
};

// A line without two leading spaces begins a file; indented and empty ones belong to the file
// before.
std::vector<File> FilesOf(TextView tree) {
  std::vector<File> files;
  for (const Text& line : LinesOf(tree)) {
    if (!line.empty() && !line.starts_with("  ")) {
      files.push_back({line});
    } else if (!files.empty()) {
      files.back().lines += line + "\n";
    }
  }
  return files;
}

}  // namespace

// Takes the text before the first "*" off both sides, then goes on at the first place where the
// next piece occurs. "a12b3.jpg" against "a*b*.jpg" leaves "12b3.jpg", goes on with "b3.jpg"
// against "b*.jpg", and ends by asking whether "3.jpg" ends with ".jpg".
bool Fits(TextView text, TextView pattern) {
  const Text front = UpTo(pattern, "*");
  if (front.size() == pattern.size()) return text == pattern;
  if (!StartsWith(text, front)) return false;
  text.remove_prefix(front.size());
  pattern.remove_prefix(front.size() + 1);
  const Text next = UpTo(pattern, "*");
  // The front is already gone, so the two ends can't share letters: "ab" doesn't fit "ab*b".
  if (next.size() == pattern.size()) return EndsWith(text, next);
  if (next.empty()) return Fits(text, pattern);
  const size_t at = Find(text, next);
  return at != kNotFound && Fits(text.substr(at), pattern);
}

Text DifferenceOfLines(TextView found, TextView expected) {
  std::vector<Text> is = LinesOf(found), should = LinesOf(expected);
  // The common end goes first, then the common start. What lies between is told as one block, even
  // if single lines in it agree.
  while (!is.empty() && !should.empty() && Fits(is.back(), should.back())) {
    is.pop_back();
    should.pop_back();
  }
  const auto [firstIs, firstShould] = std::ranges::mismatch(is, should, Fits);
  return Marked("- ", {firstShould, should.end()}) + Marked("+ ", {firstIs, is.end()});
}

Text DifferenceOfTrees(TextView found, TextView expected) {
  std::vector<File> left = FilesOf(found), wanted = FilesOf(expected);
  // A name with "*" must not take the file that is expected by its whole name.
  std::ranges::stable_partition(wanted, [](const File& file) { return !Contains(file.head, "*"); });
  Text difference;
  for (const File& file : wanted) {
    const auto named = [&](const File& other) { return Fits(other.head, file.head); };
    auto match = std::ranges::find_if(left, [&](const File& other) {
      return named(other) && DifferenceOfLines(other.lines, file.lines).empty();
    });
    // Without an equal file, one that fits by name alone is taken, so that its lines are compared
    // instead of the whole file being told as missing.
    if (match == left.end()) match = std::ranges::find_if(left, named);
    if (match == left.end()) {
      difference += "- " + file.head + "\n";
      continue;
    }
    const Text inside = DifferenceOfLines(match->lines, file.lines);
    if (!inside.empty()) difference += "  " + match->head + "\n" + inside;
    // A found file serves one expected file only; what is left at the end was not expected.
    left.erase(match);
  }
  for (const File& file : left) {
    difference += "+ " + file.head + "\n" + Marked("+ ", LinesOf(file.lines));
  }
  return difference;
}

}  // namespace vantorel
