#include "shell/upgrade_window.h"

#include "platform/application.h"
#include "platform/dialogs.h"
#include "platform/disk.h"
#include "platform/package.h"
#include "platform/system.h"
#include "platform/web_requests.h"
#include "shell/maker.h"
#include "shell/program_state.h"
#include "shell/shown_download.h"
#include "shell/version.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

Text NewProgram() {
  return ProgramFolder() + "\\" + SafeName("VantorelV" + g_latestVersion.get() + "正式版.exe");
}

// Nothing when the new program stands in the program folder, else what went wrong.
Text FetchNewProgram(const std::function<void(int)>& showPercent) {
  const Text pointer = TextOfBytes(PlainRead(g_maker.updateSite + "/rq842/down.html"));
  const Text url = Trim(Remove(Remove(pointer, "\r"), "\n")) + "wrpl.zip";
  const Text file = ProgramFolder() + "\\wrpl.zip";
  if (!DownloadShowing(url, file, 1, showPercent)) {
    return "升级包下载失败，请稍后再试，或者从官网手动下载！";
  }
  const bool genuine = SignatureFits(ReadFile(file), PlainRead(url + ".sig"), g_maker.updateKey);
  const bool unpacked = genuine && UnpackZip(file, ProgramFolder());
  RemoveFile(file);
  if (!genuine) return "升级包没有通过安全校验，已经删除！请从官网手动下载最新版本。";
  if (!unpacked || !FileExists(NewProgram())) {
    return "升级包解压失败，请从官网手动下载最新版本！";
  }
  return {};
}

void StartNewProgram(Window* owner) {
  WriteFile(HandOverFile(), ProgramFile());
  ShowMessage("更新成功！", "恭喜", owner);
  AskYesNo("请手动删除旧版本，新版本已下载到：\r\n" + ProgramFolder() +
               "\\\r\n推荐发送快捷方式到桌面上！",
           "Halvecor提醒您：", owner);
  if (StartProgram(NewProgram())) {
    EndProgram();
  } else {
    ShowMessage("新版本无法启动，请到上述文件夹中手动打开！", "Halvecor提醒您：", owner);
  }
}

}  // namespace

UpgradeWindow::UpgradeWindow() : Window("《Vantorel》升级软件", {560, 416}) {
  closesOnEscape = true;
  onCreated = [this] { InitUpgradeWindow(); };
  按钮1.onClick = [this] { CheckForNewVersion(); };
  超级按钮1.onClick = [this] { ConfirmNoUpgrade(); };
  超级按钮2.onClick = [this] { OpenManualDownload(); };
}

void UpgradeWindow::InitUpgradeWindow() {
  按钮1.SetFont({.bold = true});
  超级编辑框1.SetReadOnly(true);
  超级按钮2.SetEnabled(!g_maker.homePage.empty());
  标签3.SetText("v" + Text(kProgramVersion));
  StartJob([this] { LoadUpdateLog(); });
}

void UpgradeWindow::LoadUpdateLog() {
  if (g_latestVersion.get().empty()) g_latestVersion = AskForNewestVersion();
  const Text latest = g_latestVersion;
  标签4.SetText(latest.empty() ? "暂时查询不到" : "v" + latest);
  Text log;
  for (int tries = 0; tries < 10 && log.empty(); ++tries) {
    if (tries > 0) Pause(std::chrono::milliseconds(300));
    log = TextOfBytes(PlainRead(g_maker.updateSite + "/q8vm_wrpl/up.txt"));
  }
  超级编辑框1.SetText(log.empty() ? "暂无更新记录。" : log);
}

void UpgradeWindow::CheckForNewVersion() {
  if (g_latestVersion.get().empty()) {
    ShowMessage("暂时查询不到最新版本，请稍后再试！", "Halvecor提醒您：", this);
  } else if (!IsNewer(g_latestVersion.get())) {
    ShowMessage("当前版本为最新版，无须升级！", "Halvecor提醒您：", this);
  } else if (!FileExists(NewProgram()) || !StartProgram(NewProgram())) {
    TheWindow<UpdateProgressWindow>().OpenModal();
  }
}

void UpgradeWindow::ConfirmNoUpgrade() {
  if (AskYesNo(
          "推荐升级到最新版本，旧版本部分功能无法正常使用。部分安全软件可能会误拦截升级包，如果"
          "自动升级失败，请到我们官网下载最新版本！\r\n\r\n是否确定不升级软件？",
          "温馨提醒：", this)) {
    Close();
  }
}

void UpgradeWindow::OpenManualDownload() {
  OpenAddress(g_maker.homePage + "?var=" + Remove(kProgramVersion, "."));
  EndProgram();
}

UpdateProgressWindow::UpdateProgressWindow() : Window("《Vantorel》正在更新中....", {420, 70}) {
  onCreated = [this] { StartJob([this] { DownloadUpdate(); }); };
}

void UpdateProgressWindow::DownloadUpdate() {
  const Text failure = FetchNewProgram([this](int percent) { 进度条1.SetPosition(percent); });
  if (failure.empty()) {
    StartNewProgram(this);
  } else {
    ShowMessage(failure, "Halvecor提醒您：", this);
  }
  Close();
}

}  // namespace vantorel
