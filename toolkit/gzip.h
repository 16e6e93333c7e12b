// Bodies that a server sends packed. Pure functions; any thread.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

struct GzipCodec {
  // Gzip, and the two forms that servers send as "deflate". Damaged or cut-off bytes give what
  // was unpacked until then, bytes that are not packed give nothing.
  static Bytes Decompress(const Bytes& packed);
  static Bytes Compress(const Bytes& bytes);
};

}  // namespace vantorel
