#include "shell/menu.h"

#include "platform/dialogs.h"
#include "platform/reach.h"
#include "platform/settings.h"
#include "platform/system.h"
#include "shell/antivirus_window.h"
#include "shell/maker.h"
#include "shell/options.h"
#include "shell/program_state.h"
#include "shell/save_folder.h"
#include "shell/upgrade_window.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

void ApplySkin(MainWindow& window) {
  EditBox& box = window.编辑框77;
  const int64_t number = IntegerOf(box.text());
  if (number < 1 || number > 6) {
    box.SetText("5");  // comes here again
    box.SelectAll();   // so that the next digit takes its place
    return;
  }
  UseLook(static_cast<int>(number));
  StoreSetting(kMainSection, "皮肤", NumberText(number));
}

void LinkLabel(Label& label, const Text& page) {
  if (!page.empty()) label.onClick = [page] { OpenAddress(page); };
}

void RunOnce(Timer& timer, std::function<void()> step) {
  timer.onTick = [&timer, step = std::move(step)] {
    timer.SetInterval(0);
    step();
  };
}

}  // namespace

void ShowAbout() {
  ShowMessage("Vantorel V" + Text(kProgramVersion) +
                  " 正式版\r\n\r\n淘宝、天猫、1688、京东等上百个平台的商品图片批量下载工具",
              "关于 Vantorel", &TheWindow<MainWindow>());
}

void OpenHomePage() { OpenAddress(g_maker.homePage); }

void SendDesktopShortcut() {
  const bool sent =
      CreateDesktopShortcut("Vantorel", "VantorelV" + Text(kProgramVersion) + "正式版");
  ShowMessage(sent ? "发送桌面快捷方式成功！"
                   : "发送桌面快捷方式失败！部分防毒软件会误报，请添加信任区后再重试！",
              "Halvecor提醒您：", &TheWindow<MainWindow>());
}

void OpenSaveFolder() {
  const Text folder = TypedSaveFolder();
  if (!InReach(folder, kTimeToWakeUp) || !OpenFolder(folder)) {
    ShowMessage("保存位置不存在，或者无法打开！", "Halvecor提醒您：", &TheWindow<MainWindow>());
  }
}

void BindMenu(MainWindow& window) {
  window.按钮5.onClick = OpenSaveFolder;
  window.编辑框77.onChange = [&window] { ApplySkin(window); };
  window.编辑框77.onClick = [&window] { window.编辑框77.SelectAll(); };

  window.onRightDown = [&window] { window.程序.PopUp(); };
  window.超级按钮2.onClick = [&window] { window.工具.PopUp(); };
  LinkLabel(window.透明标签7, g_maker.homePage);
  LinkLabel(window.透明标签2, g_maker.groupPages[0]);
  LinkLabel(window.透明标签9, g_maker.groupPages[1]);

  RunOnce(window.时钟8, [] { TheWindow<UpgradeWindow>().OpenModal(); });
  RunOnce(window.时钟9, [] { TheWindow<UpdateProgressWindow>().OpenModal(); });
  RunOnce(window.时钟19, ShowAntivirusNotice);
}

}  // namespace vantorel
