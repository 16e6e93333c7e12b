#include "toolkit/gzip.h"

#include <zlib.h>

namespace vantorel {
namespace {

constexpr int kWindow = 15;
constexpr int kGzip = kWindow + 16;
constexpr int kGzipOrZlib = kWindow + 32;
constexpr int kNoHeader = -kWindow;

// Calls `step` (inflate or deflate) until nothing more comes. Whether the stream is complete
// and nothing stands behind it.
template <typename Step>
bool Run(z_stream& stream, const Bytes& bytes, Step step, Bytes& result) {
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
  stream.avail_in = static_cast<uInt>(bytes.size());
  int state = Z_OK;
  for (Bytef room[1 << 16]; state == Z_OK;) {
    stream.next_out = room;
    stream.avail_out = sizeof room;
    state = step(&stream);
    result.Append(room, sizeof room - stream.avail_out);
  }
  return state == Z_STREAM_END && stream.avail_in == 0;
}

bool Inflate(const Bytes& packed, int form, Bytes& result) {
  z_stream stream{};
  if (inflateInit2(&stream, form) != Z_OK) return false;
  const bool whole =
      Run(stream, packed, [](z_stream* s) { return inflate(s, Z_NO_FLUSH); }, result);
  inflateEnd(&stream);
  return whole;
}

}  // namespace

Bytes GzipCodec::Decompress(const Bytes& packed) {
  Bytes result;
  Inflate(packed, kGzipOrZlib, result);
  if (!result.empty()) return result;
  // Almost any bytes can begin a stream without a header, so it only counts when it is whole.
  return Inflate(packed, kNoHeader, result) ? result : Bytes();
}

Bytes GzipCodec::Compress(const Bytes& bytes) {
  Bytes result;
  z_stream stream{};
  constexpr int kLevel = 3, kMemory = 8;
  if (deflateInit2(&stream, kLevel, Z_DEFLATED, kGzip, kMemory, Z_DEFAULT_STRATEGY) != Z_OK) {
    return result;
  }
  Run(stream, bytes, [](z_stream* s) { return deflate(s, Z_FINISH); }, result);
  deflateEnd(&stream);
  return result;
}

}  // namespace vantorel
