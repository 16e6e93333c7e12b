// What keeps the cost of a page in proportion to its size.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

// How many bytes a routine may read or copy in all, where the parts of a text that it takes can
// overlap. No real page comes near that; one of nothing but "{" would cost the square of its size.
inline size_t MostToReadOf(TextView text) { return 8 * text.size() + 4096; }

}  // namespace vantorel
