#include "toolkit/gzip.h"

#include <gtest/gtest.h>
#include <zlib.h>

namespace vantorel {
namespace {

Bytes Deflated(const Bytes& bytes, bool header) {
  std::string packed(compressBound(bytes.size()), 0);
  uLongf size = packed.size();
  compress(reinterpret_cast<Bytef*>(packed.data()), &size,
           reinterpret_cast<const Bytef*>(bytes.data()), bytes.size());
  packed.resize(size);
  return Bytes(header ? packed : packed.substr(2, size - 6));
}

TEST(Gzip, UnpacksWhatServersSend) {
  std::string page;
  while (page.size() < 200'000) page += "<li>" + std::to_string(page.size() * 7919) + "</li>";
  const Bytes bytes(page);
  EXPECT_TRUE(GzipCodec::Decompress(GzipCodec::Compress(bytes)) == bytes);
  EXPECT_TRUE(GzipCodec::Decompress(Deflated(bytes, true)) == bytes);
  EXPECT_TRUE(GzipCodec::Decompress(Deflated(bytes, false)) == bytes);
}

TEST(Gzip, DamagedBytesGiveWhatCameBefore) {
  const std::string page(100'000, 'x');
  std::string packed(GzipCodec::Compress(Bytes(page)).raw());
  const Bytes cut = GzipCodec::Decompress(Bytes(packed.substr(0, packed.size() - 20)));
  EXPECT_GT(cut.size(), 0u);
  EXPECT_TRUE(page.starts_with(cut.raw()));
}

TEST(Gzip, WhatIsNotPackedGivesNothing) {
  for (const char* plain : {"", "{\"code\":0,\"data\":[1,2,3]}", "<html><body></body></html>",
                            "GIF89a\x01\x02", "\xFF\xD8\xFF\xE0", "\x89PNG\r\n\x1A\n"}) {
    EXPECT_TRUE(GzipCodec::Decompress(BytesOfText(plain)).empty()) << plain;
  }
}

}  // namespace
}  // namespace vantorel
