// For tests that open windows: the test runs on the window thread.
#include <gtest/gtest.h>
#include <stdlib.h>

#include "platform/application.h"
#include "tests/printer.h"

int main(int argc, char** argv) {
  setenv("QT_QPA_PLATFORM", "offscreen", 0);
  testing::InitGoogleTest(&argc, argv);
  vantorel::PrintGbkReadable();
  vantorel::Application application(argc, argv);
  return RUN_ALL_TESTS();
}
