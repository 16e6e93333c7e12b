// What stands on a picture, for tests that look at it.
#pragma once

#include <QBuffer>

#include "platform/picture.h"
#include "platform/picture_data.h"

namespace vantorel {

// A file that keeps every pixel as it is.
inline Bytes EncodeBmp(const Picture& picture) {
  QBuffer buffer;
  ImageOfPicture(picture).save(&buffer, "BMP");
  return Bytes(buffer.data().toStdString());
}

class Pixels {
 public:
  explicit Pixels(const Picture& picture)
      : bmp_(EncodeBmp(picture)), width_(picture.width()), height_(picture.height()) {}

  Color at(int x, int y) const {
    const int size = Number(28, 2) / 8, stride = (width_ * size + 3) / 4 * 4;
    const int blue = Number(10, 4) + (height_ - 1 - y) * stride + x * size;
    return Number(blue + 2, 1) | Number(blue + 1, 1) << 8 | Number(blue, 1) << 16;
  }

  // The smallest place that holds every pixel that is far darker than white.
  Place Dark() const {
    int left = width_, top = height_, right = 0, bottom = 0;
    for (int y = 0; y < height_; ++y) {
      for (int x = 0; x < width_; ++x) {
        if ((at(x, y) >> 8 & 0xFF) > 100) continue;
        left = std::min(left, x), right = std::max(right, x + 1);
        top = std::min(top, y), bottom = std::max(bottom, y + 1);
      }
    }
    return right ? Place{left, top, right - left, bottom - top} : Place{};
  }

 private:
  int Number(size_t at, int bytes) const {
    int number = 0;
    for (int i = bytes; i-- > 0;) {
      number = number << 8 | static_cast<unsigned char>(bmp_.data()[at + i]);
    }
    return number;
  }

  const Bytes bmp_;
  const int width_, height_;
};

}  // namespace vantorel
