#pragma once

#include "toolkit/text.h"

namespace vantorel {

class ItemDownload;

// The address of a file that is downloaded as it is: a picture, a video, a script or style of a
// shop's page.
bool IsFileAddress(TextView address);
// The same for "…/photo.php?file=3.jpg", unless a site knows it as the address of an item: those
// may end in the name of a picture too.
bool MayBeFileAddress(TextView address);

// A line that is the address of a picture or another file itself: saved into the batch's folder
// under its own name, marked and shrunk like a main picture.
void DownloadDirectImages(ItemDownload& item);

}  // namespace vantorel
