// Reads the files that fixture.h describes. A test in C++ can use the pages of one:
//
//   LoadFixture(TEST_DATA, "daling", web);
//   ...
//   EXPECT_EQ(DifferenceOfTrees(Saved(), expected), "");
#pragma once

#include <filesystem>

#include "tests/support/batch/made_up_web.h"
#include "tests/support/likeness.h"

namespace vantorel {

// "daling", "taobao_videos": the files below the folder, without ".txt", "/" as "_".
std::vector<std::string> FixturesIn(const std::filesystem::path& folder);

struct FixtureSection {
  Text head;  // behind "=== "
  Text body;  // without empty lines at its end
};
// Puts its pages into the web; the other sections come back in their order.
std::vector<FixtureSection> LoadFixture(const std::filesystem::path& folder,
                                        const std::string& fixture, MadeUpWeb& web);

}  // namespace vantorel
