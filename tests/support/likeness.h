// Compares what is there with what a test expects, where "*" stands for any text.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

bool Fits(TextView text, TextView pattern);

// Both are empty when nothing differs. Otherwise "- " stands in front of what is missing and "+ "
// in front of what is there instead.
Text DifferenceOfLines(TextView found, TextView expected);
// Of files as StartedBatch::Saved() tells them, in any order.
Text DifferenceOfTrees(TextView found, TextView expected);

}  // namespace vantorel
