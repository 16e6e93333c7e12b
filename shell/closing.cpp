#include "shell/closing.h"

#include "platform/application.h"
#include "shell/options.h"

namespace vantorel {
namespace {

// The batch ends the program after its last link.
void EndAfterBatch() { TheWindow<MainWindow>().选择框14.SetChecked(true); }

void InitClosePrompt() {
  ClosePromptWindow& prompt = TheWindow<ClosePromptWindow>();
  const Text choice = g_closeChoice;
  const bool stored = choice == "a" || choice == "b";
  const bool wait = stored ? choice == "a" : TheWindow<MainWindow>().按钮2.text() == kBatchRunning;
  prompt.图片框1.SetPicture(ProgramIcon(48));
  prompt.选择框1.SetChecked(stored);
  (wait ? prompt.单选框1 : prompt.单选框2).SetChecked(true);
}

void ConfirmClosePrompt() {
  ClosePromptWindow& prompt = TheWindow<ClosePromptWindow>();
  const bool wait = prompt.单选框1.checked();
  g_closeChoice.Store(!prompt.选择框1.checked() ? "" : wait ? "a" : "b");
  if (!wait) return EndProgram();
  EndAfterBatch();
  prompt.Close();
}

bool MainWindowCanClose() {
  const Text choice = g_closeChoice;
  if (choice == "a") {
    EndAfterBatch();
  } else if (choice == "b") {
    EndProgram();
  } else {
    TheWindow<ClosePromptWindow>().OpenModal(&TheWindow<MainWindow>());
  }
  return false;
}

}  // namespace

ClosePromptWindow::ClosePromptWindow() : Window("关闭提示：", {336, 166}) {
  onCreated = InitClosePrompt;
  按钮1.onClick = ConfirmClosePrompt;
  按钮2.onClick = [this] { Close(); };
}

void BindClosing(MainWindow& window) {
  window.onMayClose = MainWindowCanClose;
  window.onDestroy = [&window] { window.托盘图标.Hide(); };
  window.托盘图标.onPress = [&window](TrayIcon::Press press) {
    if (press == TrayIcon::kRight) window.程序.PopUp();
    // A double click begins with a click, and must not undo what that has done.
    if (press != TrayIcon::kLeft) return;
    const bool seen = window.visible() && window.display() != Window::Display::kMinimised;
    seen ? window.SetVisible(false) : window.Open();
  };
}

}  // namespace vantorel
