// Pictures in another size. Only included inside platform/.
#pragma once

#include <QImage>
#include <QRect>

namespace vantorel {

// What `part` shows of the image when it is stretched to that size; the rest is never
// computed. Both formats of Picture::Data, and the result has the image's. `part` lies within
// the size.
QImage Stretched(const QImage& image, QSize size, const QRect& part);

}  // namespace vantorel
