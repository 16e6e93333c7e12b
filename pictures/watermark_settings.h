// The watermark settings as the watermarks read them. Any thread.
#pragma once

#include "pictures/typed_number.h"
#include "platform/picture.h"
#include "platform/settings.h"

namespace vantorel {

inline constexpr TextView kWatermarkSection = "下图水印";

inline Text WatermarkSetting(TextView key, TextView missing = {}) {
  return Setting(kWatermarkSection, key, missing);
}
inline int WatermarkNumber(TextView key) { return TypedNumber(WatermarkSetting(key)); }
inline Color WatermarkColor() { return static_cast<Color>(IntegerOf(WatermarkSetting("颜色"))); }

}  // namespace vantorel
