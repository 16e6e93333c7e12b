#include "app/bind.h"
#include "platform/application.h"
#include "platform/cookies.h"
#include "platform/system.h"
#include "shell/main_window.h"

int main(int argc, char** argv) {
  using namespace vantorel;
  Application application(argc, argv);
  KeepCookiesIn(SettingsFolder() + "\\cookies.txt");
  BindBatch();
  BindTools();
  TheWindow<MainWindow>().Open();
  return application.Run();
}
