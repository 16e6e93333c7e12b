// The cells of every table that a spreadsheet opens. Their texts are a seller's or a buyer's: each
// stays within its cell, and one that could be taken for a formula ("=1+1", also behind blanks or
// quotes) gets an apostrophe in front. Numbers stay numbers. Data packs are not written with these,
// since 淘宝助理 would show the apostrophe. Pure functions for any thread.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

// Trimmed and on one line; in quotes if it holds one, or a comma, semicolon or blank, since
// spreadsheets take these for separators beside the tab too.
Text TableCell(TextView text);
// Always in quotes, and with its line breaks.
Text QuotedCell(TextView text);
// Trimmed, with a space for each tab and line break.
Text WithoutBreaks(TextView text);

// Cells that were made above, with tabs between them and the end of their line.
Text TableLine(const std::vector<Text>& cells);

// What a file of that name holds of a text. A table says its encoding, since a spreadsheet guesses
// wrong: UTF-16 in ".xls", whose cells stand between tabs, and UTF-8 in ".csv". All else is GBK.
Bytes FileContent(TextView name, TextView text);

}  // namespace vantorel
