// For tests that open windows: the test runs on the window thread, with folders of its own under
// everything that the program keeps, and nothing that it does switches the machine off.
#include <gtest/gtest.h>
#include <stdlib.h>

#include "platform/application.h"
#include "platform/system.h"
#include "tests/printer.h"
#include "tests/support/test_folder.h"

int main(int argc, char** argv) {
  setenv("QT_QPA_PLATFORM", "offscreen", 0);
  testing::InitGoogleTest(&argc, argv);
  vantorel::PrintGbkReadable();
  const vantorel::TestFolder folder;
  vantorel::UseFoldersUnder(folder.path());
  vantorel::PowerOffWith([] {});
  vantorel::Application application(argc, argv);
  return RUN_ALL_TESTS();
}
