// The smallest files of their formats, for the tests of this folder.
#pragma once

#include <string>

#include "platform/picture.h"

namespace vantorel::samples {

inline std::string Jpeg(int width = 20, int height = 20) {
  return std::string(EncodeJpeg(Canvas(width, height).picture(), {}).raw());
}

inline std::string Box(const std::string& type, const std::string& content) {
  const size_t size = content.size() + 8;
  return std::string{char(size >> 24), char(size >> 16), char(size >> 8), char(size)} + type +
         content;
}

inline std::string Mp4(char filling = 'v', size_t size = 3000) {
  return Box("ftyp", "isom0000") + Box("moov", "index") + Box("mdat", std::string(size, filling));
}

inline std::string Flv() {
  using namespace std::string_literals;
  return "FLV\x01\x01\0\0\0\x09\0\0\0\0"s + "\x09\0\0\x05\0\0\0\0\0\0\0frame\0\0\0\x10"s;
}

}  // namespace vantorel::samples
