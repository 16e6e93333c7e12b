// From the address of a thumbnail to that of the full-size picture. Pure functions of text.
#pragma once

#include <vector>

#include "toolkit/text.h"

namespace vantorel {

// Ends the address of the empty picture that pages show until a real one is loaded.
inline constexpr TextView kBlankPicture = "/s.gif";

// Few programs open ".heic" pictures, so their addresses get the first of these behind them, which
// makes the server convert them. The second one is for servers that refuse the first.
inline constexpr TextView kHeicAsJpeg = ".heic_q90.jpg", kHeicAsWebp = ".heic_.webp";

// For an address that was cut out of an older page, and may have quotes and brackets left in it.
Text FullSizePicture(TextView address);
// For an address in the data of a newer page. Empty for what is no address of a file.
Text OriginalPicture(TextView address);

// What stands between quotes on a page is not always a picture.
bool IsItemPicture(TextView address);
// For places where pictures stand, with or without an ending: no bare host, page, style or script.
bool MayBePicture(TextView address);

}  // namespace vantorel
