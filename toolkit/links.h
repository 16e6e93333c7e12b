// Lists of links (or words), one a line, as they stand in the link boxes. Pure functions for any
// thread.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

// Keeps the first of equal lines, compared as wholes but for blanks at their ends. Lines that
// name a subfolder ("-------->name<--------") all stay, empty ones go; no line break ends the
// result.
Text RemoveDuplicateLines(TextView lines);

}  // namespace vantorel
