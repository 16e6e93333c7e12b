#include "toolkit/gzip.h"

#include <gtest/gtest.h>

namespace vantorel {
namespace {

TEST(Gzip, UnpacksWhatIsPackedAndLeavesTheRest) {
  std::string page;
  while (page.size() < 200'000) page += "<li>" + std::to_string(page.size() * 7919) + "</li>";
  const Bytes packed = GzipCodec::Compress(Bytes(page));
  EXPECT_LT(packed.size(), page.size() / 2);
  EXPECT_EQ(GzipCodec::Decompress(packed).raw(), page);
  // Most bodies have been unpacked on their way here.
  for (const std::string& plain : {page, std::string("\xFF\xD8\xFF\xE0"), std::string()}) {
    EXPECT_EQ(GzipCodec::Decompress(Bytes(plain)).raw(), plain);
  }
}

TEST(Gzip, DamagedBytesGiveWhatCameBefore) {
  const std::string page(100'000, 'x');
  std::string packed(GzipCodec::Compress(Bytes(page)).raw());
  const Bytes cut = GzipCodec::Decompress(Bytes(packed.substr(0, packed.size() - 20)));
  EXPECT_GT(cut.size(), 0u);
  EXPECT_TRUE(page.starts_with(cut.raw()));
  EXPECT_TRUE(GzipCodec::Decompress(Bytes(packed.substr(0, 5))).empty());
}

}  // namespace
}  // namespace vantorel
