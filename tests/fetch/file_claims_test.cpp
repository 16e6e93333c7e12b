#include "fetch/file_claims.h"

#include <gmock/gmock.h>

#include <fstream>

#include "tests/support/test_folder.h"

namespace vantorel {
namespace {

TEST(FileClaims, EachOwnerHasItsOwnNameAndKeepsIt) {
  const TestFolder folder;
  FileClaims claims;
  const struct {
    Text wanted, owner, given;
  } steps[] = {{"a.jpg", "1", "a.jpg"},     {"A.JPG", "2", "A_2.JPG"}, {"a_3.jpg", "3", "a_3.jpg"},
               {"a.jpg", "4", "a_4.jpg"},   {"a.jpg", "2", "a_2.jpg"}, {"v1.0\\", "1", "v1.0\\"},
               {"v1.0\\", "2", "v1.0_2\\"}, {"乗", "1", "乗"},         {"乗", "2", "乗_2"}};
  for (const auto& [wanted, owner, given] : steps) {
    EXPECT_EQ(claims.Claim(folder.path(wanted), owner), folder.path(given));
  }
  claims.Release(folder.path("a_2.jpg"));
  EXPECT_EQ(claims.Claim(folder.path("a.jpg"), "5"), folder.path("a_2.jpg"));
  EXPECT_EQ(claims.Claim(folder.path("a.jpg"), "2"), folder.path("a_5.jpg"));
}

TEST(FileClaims, LeftoversOfAKilledRunGoButNotWhatIsBeingWritten) {
  const TestFolder folder;
  std::ofstream(folder.native() / ".unfinished-0a1b") << "half";
  UnfinishedFile running(folder.path());
  ASSERT_TRUE(running.Append("video"));
  FileClaims().Claim(folder.path() + "\\1.jpg", "owner");
  EXPECT_FALSE(FileExists(folder.path(".unfinished-0a1b")));
  EXPECT_TRUE(running.Name(folder.path("1.mp4")));
  EXPECT_EQ(ReadFile(folder.path("1.mp4")).raw(), "video");
}

}  // namespace
}  // namespace vantorel
