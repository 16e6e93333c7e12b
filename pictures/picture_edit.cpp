#include "pictures/picture_edit.h"

#include <algorithm>

#include "pictures/built_in_pictures.h"
#include "pictures/watermark_settings.h"
#include "platform/disk.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// A smaller picture that can't be decoded is damaged, not too large.
constexpr int64_t kPixelsAlwaysDecoded = 32 << 20;
constexpr int kLongestJpegSide = 65'500;

// A folder's path gives its last name.
Text LastName(TextView middle) {
  const Text name = Remove(Remove(Text(middle) + "|", "\\|"), "|");
  return Contains(name, "\\") ? AfterLast(name, "\\") : name;
}

// Offsets from the left and the top are kept on a scale of 400, the size of the preview.
double Scaled(int offset, int size) { return offset / 400.0 * size; }

// Marks keep their size on small pictures, where a place far from the left or the top would push
// them over the other edge.
double KeptInside(double place, double size, int whole) {
  return size > whole ? place : std::min(place, whole - size);
}

int DetailImageMaxWidth() {
  const int width = TypedNumber(Setting("Vantorel", "nl26"));
  return width < 1 ? 750 : width;
}

}  // namespace

PictureEdit::PictureEdit(TextView path) : path_(path) {}

PictureEdit::PictureEdit(const Bytes& picture) : bytes_(&picture) {}

bool PictureEdit::Decode() {
  if (!decoded_) {
    decoded_ = true;
    const Bytes ofFile = bytes_ ? Bytes() : ReadFile(path_);
    const Bytes& bytes = bytes_ ? *bytes_ : ofFile;
    const Picture picture = Picture::Decode(bytes);
    if (picture.empty()) {
      const PictureSize size = MeasurePicture(bytes);
      refused_ = int64_t{size.width} * size.height > kPixelsAlwaysDecoded ||
                 std::max(size.width, size.height) > kLongestJpegSide;
    } else {
      canvas_.emplace(picture.width(), picture.height());
      canvas_->Draw(picture, {0, 0, picture.width(), picture.height()});
    }
  }
  return canvas_.has_value();
}

bool PictureEdit::BeginMark() {
  const int quality = WatermarkNumber("图片品质");
  if (quality < 1 || quality > 100 || !Decode()) return false;
  if (WatermarkSetting("启动水印图过滤") == "是" &&
      (canvas_->width() < WatermarkNumber("过滤水印宽") ||
       canvas_->height() < WatermarkNumber("过滤水印高"))) {
    return false;
  }
  quality_ = quality;
  return true;
}

void PictureEdit::AddText(TextView middle) {
  if (!BeginMark()) return;
  const Text kind = WatermarkSetting("文字水印内容中");
  const Text text = WatermarkSetting("文字水印内容左") +
                    (kind.empty() || kind == "c" ? Text() : LastName(middle)) +
                    WatermarkSetting("文字水印内容右");
  int size = WatermarkNumber("字号");
  if (size < 1) size = 36;
  const int left = WatermarkNumber("文字左边"), top = WatermarkNumber("文字顶边");
  const double width = text.size() * size / 1.5, height = size * 1.3;
  const double x = WatermarkSetting("文字左右", "左边") == "左边"
                       ? KeptInside(Scaled(left, canvas_->width()), width, canvas_->width())
                       : canvas_->width() - (left + width);
  const double y = WatermarkSetting("文字上下", "顶边") == "顶边"
                       ? KeptInside(Scaled(top, canvas_->height()), height, canvas_->height())
                       : canvas_->height() - (height + top);
  canvas_->Write(text, static_cast<int>(x), static_cast<int>(y), {WatermarkSetting("字体"), size},
                 WatermarkColor());
}

void PictureEdit::AddMark(MarkWidth placedBy) {
  if (!BeginMark()) return;
  const Text file = WatermarkSetting("水印文件");
  const Picture mark = FileExists(file) ? Picture::Read(file) : BuiltInMark();
  const int width = WatermarkNumber("水印宽度"), height = WatermarkNumber("水印高度");
  const int placedWidth = placedBy == MarkWidth::kOfItsFile ? mark.width() : width;
  const int left = WatermarkNumber("左边"), top = WatermarkNumber("顶边");
  const double x =
      WatermarkSetting("图片左右", "左边") == "左边"
          ? KeptInside(Scaled(left, canvas_->width() + placedWidth), width, canvas_->width())
          : canvas_->width() - (left + placedWidth);
  const double y = WatermarkSetting("图片上下", "顶边") == "顶边"
                       ? KeptInside(Scaled(top, canvas_->height()), height, canvas_->height())
                       : canvas_->height() - (height + top);
  const Text mode = WatermarkSetting("水印模式");
  canvas_->Draw(mark, {static_cast<int>(x), static_cast<int>(y), width, height},
                mode == "a"   ? Mix::kOpaque
                : mode == "b" ? Mix::kAnd
                              : Mix::kWhiteIsTransparent);
}

void PictureEdit::ShrinkTo(int width) {
  if (!Decode()) return;
  if (width < 1) width = DetailImageMaxWidth();
  if (width >= canvas_->width()) return;
  const Picture picture = canvas_->picture();
  // In whole numbers: a fraction that is lost on the way would make squares a pixel too low.
  const int64_t height = int64_t{width} * picture.height() / picture.width();
  canvas_.emplace(width, std::max<int>(1, height));
  canvas_->Draw(picture, {0, 0, canvas_->width(), canvas_->height()});
  quality_ = 100;
}

bool PictureEdit::tooLarge() const {
  return refused_ ||
         (quality_ != 0 && std::max(canvas_->width(), canvas_->height()) > kLongestJpegSide);
}

Bytes PictureEdit::Result() const {
  return quality_ == 0 ? Bytes() : EncodeJpeg(canvas_->picture(), {.quality = quality_});
}

bool PictureEdit::Store() {
  if (quality_ == 0) return true;
  const Bytes jpeg = Result();
  return !jpeg.empty() && WriteFile(path_, jpeg);
}

}  // namespace vantorel
