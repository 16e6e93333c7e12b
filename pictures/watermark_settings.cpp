/*
 * Turns raw setting texts into values that the watermarks can use, with a usual value where a
 * number is below 1. All texts come through values_, so the same rules hold for stored settings
 * and for those a window shows.
 */
#include "pictures/watermark_settings.h"

#include "pictures/built_in_pictures.h"
#include "platform/disk.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr int kUsualQuality = 75, kUsualFontSize = 36;
constexpr PictureSize kBuiltInSize{100, 50};

// A folder's path gives its last name.
Text LastName(TextView middle) {
  // The added "|" marks the end, so that only a closing backslash goes with it: "D:\a\b\" gives
  // "b". Any other "|" is dropped too.
  const Text name = Remove(Remove(Text(middle) + "|", "\\|"), "|");
  return Contains(name, "\\") ? AfterLast(name, "\\") : name;
}

int OneOf(int typed, int usual) { return typed < 1 ? usual : typed; }

}  // namespace

Picture ReadMark(TextView file) { return FileExists(file) ? Picture::Read(file) : BuiltInMark(); }

Text WatermarkSettings::words(TextView middle) const {
  const Text kind = text("文字水印内容中");
  return text("文字水印内容左") + (kind.empty() || kind == "c" ? Text() : LastName(middle)) +
         text("文字水印内容右");
}

int WatermarkSettings::quality() const {
  return std::min(OneOf(number("图片品质"), kUsualQuality), 100);
}

int WatermarkSettings::fontSize() const { return OneOf(number("字号"), kUsualFontSize); }

Picture WatermarkSettings::mark() const { return mark_ ? *mark_ : ReadMark(text("水印文件")); }

PictureSize WatermarkSettings::sizeOf(const Picture& mark) const {
  const bool isOwn = !mark.empty() && mark.data != BuiltInMark().data;
  const PictureSize usual = isOwn ? PictureSize{mark.width(), mark.height()} : kBuiltInSize;
  // Each side gives way alone: 0 by 80 for an own mark of 200 by 100 gives 200 by 80.
  return {OneOf(number("水印宽度"), usual.width), OneOf(number("水印高度"), usual.height)};
}

}  // namespace vantorel
