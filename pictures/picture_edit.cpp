#include "pictures/picture_edit.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "platform/disk.h"
#include "platform/picture_facts.h"

namespace vantorel {
namespace {

// A smaller picture that can't be decoded is damaged, not too large.
constexpr int64_t kPixelsAlwaysDecoded = 32 << 20;
constexpr int kLongestJpegSide = 65'500;

constexpr TextView kRight = "右边", kBottom = "底边";  // else from the left and the top

// Offsets from the left and the top are kept on a scale of 400, whatever the picture's size.
constexpr double kScale = 400;

// Moves what reaches from `begin` to `end` beside its place. What is larger stays where it is.
double KeptInside(double place, int begin, int end, int whole) {
  return end - begin > whole ? place : std::clamp<double>(place, -begin, whole - end);
}

// Marks keep their size on small pictures, where a place far from one edge would push them over
// the other. With an offset below zero the user pushes them over the near one.
double PlaceOf(int offset, bool isFromEnd, int size, int whole, int scaledBy) {
  const double place = isFromEnd ? whole - (offset + size) : offset / kScale * scaledBy;
  return offset < 0 ? place : KeptInside(place, 0, size, whole);
}

// A text that is longer than the picture is written smaller, with some air at its ends.
Font FittingFont(TextView text, Font font, int whole) {
  int width = MeasureText(text, font).width;
  if (width <= whole) return font;
  const int most = whole - whole / 20;
  for (; width > most && font.size > 1; width = MeasureText(text, font).width) {
    font.size = std::clamp<int64_t>(int64_t{font.size} * most / width, 1, font.size - 1);
  }
  return font;
}

int DetailImageMaxWidth() {
  const int width = TypedNumber(Setting("Vantorel", "nl26"));
  return width < 1 ? 750 : width;
}

}  // namespace

PictureEdit::PictureEdit(TextView path) : path_(path) {}

PictureEdit::PictureEdit(const Bytes& picture, const WatermarkSettings& settings)
    : bytes_(&picture), settings_(settings) {}

void PictureEdit::Decode() {
  if (std::exchange(decoded_, true)) return;
  const Bytes ofFile = bytes_ ? Bytes() : ReadFile(path_);
  const Bytes& bytes = bytes_ ? *bytes_ : ofFile;
  size_ = MeasurePicture(bytes);
  if (IsMoving(bytes)) {
    cause_ = LeftAlone::kMoving;
  } else if (const Picture picture = Picture::Decode(bytes); !picture.empty()) {
    canvas_.emplace(picture.width(), picture.height());
    canvas_->Draw(picture, {0, 0, picture.width(), picture.height()});
  } else {
    const bool isHuge = int64_t{size_.width} * size_.height > kPixelsAlwaysDecoded ||
                        std::max(size_.width, size_.height) > kLongestJpegSide;
    cause_ = isHuge ? LeftAlone::kTooLarge : LeftAlone::kUnreadable;
  }
}

bool PictureEdit::BeginMark() {
  Decode();
  if (settings_.on("启动水印图过滤") && (size_.width < settings_.number("过滤水印宽") ||
                                         size_.height < settings_.number("过滤水印高"))) {
    return false;
  }
  if (canvas_) {
    quality_ = settings_.quality();
  } else {
    leftAlone_ = cause_;
  }
  return canvas_.has_value();
}

Place PictureEdit::AddText(TextView middle) {
  const Text text = settings_.words(middle);
  if (text.empty() || !BeginMark()) return {};
  const Font font = FittingFont(text, {settings_.text("字体"), settings_.fontSize()}, size_.width);
  const int left = settings_.number("文字左边"), top = settings_.number("文字顶边");
  const auto [width, height] = MeasureText(text, font);
  double x = PlaceOf(left, settings_.text("文字左右") == kRight, width, size_.width, size_.width);
  double y =
      PlaceOf(top, settings_.text("文字上下") == kBottom, height, size_.height, size_.height);
  const Place ink = InkOfText(text, font);
  if (left >= 0) x = KeptInside(x, ink.left, ink.left + ink.width, size_.width);
  if (top >= 0) y = KeptInside(y, ink.top, ink.top + ink.height, size_.height);
  const Place place{static_cast<int>(x), static_cast<int>(y), width, height};
  canvas_->Write(text, place.left, place.top, font, settings_.color());
  return place;
}

Place PictureEdit::AddMark() {
  if (!BeginMark()) return {};
  const Picture mark = settings_.mark();
  const auto [width, height] = settings_.sizeOf(mark);
  const int left = settings_.number("左边"), top = settings_.number("顶边");
  const double x =
      PlaceOf(left, settings_.text("图片左右") == kRight, width, size_.width, size_.width + width);
  const double y =
      PlaceOf(top, settings_.text("图片上下") == kBottom, height, size_.height, size_.height);
  const Place place{static_cast<int>(x), static_cast<int>(y), width, height};
  const Text mode = settings_.text("水印模式");
  canvas_->Draw(mark, place,
                mode == "a"   ? Mix::kOpaque
                : mode == "b" ? Mix::kAnd
                              : Mix::kWhiteIsTransparent);
  return place;
}

void PictureEdit::ShrinkTo(int width) {
  Decode();
  if (width < 1) width = DetailImageMaxWidth();
  if (width >= size_.width) return;
  if (!canvas_) {
    leftAlone_ = cause_;
    return;
  }
  const Picture picture = canvas_->picture();
  // In whole numbers: a fraction that is lost on the way would make squares a pixel too low.
  const int64_t height = int64_t{width} * size_.height / size_.width;
  size_ = {width, std::max<int>(1, height)};
  canvas_.emplace(size_.width, size_.height);
  canvas_->Draw(picture, {0, 0, size_.width, size_.height});
  quality_ = 100;
}

LeftAlone PictureEdit::leftAlone() const {
  const bool canBeStored = std::max(size_.width, size_.height) <= kLongestJpegSide;
  return quality_ == 0 || canBeStored ? leftAlone_ : LeftAlone::kTooLarge;
}

Bytes PictureEdit::Result() const {
  return quality_ == 0 ? Bytes() : EncodeJpeg(canvas_->picture(), {.quality = quality_});
}

bool PictureEdit::Store() {
  if (quality_ == 0) return true;
  const Bytes jpeg = Result();
  return !jpeg.empty() && WriteFile(path_, jpeg);
}

int MarkDistance(int place, int size) {
  return static_cast<int>(std::lround(place * kScale / size));
}

}  // namespace vantorel
