// The watermark settings as the watermarks read them. Any thread.
#pragma once

#include <functional>
#include <optional>

#include "pictures/typed_number.h"
#include "platform/picture.h"
#include "platform/settings.h"

namespace vantorel {

inline constexpr TextView kWatermarkSection = "下图水印";

inline Text WatermarkSetting(TextView key, TextView missing = {}) {
  return Setting(kWatermarkSection, key, missing);
}

// The user's own mark, or the built-in one where there is no such file.
Picture ReadMark(TextView file);

class WatermarkSettings {
 public:
  using Values = std::function<Text(TextView key)>;
  // Those of the settings file.
  WatermarkSettings() : values_([](TextView key) { return WatermarkSetting(key); }) {}
  // Those that a window shows and has not stored, with the mark that it has read already.
  WatermarkSettings(Values values, Picture mark)
      : values_(std::move(values)), mark_(std::move(mark)) {}

  Text text(TextView key) const { return values_(key); }
  int number(TextView key) const { return TypedNumber(text(key)); }
  bool on(TextView key) const { return text(key) == "是"; }
  Color color() const { return static_cast<Color>(IntegerOf(text("颜色"))); }

  // What the text watermark says. The middle text stands between the two fixed ones, unless the
  // settings leave it out: a title, a number or a folder's path, of which the last name is written.
  Text words(TextView middle) const;

  // What holds in place of a number that is missing or can't be.
  int quality() const;
  int fontSize() const;
  Picture mark() const;
  PictureSize sizeOf(const Picture& mark) const;

 private:
  Values values_;
  std::optional<Picture> mark_;
};

}  // namespace vantorel
