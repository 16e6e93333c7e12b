// For measures that need the program's windows, in folders of their own.
#include <benchmark/benchmark.h>
#include <stdlib.h>

#include "platform/application.h"
#include "platform/system.h"
#include "tests/support/test_folder.h"

int main(int argc, char** argv) {
  setenv("QT_QPA_PLATFORM", "offscreen", 0);
  const vantorel::TestFolder folder;
  vantorel::UseFoldersUnder(folder.path());
  vantorel::Application application(argc, argv);
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
}
