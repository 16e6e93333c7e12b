#include "platform/picture.h"

#include "platform/picture_data.h"

namespace vantorel {

Picture::Picture() = default;
Picture::~Picture() = default;
Picture::Picture(const Picture&) = default;
Picture& Picture::operator=(const Picture&) = default;

bool Picture::empty() const { return !data; }
int Picture::width() const { return data ? data->image.width() : 0; }
int Picture::height() const { return data ? data->image.height() : 0; }

Picture PictureOfImage(QImage image) {
  Picture picture;
  const QImage::Format format =
      image.hasAlphaChannel() ? QImage::Format_ARGB32_Premultiplied : QImage::Format_RGB32;
  image.convertTo(format);
  if (!image.isNull()) picture.data = std::make_shared<Picture::Data>(std::move(image));
  return picture;
}

QImage ImageOfPicture(const Picture& picture) {
  return picture.data ? picture.data->image : QImage();
}

}  // namespace vantorel
