// Pictures in memory and an off-screen canvas to draw them on. Nothing is shared: many
// threads may process pictures at once, each with its own objects.
#pragma once

#include <memory>

#include "toolkit/text.h"

namespace vantorel {

struct Place {
  int left = 0, top = 0, width = 0, height = 0;
  friend bool operator==(const Place&, const Place&) = default;
};

using Color = uint32_t;  // red in the low byte, then green, then blue, as settings store it
inline constexpr Color kBlack = 0, kWhite = 0xFFFFFF;

struct Font {
  Text name;     // empty: the usual one
  int size = 9;  // points
  bool bold = false;
};

// A decoded picture; copying is cheap. Empty when the data was no picture.
class Picture {
 public:
  Picture();
  ~Picture();
  Picture(const Picture&);
  Picture& operator=(const Picture&);

  // JPEG, PNG, GIF (first frame), BMP, TIFF, WebP. Upright, however the camera was held, and in
  // the colours that its profile means.
  static Picture Decode(const Bytes& data);
  static Picture Read(TextView path);

  bool empty() const;
  int width() const;
  int height() const;

  struct Data;  // platform/ only
  std::shared_ptr<const Data> data;
};

// As Picture has it, from the header only; 0 x 0 when it can't be read.
struct PictureSize {
  int width = 0, height = 0;
};
PictureSize MeasurePicture(const Bytes& data);

struct JpegOptions {
  int quality = 75;  // 1 to 100; anything else stores nothing
  bool grey = false;
  int smoothing = 0;  // 0 to 100
};
// Baseline, optimised Huffman tables. Empty when the picture is empty or can't be stored.
Bytes EncodeJpeg(const Picture& picture, const JpegOptions& options);

enum class Mix { kOpaque, kAnd, kWhiteIsTransparent };

class Canvas {
 public:
  Canvas(int width, int height, Color background = kWhite);
  ~Canvas();
  Canvas(Canvas&&) noexcept;
  Canvas& operator=(Canvas&&) noexcept;

  int width() const;
  int height() const;
  void Clear();
  // Stretched into the place.
  void Draw(const Picture& picture, const Place& place, Mix mix = Mix::kOpaque);
  // The top left corner of the first line; a line break starts the next one below.
  void Write(TextView text, int left, int top, const Font& font, Color color);
  Picture picture() const;  // what stands on the canvas now

 private:
  struct Raster;
  std::unique_ptr<Raster> raster_;
};

}  // namespace vantorel
