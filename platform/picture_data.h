// What a Picture holds, for the units that show it. Only included inside platform/.
#pragma once

#include <QImage>

#include "platform/picture.h"

namespace vantorel {

struct Picture::Data {
  QImage image;  // Format_RGB32, or Format_ARGB32_Premultiplied when parts are transparent
};

// An image in any format; a null one gives the empty picture.
Picture PictureOfImage(QImage image);
// The null image for the empty picture.
QImage ImageOfPicture(const Picture& picture);

}  // namespace vantorel
