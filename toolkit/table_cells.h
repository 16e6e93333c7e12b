// The cells of every table that a spreadsheet opens. Their texts are a seller's or a buyer's: each
// stays within its cell, and one that could be taken for a formula ("=1+1", also behind blanks or
// quotes) gets an apostrophe in front. Numbers stay numbers. Data packs are not written with these,
// since 淘宝助理 would show the apostrophe. Pure functions for any thread.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

// Between tabs: trimmed, on one line, and in quotes only if it begins with one.
Text TableCell(TextView text);
// Between commas: the same, but in quotes wherever it holds a quote, a comma or a semicolon.
Text CsvCell(TextView text);
// Between tabs or commas: always in quotes, and with its line breaks.
Text QuotedCell(TextView text);
// Trimmed, with a space for each tab and line break.
Text WithoutBreaks(TextView text);

// Cells that were made above, with tabs between them and the end of their line.
Text TableLine(const std::vector<Text>& cells);

}  // namespace vantorel
