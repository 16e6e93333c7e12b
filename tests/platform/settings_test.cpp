#include "platform/settings.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>
#include <thread>

#include "platform/disk.h"
#include "tests/support/test_folder.h"

namespace vantorel {
namespace {

struct Settings : testing::Test {
  TestFolder folder;
  const Text file = folder.path("dorv_set.ini");
  Text content() const { return TextOfBytes(ReadFile(file)); }
};

TEST_F(Settings, ReadsAFileThatWasWrittenByHand) {
  WriteFile(file,
            "; 说明=1\r\n"
            "  [ 下图水印 ]  \r\n"
            "文字=  左 = 右\t\r\n"
            "引号=\" 空 \"\r\n"
            "单='它'\n"
            "文字=第二\r\n"
            "xx8=是\r\n"
            "[乗]\r\n"
            "a=1");
  EXPECT_EQ(ReadSetting(file, "下图水印", "文字"), "左 = 右");
  EXPECT_EQ(ReadSetting(file, "下图水印", "引号"), " 空 ");
  EXPECT_EQ(ReadSetting(file, "下图水印", "单"), "它");
  EXPECT_EQ(ReadSetting(file, "下图水印", "XX8", "否"), "是");
  EXPECT_EQ(ReadSetting(file, "乗", "A"), "1");
  EXPECT_EQ(ReadSetting(file, "乗", "xx8", "否"), "否");
  EXPECT_EQ(ReadSetting(file, "", "; 说明", "无"), "无");
  EXPECT_EQ(ReadSetting(folder.path("没有"), "a", "b", "c"), "c");
}

TEST_F(Settings, WritesOneKeyAndLeavesEverythingElse) {
  WriteFile(file, "; 我的\r\n[A]\r\n没有等号\r\nx = 1\r\n\r\n[B]\r\nx=2");
  EXPECT_TRUE(WriteSetting(file, "a", "X", "3"));
  EXPECT_TRUE(WriteSetting(file, "a", "新", "4"));
  EXPECT_TRUE(WriteSetting(file, "b", "新", ""));
  EXPECT_TRUE(WriteSetting(file, "C", "新", "5"));
  EXPECT_EQ(content(),
            "; 我的\r\n[A]\r\n没有等号\r\nX=3\r\n新=4\r\n\r\n[B]\r\nx=2\r\n新=\r\n[C]\r\n新=5\r\n");
}

TEST_F(Settings, EveryValueComesBackAsItWasAndStaysOneLine) {
  for (const Text value : {"\"正品\"", "'", " 两边 ", "\"", "C:\\图片\\", "a;b=[c]", ""}) {
    EXPECT_TRUE(WriteSetting(file, "s", "k", value));
    EXPECT_EQ(ReadSetting(file, "s", "k", "默认"), value);
  }
  EXPECT_TRUE(WriteSetting(file, "s", "k", "一\r\n[s]\r\nother=1"));
  EXPECT_EQ(ReadSetting(file, "s", "k"), "一 [s] other=1");
  EXPECT_EQ(ReadSetting(file, "s", "other"), "");
}

TEST_F(Settings, NeverServesAStaleValue) {
  for (int i = 100; i < 400; ++i) {
    const Text number = NumberText(i);
    if (i % 10 == 0) {
      WriteSetting(file, "s", "k", number);
    } else {  // another program, in place
      std::ofstream(NativePath(file)) << "[s]\r\nk=" << number << "\r\n";
    }
    ASSERT_EQ(ReadSetting(file, "s", "k"), number);
  }
}

TEST_F(Settings, ThreadsLoseNoWriteOfEachOther) {
  std::vector<std::thread> threads;
  for (int t = 0; t < 8; ++t) {
    threads.emplace_back([&, t] {
      for (int i = 0; i < 20; ++i) {
        const Text key = NumberText(t * 100 + i);
        EXPECT_TRUE(WriteSetting(file, "s", key, key));
        EXPECT_EQ(ReadSetting(file, "s", key), key);
      }
    });
  }
  for (std::thread& thread : threads) thread.join();
  for (int key = 0; key < 800; key += 100) {
    EXPECT_EQ(ReadSetting(file, "s", NumberText(key)), NumberText(key));
  }
}

TEST_F(Settings, ProgramsLoseNoWriteOfEachOther) {
  std::vector<pid_t> programs;
  for (int program = 0; program < 4; ++program) {
    programs.push_back(fork());
    if (programs.back() != 0) continue;
    for (int i = 0; i < 25; ++i) WriteSetting(file, "s", NumberText(program * 100 + i), "是");
    _exit(0);
  }
  for (const pid_t program : programs) waitpid(program, nullptr, 0);
  for (int key = 0; key < 400; key += key % 100 == 24 ? 76 : 1) {
    EXPECT_EQ(ReadSetting(file, "s", NumberText(key)), "是") << key;
  }
}

}  // namespace
}  // namespace vantorel
