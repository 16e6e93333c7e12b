// Lists of links (or words), one a line, as they stand in the link boxes. Pure functions for any
// thread.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

// Keeps the first of equal lines, compared as wholes but for blanks at their ends. Lines that
// name a subfolder ("-------->name<--------") all stay, empty ones go; no line break ends the
// result.
Text RemoveDuplicateLines(TextView lines);

// "-------->name<--------": the links below it are saved in a subfolder of that name.
inline constexpr TextView kMarkerStart = "-------->", kMarkerEnd = "<--------";
bool IsMarkerLine(TextView line);
// Equal for two links exactly when they are the same link: blanks, letter case and the "s" of
// "https" don't count.
Text LinkKey(TextView link);
// One link a line, each once and ended by a line break, without the blanks that copying put
// into it. Lines that name a subfolder or a data pack on the disk keep theirs.
Text TidyLinks(TextView links);

}  // namespace vantorel
