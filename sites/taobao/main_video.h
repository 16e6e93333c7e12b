// The video beside an item's main pictures.
#pragma once

#include "fetch/replies.h"
#include "toolkit/text.h"

namespace vantorel {

struct ItemDownloadState;

// Pages put other things, such as "null", where the id of a video belongs.
bool IsVideoId(TextView text);
// Where the sites' video service plays that video; empty without one.
Text PlayAddress(TextView video);

// The item's page once more: 1688 tells some videos on a second look only.
Page SecondLook(const ItemDownloadState& state);
Sign SignOfSecondLook(const ItemDownloadState& state);

// As an older page tells it. Empty when there is none.
Text MainVideoAddress(TextView page);
// Into the folder of the main pictures, when the user wants videos.
void SaveMainVideo(ItemDownloadState& state);

}  // namespace vantorel
