#include <cstdlib>

#include "app/bind.h"
#include "batch/batch.h"
#include "platform/application.h"
#include "platform/cookies.h"
#include "platform/system.h"
#include "shell/main_window.h"

namespace vantorel {

int RunProgram(int argc, char** argv) {
  Application application(argc, argv);
  application.onSaved = LetFinishedLinksLeave;
  KeepCookiesIn(SettingsFolder() + "\\cookies.txt");
  BindBatch();
  BindTools();
  TheWindow<MainWindow>().Open();
  return application.Run();
}

}  // namespace vantorel

int main(int argc, char** argv) {
  const int result = vantorel::RunProgram(argc, argv);
  // All is saved. The library that runs a desktop's proxy script crashes when it is unloaded.
  std::_Exit(result);
}
