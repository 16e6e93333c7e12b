#include "platform/shortcut.h"

#include <gtest/gtest.h>

#include "platform/disk.h"
#include "tests/support/test_folder.h"

namespace vantorel {
namespace {

TEST(Shortcut, OpensTheAddress) {
  const TestFolder folder;
  const Text content =
      "[InternetShortcut]\r\nURL=http://a.com/?id=1\r\nIconFile=\r\nIconIndex=0\r\n";
  EXPECT_TRUE(CreateUrlShortcut(folder.path("连衣裙.url"), "http://a.com/?id=1"));
  EXPECT_TRUE(CreateUrlShortcut(folder.path("1.URL"), "http://a.com/?id=1\r\nIconFile=\\\\b\\c"));
  for (const char* name : {"连衣裙.url", "1.URL.url"}) {
    EXPECT_EQ(TextOfBytes(ReadFile(folder.path(name))), content) << name;
  }
  EXPECT_FALSE(CreateUrlShortcut(folder.path("missing\\1"), "http://a.com"));
}

}  // namespace
}  // namespace vantorel
