// For tests that open windows: the test runs on the window thread, with folders of its own under
// everything that the program keeps, and nothing that it does switches the machine off.
#include <gtest/gtest.h>
#include <stdlib.h>

#include <fstream>

#include "platform/application.h"
#include "platform/system.h"
#include "tests/printer.h"
#include "tests/support/browser_fence.h"
#include "tests/support/test_folder.h"

int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  vantorel::PrintGbkReadable();
  const vantorel::TestFolder folder;
  // Qt's own made-up screen is too small for most windows. Another one stands to its right.
  const std::filesystem::path screens = folder.native() / "screens.json";
  std::ofstream(screens) << R"({"screens": [{"name": "first", "width": 1920, "height": 1200},
      {"name": "second", "x": 1920, "width": 1920, "height": 1200}]})";
  setenv("QT_QPA_PLATFORM", ("offscreen:configfile=" + screens.string()).c_str(), 0);
  setenv("GIO_USE_VFS", "local", 1);  // whatever shares this desktop has opened
  vantorel::UseFoldersUnder(folder.path());
  vantorel::PowerOffWith([] {});
  const vantorel::BrowserFence fence;
  vantorel::Application application(argc, argv);
  return RUN_ALL_TESTS();
}
