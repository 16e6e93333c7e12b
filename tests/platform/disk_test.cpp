#include "platform/disk.h"

#include <gmock/gmock.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>

#include <csignal>
#include <fstream>

#include "tests/support/test_folder.h"

namespace vantorel {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST(Disk, ABackslashSeparatesOnlyWhereACharacterBegins) {
  TestFolder folder;
  // The second byte of 乗 is a backslash.
  ASSERT_EQ(TextView("乗")[1], '\\');
  EXPECT_TRUE(CreateFolder(folder.path("主图\\乗车/第一")));
  EXPECT_TRUE(WriteFile(folder.path("主图\\\\乗车\\第一\\乗.txt"), "内容"));
  EXPECT_TRUE(std::filesystem::exists(folder.native() / u8"主图/乗车/第一/乗.txt"));
  EXPECT_EQ(TextOfBytes(ReadFile(folder.path("主图/乗车/第一/乗.txt"))), "内容");
  EXPECT_THAT(ListFolders(folder.path("主图")), ElementsAre("乗车"));
}

TEST(Disk, NamesOfEveryLanguageSurvive) {
  TestFolder folder;
  std::ofstream(folder.native() / u8"한국어 😀.txt") << "x";
  const std::vector<Text> names = ListFiles(folder.path());
  ASSERT_EQ(names.size(), 1u);
  EXPECT_EQ(ReadFile(folder.path(names[0])).size(), 1u);

  std::ofstream(folder.native() / "\xB0\xA1.jpg") << "x";  // unpacked from an archive of Windows
  EXPECT_EQ(ListFiles(folder.path()).size(), 2u);
}

TEST(Disk, APathThatThisSystemCantHaveMakesNothingHere) {
  TestFolder folder;
  std::filesystem::current_path(folder.native());
  EXPECT_FALSE(CreateFolder("D:\\图片"));
  EXPECT_FALSE(WriteFile("D:图片.txt", "x"));
  EXPECT_FALSE(CreateFolder("smb://192.168.1.5/图片"));
  EXPECT_FALSE(CreateFolder("图片smb://192.168.1.5/图片"));
  EXPECT_FALSE(WriteFile(folder.path(TextView("a\0b", 3)), "x"));
  EXPECT_TRUE(std::filesystem::is_empty(folder.native()));
}

TEST(Disk, AFailedWriteLeavesTheOldFileAndNothingNew) {
  TestFolder folder;
  const Text old = folder.path("旧.txt");
  ASSERT_TRUE(WriteFile(old, "旧内容"));
  ASSERT_TRUE(CreateFolder(folder.path("占用")));
  EXPECT_FALSE(WriteFile(folder.path("占用"), "x"));
  EXPECT_FALSE(WriteFile(folder.path("没有\\x.txt"), "x"));

  // A disk that takes 1000 bytes more.
  std::signal(SIGXFSZ, SIG_IGN);
  const rlimit full{1000, RLIM_INFINITY};
  ASSERT_EQ(setrlimit(RLIMIT_FSIZE, &full), 0);
  const Bytes large(std::string(5000, 'x'));
  const bool written = WriteFile(old, large), appended = AppendToPrivateFile(old, large.raw());
  const rlimit enough{RLIM_INFINITY, RLIM_INFINITY};
  setrlimit(RLIMIT_FSIZE, &enough);
  EXPECT_FALSE(written);
  EXPECT_FALSE(appended);

  EXPECT_EQ(TextOfBytes(ReadFile(old)), "旧内容");
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.native()), {}), 2);
}

// Many file servers take nothing more from the first handle of a file that is opened once more.
TEST(Disk, AFileIsOpenedOnceWhileItIsWritten) {
  const TestFolder folder;
  UnfinishedFile file(folder.path());
  ASSERT_TRUE(file.Append("video"));
  std::vector<int> handles;
  for (const auto& entry : std::filesystem::directory_iterator("/proc/self/fd")) {
    std::error_code gone;
    if (std::filesystem::read_symlink(entry, gone).parent_path() == folder.native())
      handles.push_back(std::stoi(entry.path().filename()));
  }
  ASSERT_FALSE(handles.empty());
  ASSERT_EQ(lseek(handles.front(), 2, SEEK_SET), 2);
  // Copies of one handle have their position in common.
  for (const int handle : handles) EXPECT_EQ(lseek(handle, 0, SEEK_CUR), 2);
}

TEST(Disk, OnlyTheUserCanReadAPrivateFile) {
  TestFolder folder;
  const Text path = folder.path("a");
  ASSERT_TRUE(WriteFile(path, "x"));
  ASSERT_TRUE(WritePrivateFile(path, BytesOfText("y")));
  ASSERT_TRUE(AppendToPrivateFile(folder.path("b"), "z"));
  for (const char* name : {"a", "b"}) {
    struct stat file;
    ASSERT_EQ(stat((folder.native() / name).c_str(), &file), 0);
    EXPECT_EQ(file.st_mode & 0777, 0600u) << name;
  }
}

TEST(Disk, CopiesAppendsAndRemoves) {
  TestFolder folder;
  const Text a = folder.path("a.txt"), b = folder.path("b.txt");
  EXPECT_TRUE(AppendToPrivateFile(a, "一"));
  EXPECT_TRUE(AppendToPrivateFile(a, "二"));
  EXPECT_TRUE(CopyFileTo(a, b));
  EXPECT_TRUE(WriteFile(a, "三"));
  EXPECT_TRUE(CopyFileTo(b, a));
  EXPECT_TRUE(RemoveFile(b));
  EXPECT_EQ(TextOfBytes(ReadFile(a)), "一二");
  EXPECT_FALSE(CopyFileTo(b, a));
  EXPECT_THAT(ListFiles(folder.path()), ElementsAre("a.txt"));
  EXPECT_FALSE(RemoveFile(folder.path()));
  EXPECT_TRUE(RemoveFile(a));
  EXPECT_THAT(ListFiles(folder.path()), IsEmpty());
  EXPECT_EQ(Md5Hex(BytesOfText("abc")), "900150983cd24fb0d6963f7d28e17f72");
  EXPECT_EQ(FileUrl("/图 片\\a#1&'.jpg"), "file:///%E5%9B%BE%20%E7%89%87/a%231%26%27.jpg");
}

TEST(Disk, ALockIsHeldByOneAtATime) {
  const TestFolder folder;
  const Text path = folder.path("a.lock");
  auto first = std::make_unique<FileLock>(path);
  EXPECT_TRUE(first->held());
  EXPECT_FALSE(FileLock(path, FileLock::kNever).held());
  EXPECT_TRUE(FileLock(folder.path("b.lock"), FileLock::kNever).held());
  first.reset();
  EXPECT_TRUE(FileLock(path, FileLock::kNever).held());
  EXPECT_TRUE(FileLock(folder.path("none\\a.lock")).held());  // nobody can lock there
}

TEST(Disk, OnlyEmptyFoldersGo) {
  TestFolder folder;
  CreateFolder(folder.path("a\\empty\\below"));
  CreateFolder(folder.path("a\\full"));
  WriteFile(folder.path("a\\full\\1.txt"), "一");
  RemoveEmptyFolders(folder.path("a"));
  EXPECT_THAT(ListFolders(folder.path("a")), ElementsAre("full"));
  EXPECT_THAT(ListFiles(folder.path("a\\full")), ElementsAre("1.txt"));
}

TEST(Disk, OutsideTextBecomesOneHarmlessName) {
  const struct {
    Text outside, name;
  } cases[] = {
      {"夏季 连衣裙 3.5折", "夏季 连衣裙 3.5折"},
      {"..\\../etc/乗\\passwd", "etc乗passwd"},
      {"a\r\n\t<b>|\"c\"?:", "abc"},
      {"200*230cm", "200X230cm"},
      {" 。. 名 称 . 　.", "。. 名 称"},
      {"...", ""},
      {"con", ""},
      {"Nul.txt", ""},
      {"com1 .jpg", ""},
      {"COM².jpg", ""},
      {"contact.jpg", "contact.jpg"},
      {Text("a\0b\xFF", 4), "ab"},
  };
  for (const auto& c : cases) EXPECT_EQ(SafeName(c.outside), c.name);

  TestFolder folder;
  Text endless;
  for (int i = 0; i < 100000; ++i) endless += "长";
  const Text name = SafeName(endless + ".jpeg");
  EXPECT_TRUE(WriteFile(folder.path(name), "x"));
  EXPECT_TRUE(name.ends_with("长.jpeg"));
}

}  // namespace
}  // namespace vantorel
