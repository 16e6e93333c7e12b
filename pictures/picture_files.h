// What every downloaded picture goes through: the ending that it is saved under, its size
// and its width limit. Any thread; many pictures may be worked on at once.
#pragma once

#include "platform/picture.h"
#include "toolkit/text.h"

namespace vantorel {

// The ending for a picture or video address, with its dot: ".png", ".mp4", and ".jpg" when
// the address tells of none. It is always safe as part of a file name.
Text GetImageExtension(TextView address);

// As the picture is shown, from the file's header; 0 x 0 when it can't be read. Such a picture is
// neither shrunk nor judged by its size.
PictureSize GetImageSize(TextView path);

// Stores a wider picture again in its place, as a JPEG of that width and the height that goes
// with it. Width 0 stands for the width limit of description pictures. A picture that can't
// be read or stored stays as it was.
void ResizeImageToWidth(TextView path, int width);

}  // namespace vantorel
