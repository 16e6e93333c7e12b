// From the address of a thumbnail to that of the full-size picture. Pure functions of text.
#pragma once

#include <vector>

#include "toolkit/text.h"

namespace vantorel {

Text FullSizePicture(TextView address);
// What stands between quotes on a page is not always a picture.
bool IsItemPicture(TextView address);
// All that a page shows, whatever for, full size and in page order.
std::vector<Text> EveryPicture(TextView page);

}  // namespace vantorel
