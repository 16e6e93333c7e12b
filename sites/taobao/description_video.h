// The video in an item's description.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

struct ItemDownloadState;

// As the page tells it. Empty when there is none, or when another document tells it.
Text DescriptionVideoAddress(TextView page);
// Into the folder of the description, when the user wants videos.
void SaveDescriptionVideo(ItemDownloadState& state);

}  // namespace vantorel
