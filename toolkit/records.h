// Small rules that item downloaders, review downloads and record tables share. Any thread.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

// The user's price rule: "加", "减", "乘" or "除" by the operand. Anything else, and a division
// that makes no sense, leaves the price.
Text ApplyPriceOperation(double price, TextView operation, double operand);

// A line of "下图记录.xls", and the content of that file: column titles, then such lines.
Text CollectedItemRow(std::vector<Text> texts);
Text BuildCollectedItemsTable(TextView rows);

// One word a line; empty lines are none.
bool ContainsAnyKeyword(TextView text, TextView words);

// From low to high; without a high one, or with a far one, up to 32767 above low.
int RandomInRange(int low = 0, int high = 0);
enum class Digits { kAny, kOdd, kEven };
Text MakeRandomDigits(int count, Digits digits = Digits::kAny);

}  // namespace vantorel
