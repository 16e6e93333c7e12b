// Bodies that a server sends packed. The request routines unpack those of which it says so; this
// is for the others. Pure functions; any thread.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

// Of a page or picture in memory, after unpacking. No real one comes near it.
inline constexpr size_t kLargestBody = 64 << 20;

struct GzipCodec {
  // Damaged or cut-off bytes give what was unpacked until then. Bytes that are not packed, or no
  // longer, come back as they are. What unpacks to more than kLargestBody gives nothing.
  static Bytes Decompress(const Bytes& body);
  static Bytes Compress(const Bytes& bytes);
};

}  // namespace vantorel
