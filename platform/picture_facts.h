// What is asked of pictures and texts before anything is drawn. Any thread.
#pragma once

#include "platform/picture.h"

namespace vantorel {

// What Picture can decode, as the filter of a file dialog.
inline constexpr TextView kPictureFiles =
    "所有图片|*.jpg;*.jpeg;*.jfif;*.jpe;*.png;*.gif;*.webp;*.bmp;*.tif;*.tiff";

// A GIF, WebP or PNG with more than one frame.
bool IsMoving(const Bytes& picture);

// The room that Canvas::Write needs for a text.
PictureSize MeasureText(TextView text, const Font& font);

// What is drawn of it, from the top left corner of that room. Tails ("g"), accents and slanted
// letters reach out of the room.
Place InkOfText(TextView text, const Font& font);

}  // namespace vantorel
