// The video beside an item's main pictures.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

struct ItemDownloadState;

// As the page tells it. Empty when there is none.
Text MainVideoAddress(TextView page);
// Into the folder of the main pictures, when the user wants videos.
void SaveMainVideo(ItemDownloadState& state);

}  // namespace vantorel
