#include "toolkit/gzip.h"

#include <zlib.h>

namespace vantorel {
namespace {

constexpr int kGzip = 15 + 16;  // the largest window, in a gzip stream
constexpr std::string_view kGzipMark = "\x1F\x8B";

// Calls `step` (inflate or deflate) until nothing more comes. Nothing when it is more than `most`.
template <typename Step>
Bytes Run(z_stream& stream, const Bytes& bytes, size_t most, Step step) {
  Bytes result;
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
  stream.avail_in = static_cast<uInt>(bytes.size());
  int state = Z_OK;
  for (Bytef room[1 << 16]; state == Z_OK;) {
    stream.next_out = room;
    stream.avail_out = sizeof room;
    state = step(&stream);
    const size_t made = sizeof room - stream.avail_out;
    if (made > most - result.size()) return {};
    result.Append(room, made);
  }
  return result;
}

}  // namespace

Bytes GzipCodec::Decompress(const Bytes& body) {
  if (!body.raw().starts_with(kGzipMark)) return body;
  z_stream stream{};
  if (inflateInit2(&stream, kGzip) != Z_OK) return {};
  Bytes result =
      Run(stream, body, kLargestBody, [](z_stream* s) { return inflate(s, Z_NO_FLUSH); });
  inflateEnd(&stream);
  return result;
}

Bytes GzipCodec::Compress(const Bytes& bytes) {
  z_stream stream{};
  constexpr int kLevel = 3, kMemory = 8;
  if (deflateInit2(&stream, kLevel, Z_DEFLATED, kGzip, kMemory, Z_DEFAULT_STRATEGY) != Z_OK) {
    return {};
  }
  Bytes result = Run(stream, bytes, SIZE_MAX, [](z_stream* s) { return deflate(s, Z_FINISH); });
  deflateEnd(&stream);
  return result;
}

}  // namespace vantorel
