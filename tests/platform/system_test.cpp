#include "platform/system.h"

#include <gmock/gmock.h>

#include "platform/application.h"
#include "platform/disk.h"
#include "platform/picture.h"
#include "tests/support/opened_things.h"
#include "tests/support/test_folder.h"
#include "toolkit/encoding.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using testing::ElementsAre;

// As a worker would, while the window thread goes on.
template <class F>
auto OnAWorker(F ask) {
  Answer<decltype(ask())> answer;
  Worker::Start([=]() mutable { answer.Give(ask()); });
  for (;;) {
    PauseHandlingEvents(std::chrono::milliseconds(5));
    if (const auto result = answer.Wait(std::chrono::milliseconds(0))) return *result;
  }
}

TEST(System, OpensOnlyWebAddressesFilesAndFolders) {
  OpenedThings opened;
  EXPECT_TRUE(OpenAddress("https://example.com/商品?a=\"1\" `b`"));
  for (const Text refused :
       {"file:///etc/passwd", "javascript:alert(1)", "/bin/sh", "https:", ""}) {
    EXPECT_FALSE(OpenAddress(refused)) << refused;
  }
  TestFolder folder;
  const Text file = folder.path("说 明.txt");
  ASSERT_TRUE(WriteFile(file, "x"));
  EXPECT_TRUE(OnAWorker([=] { return OpenFile(file); }));
  EXPECT_TRUE(OpenFolder(folder.path()));
  EXPECT_FALSE(OpenFile(folder.path()));
  EXPECT_FALSE(OpenFolder(file));
  EXPECT_FALSE(OpenFolder(""));
  EXPECT_THAT(opened.addresses,
              ElementsAre("https://example.com/%E5%95%86%E5%93%81?a=%221%22%20%60b%60",
                          FileUrl(file), FileUrl(folder.path())));
}

TEST(System, AShortcutStartsThisProgram) {
  ASSERT_TRUE(CreateDesktopShortcut("Vantorel", "说明\n第二行"));
  const Text path = DesktopFolder() + "\\Vantorel.desktop";
  const Text entry = TextOfUserFile(ReadFile(path));
  EXPECT_TRUE(Contains(entry, "\r\nComment=说明 第二行\r\n")) << entry;
  EXPECT_TRUE(Contains(entry, "\r\nExec=\"" + ProgramFile() + "\"\r\n")) << entry;
  EXPECT_EQ(Picture::Read(GetTextBetween(entry, "Icon=", "\r\n")).width(), 256) << entry;
  EXPECT_EQ(
      std::filesystem::status(NativePath(path)).permissions() & std::filesystem::perms::owner_exec,
      std::filesystem::perms::owner_exec);
  const Text inMenu = DesktopFolder() + "\\..\\applications\\Vantorel.desktop";
  EXPECT_EQ(TextOfUserFile(ReadFile(inMenu)), entry);
}

TEST(System, TheClipboardHoldsLinesAsTextsDo) {
  SetClipboardText("一\r\n二");
  EXPECT_EQ(OnAWorker([] { return ClipboardText(); }), "一\r\n二");
}

}  // namespace
}  // namespace vantorel
