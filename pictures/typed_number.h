// Sizes and places as users type them. Any thread.
#pragma once

#include <algorithm>

#include "toolkit/text.h"

namespace vantorel {

// Without its fraction, and small enough to reckon with.
inline int TypedNumber(TextView text) {
  return static_cast<int>(std::clamp<int64_t>(IntegerOf(text), -1'000'000, 1'000'000));
}

}  // namespace vantorel
