// What the batch tells a downloader about the line that it is at: a copy, made for each item.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

struct BatchLine {
  Text currentUrl;         // the link, normalised
  Text boxLine;            // the line as it stands in the link box
  Text progressLabel;      // "3/120"
  int lineNumber = 1;      // among the links of the batch
  int lineNumberWidth = 1;  // digits of the number of links
  int positionInFolder = 1;  // since the last subfolder marker line
  int nextLinkIndex = 1;   // among all lines, marker lines included
  Text batchPath;          // save folder and batch folder, ends in "\"
  Text batchFolderName;    // empty: the user wants no batch folder
  Text batchTag;           // then it stands in the names of files that belong to the batch
  Text subfolderName;      // of the last marker line, or empty
};

// How a line ended.
struct LineOutcome {
  bool pageArrived = false;  // false: the link stays in the link box
  int newFiles = 0;
  int notArrived = 0;        // pictures and videos; with one the link stays as well
  Text reason;               // if the user can do something about it
};

}  // namespace vantorel
