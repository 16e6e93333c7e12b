#include <gtest/gtest.h>

#include "tests/printer.h"

int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  vantorel::PrintGbkReadable();
  return RUN_ALL_TESTS();
}
