// The maker's service that knows by which codes Taobao names the properties of items. Data packs
// take no words for them. For workers.
#pragma once

#include <optional>

#include "toolkit/text.h"

namespace vantorel {

// 材质, 棉: "20021:28383", property and value. Empty where nobody can tell, nothing when the
// service didn't answer.
std::optional<Text> PropertyCode(TextView category, TextView name, TextView value);

}  // namespace vantorel
