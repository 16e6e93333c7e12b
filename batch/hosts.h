// The hosts and domains of all sites, in one place.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

inline constexpr TextView kTmallLabel = ".tmall.";
inline constexpr TextView kTmallDetailHost = "detail.tmall.com";
inline constexpr TextView kJdPictureDomain = "360buyimg.com";
inline constexpr TextView kDomain1688 = "1688.com";
inline constexpr TextView kVvicHost = "www.vvic.com";

}  // namespace vantorel
