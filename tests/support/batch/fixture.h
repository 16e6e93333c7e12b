// A batch told by data: a file in UTF-8 with the links, the pages that they lead to, and the
// files that must stand on disk afterwards. Lines in front of the first section are remarks.
//
//   === links
//   http://www.shop.com/item/7
//   === settings                          as in the settings file; may be left out
//   xx23=是
//   === http://www.shop.com/item/7
//   <title>红裙</title><img src="//a.com/1.jpg">
//   === saved                             as StartedBatch::Saved() tells it
//   红裙\主图\1.jpg = http://a.com/1.jpg
//
// Pictures and videos need no section. Words behind an address, as many as are needed:
//   gbk         the page is in GBK, not UTF-8
//   404         its status
//   cut         it breaks off
//   300x20      a picture of that size, whatever the address looks like
//   =ADDRESS    the picture of another address
// An address with several sections is answered with one after another. "=== pages of daling" takes
// over those of another fixture.
#pragma once

#include "tests/support/batch/started_batch.h"

namespace vantorel {

// "daling", "taobao_videos": the files below the folder, without ".txt", "/" as "_".
std::vector<std::string> FixturesIn(const std::filesystem::path& folder);

class FixtureTest : public StartedBatch, public testing::WithParamInterface<std::string> {
 protected:
  void Run(const std::filesystem::path& folder);

 private:
  // Puts its pages into the web; the other sections come back by name.
  std::map<Text, Text> Read(const std::filesystem::path& folder, const std::string& fixture);
};

}  // namespace vantorel
