// Finding, cutting and replacing in GBK texts.
//
// Every search moves from character to character: a match never begins inside
// one, be it of two bytes or of four. "€" (0x80) and a high byte that no valid
// second byte follows are characters of their own. "Any case" folds A-Z and nothing
// else. Positions are byte offsets from 0; kNotFound stands for none.
// All of these are pure functions and may be called from any thread.
#pragma once

#include <span>

#include "toolkit/text.h"

namespace vantorel {

inline constexpr size_t kNotFound = static_cast<size_t>(-1);

enum class Letters { kExact, kAnyCase };

// An empty `what` is found at `from`, unless nothing is left there.
size_t Find(TextView text, TextView what, size_t from = 0, Letters letters = Letters::kExact);
// The last match that begins before `before`.
size_t FindLast(TextView text, TextView what, size_t before = kNotFound,
                Letters letters = Letters::kExact);
bool Contains(TextView text, TextView what, Letters letters = Letters::kExact);
bool ContainsAny(TextView text, std::initializer_list<TextView> words,
                 Letters letters = Letters::kAnyCase);
bool StartsWith(TextView text, TextView what, Letters letters = Letters::kExact);
bool EndsWith(TextView text, TextView what, Letters letters = Letters::kExact);
// Equal as wholes.
bool SameText(TextView a, TextView b, Letters letters = Letters::kAnyCase);
size_t CountOccurrences(TextView text, TextView part, bool caseSensitive = false);

// Every match from left to right, without overlap; what was put in is not searched again.
Text Replace(TextView text, TextView what, TextView by, Letters letters = Letters::kExact);
Text Remove(TextView text, TextView what, Letters letters = Letters::kExact);

// A row of a table of replacements; each works on what those before it left.
struct Rewrite {
  TextView what, by = {};
  Letters letters = Letters::kExact;
};
Text Rewritten(TextView text, std::span<const Rewrite> rows);

// The pieces between the separators. Two separators in a row give an empty piece,
// one at the very end gives none; an empty text has no pieces.
std::vector<Text> Split(TextView text, TextView separator);
Text Join(const std::vector<Text>& pieces, TextView separator);

// Blanks are the space and the full-width space; tabs and line breaks are not.
Text Trim(TextView text);
Text RemoveBlanks(TextView text);
// A-Z and a-z only.
Text LowerCase(TextView text);
Text UpperCase(TextView text);

// The two cuts. They are not the same, and sites depend on which one is used.
//
// GetTextBetween ignores letter case unless told otherwise and is empty when either
// marker is missing. "#引号" in a marker stands for a double quote. An empty left
// marker is found at the very beginning, whatever `from` says.
Text GetTextBetween(TextView text, TextView left, TextView right, size_t from = 0,
                    Letters letters = Letters::kAnyCase);

// Piece is exact. It begins behind the n-th start marker (counted from 1), ends at
// the next start marker or the end marker, whichever comes first, and takes the rest
// when there is neither. Without that start marker it is empty.
Text Piece(TextView text, TextView start, TextView end = {}, size_t n = 1);
// The pieces behind every start marker, in order; none behind one that ends the text.
std::vector<Text> Pieces(TextView text, TextView start, TextView end = {});

struct CutOptions {
  Letters letters = Letters::kExact;
  Text prefix, suffix;                       // put around each text
  bool keepLeft = false, keepRight = false;  // put the markers around that
  size_t lengthLimit = 0;                    // only what is shorter then; 0 takes all
  size_t from = 0;
};
// Everything between a left marker and the next right one, in order. A left marker that comes again
// first begins another text, so texts may overlap; outer ones are left out beyond MostToReadOf.
// Where both markers are the same, what stands between two texts is one too.
std::vector<Text> CutAllBetween(TextView text, TextView left, TextView right,
                                const CutOptions& options = {});

// The text in front of the first marker, or all of it when there is none or it is empty.
Text UpTo(TextView text, TextView marker);
// The text behind the first (last) marker, or nothing when there is none.
Text After(TextView text, TextView marker);
Text AfterLast(TextView text, TextView marker);
// What stands in front of the last end marker, behind the last start marker before it. Note the
// order: ".mp4", "http". Empty when either is missing; an empty start marker is the text's begin.
Text CutBetweenFromEnd(TextView text, TextView end, TextView start);

// Items joined by a separator, each repetition after the first removed; compared
// exactly and as wholes.
Text RemoveDuplicateParts(TextView text, TextView separator);

}  // namespace vantorel
