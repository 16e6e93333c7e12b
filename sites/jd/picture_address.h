// Addresses of JD's pictures, which Yihaodian shows as well. Pure functions of text.
//
//   //img13.360buyimg.com/n9/s40x40_jfs/t1/1/2/ab.jpg.avif
//
// "n9" is the bucket, which scales or marks the picture; the path from "jfs/" to the first ending
// names it, whatever the host and bucket. Pages before 2015 have paths like "g14/M07/...".
#pragma once

#include <vector>

#include "toolkit/text.h"

namespace vantorel {

// Whole, without size and without what stands behind its ending. Other sites' are only made whole.
Text JdUnscaledPicture(const Text& address);
// The same, out of that bucket where its own is one that scales. A bare path gets host and bucket.
Text JdPictureIn(TextView bucket, const Text& address);
// Out of the bucket that has the originals of an item's pictures.
Text JdFullSizePicture(const Text& address);
// Equal for all addresses of one picture.
Text JdPictureKey(const Text& address);
// Each picture once, in full size.
std::vector<Text> JdFullSizePictures(const std::vector<Text>& addresses);
// Play buttons, badges and the blank that stands in until a picture is loaded.
bool IsJdIcon(TextView address);

}  // namespace vantorel
