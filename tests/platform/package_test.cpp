/*
 * Checks the two steps a package goes through: its signature is compared with a public key, and
 * its zip is unpacked into a folder. The tests write small archives with Pack into a folder of
 * their own and then look at what UnpackZip left on the disk. An archive is refused as a whole, so
 * a bad entry must leave no trace of the good ones either.
 */
#include "platform/package.h"

#include <gtest/gtest.h>

#include "platform/disk.h"
#include "tests/support/test_folder.h"
#include "tests/support/test_package.h"

namespace vantorel {
namespace {

TEST(Package, OnlyTheOwnerOfTheKeyCanSign) {
  const Signer maker, stranger;
  const Bytes package(std::string("package"));
  const Text key = maker.PublicKey();
  EXPECT_TRUE(SignatureFits(package, maker.Sign(package), key));
  // A single letter in another case is enough to make the signature unfit.
  EXPECT_FALSE(SignatureFits(Bytes(std::string("Package")), maker.Sign(package), key));
  EXPECT_FALSE(SignatureFits(package, stranger.Sign(package), key));
  EXPECT_FALSE(SignatureFits(package, Bytes(), key));
  EXPECT_FALSE(SignatureFits(package, maker.Sign(package), ""));
}

TEST(Package, UnpacksFoldersChineseNamesAndPrograms) {
  const TestFolder folder;
  const Text zip = folder.path("a.zip"), target = folder.path("程序");
  // An older file of the same name is there already and has to be replaced.
  WriteFile(target + "\\说明.txt", "旧");
  Pack(zip, {{"说明.txt", "新"}, {"工具/", ""}, {"工具/新版.exe", "run", true}});
  ASSERT_TRUE(UnpackZip(zip, target));
  EXPECT_EQ(TextOfBytes(ReadFile(target + "\\说明.txt")), "新");
  const auto program = NativePath(target + "\\工具\\新版.exe");
  EXPECT_NE(std::filesystem::status(program).permissions() & std::filesystem::perms::owner_exec,
            std::filesystem::perms::none);
}

TEST(Package, AnEntryThatWouldLeaveTheFolderHasNothingUnpacked) {
  const TestFolder folder;
  const Text zip = folder.path("a.zip"), target = folder.path("in");
  // The names climb out by .. with either slash, also from within a subfolder, or start at a root
  // or a drive.
  for (const char* name : {"../out.txt", "sub/../../out.txt", "..\\out.txt", "/tmp/out.txt",
                           "C:\\out.txt", "c:out.txt"}) {
    // The harmless entry comes first, so unpacking that checked names only as it went along would
    // already have written first.txt.
    Pack(zip, {{"first.txt", "1"}, {name, "2"}});
    EXPECT_FALSE(UnpackZip(zip, target)) << name;
  }
  EXPECT_FALSE(FileExists(target));
  EXPECT_EQ(ListFiles(folder.path()), std::vector<Text>{"a.zip"});
}

TEST(Package, ADamagedFileIsNoPackage) {
  const TestFolder folder;
  const Text zip = folder.path("a.zip");
  Pack(zip, {{"a.txt", "content that is stored as it is"}});
  const Bytes whole = ReadFile(zip);
  // A zip keeps its directory at the end, so the first half has lost it.
  WriteFile(zip, Bytes(whole.data(), whole.size() / 2));
  EXPECT_FALSE(UnpackZip(zip, folder.path("in")));
}

}  // namespace
}  // namespace vantorel
