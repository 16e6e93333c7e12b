#include "shell/antivirus_window.h"

#include <algorithm>
#include <array>

#include "platform/dialogs.h"
#include "platform/disk.h"
#include "platform/system.h"
#include "shell/main_window.h"
#include "shell/maker.h"
#include "shell/options.h"
#include "shell/shown_download.h"

namespace vantorel {
namespace {

constexpr TextView kExplanation =
    "本软件不含任何病毒和插件，请放心使用！\r\n"
    "\r\n"
    "本软件是采集类的工具，平均每个月更新两次左右。部分安全软件对刚更新的程序还不了解，可能会误报，"
    "甚至把程序删除。遇到这种情况，把软件所在的文件夹添加到信任区就可以了。\r\n"
    "\r\n"
    "一、360安全卫士\r\n"
    "1、打开360安全卫士，点击“木马查杀”；\r\n"
    "2、点击“恢复区”，找到被误删的程序并恢复；\r\n"
    "3、点击“信任区”，再点击“添加信任目录”，选择本软件所在的文件夹。\r\n"
    "\r\n"
    "二、腾讯电脑管家\r\n"
    "1、打开电脑管家，点击“病毒查杀”；\r\n"
    "2、点击“信任区”；\r\n"
    "3、点击“添加文件夹”，选择本软件所在的文件夹。\r\n"
    "\r\n"
    "三、WIN10自带的杀毒软件（Windows Defender）\r\n"
    "1、先新建一个空文件夹，准备存放本软件；\r\n"
    "2、打开Windows Defender，点击“病毒和威胁防护”；\r\n"
    "3、点击“病毒和威胁防护设置”；\r\n"
    "4、在“排除项”下面点击“添加或删除排除项”；\r\n"
    "5、点击“添加排除项”，选择“文件夹”，再选择刚才新建的文件夹；\r\n"
    "6、重新下载本软件，并保存到这个文件夹中。\r\n"
    "\r\n"
    "使用其他安全软件的，请在网上搜索该软件添加信任的方法。";

}  // namespace

AntivirusHelpWindow::AntivirusHelpWindow()
    : Window("关于本软件被部分安全软件误杀的说明", {620, 466}) {
  const std::array guides{&超级链接框1, &超级链接框3, &超级链接框2, &超级链接框4};
  for (size_t i = 0; i < guides.size(); ++i) {
    guides[i]->onClick = [i] { OpenAddress(g_maker.trustGuides[i]); };
  }
  closesOnEscape = true;
  onCreated = [this, guides] {
    编辑框1.SetText(kExplanation);
    编辑框1.SetReadOnly(true);
    for (size_t i = 0; i < guides.size(); ++i) {
      guides[i]->SetEnabled(!g_maker.trustGuides[i].empty());
    }
    超级按钮2.SetEnabled(!g_maker.downloadSite.empty());
    进度条1.SetVisible(false);
    downloading_ = false;
    选择框1.SetChecked(g_optNoFalseAlarmNotice.on());
    超级按钮1.Focus();
  };
  onMayClose = [this] { return !downloading_; };
  超级按钮1.onClick = [this] { CloseAntivirusNotice(); };
  超级按钮2.onClick = [this] {
    downloading_ = true;
    超级按钮1.SetEnabled(false);
    超级按钮2.SetEnabled(false);
    StartJob([this] { DownloadPcManagerInstaller(); });
  };
}

void AntivirusHelpWindow::CloseAntivirusNotice() {
  g_optNoFalseAlarmNotice.Store(选择框1.checked() ? "是" : "否");
  Close();
}

void AntivirusHelpWindow::DownloadPcManagerInstaller() {
  const Text folder = ProgramFolder() + "\\电脑管家";
  const Text name = "qqpcmgr_" + g_maker.installerChannel + ".exe";
  const Text file = folder + "\\" + name;
  bool there = FileExists(file);
  if (!there && CreateFolder(folder)) {
    进度条1.SetPosition(0);
    进度条1.SetVisible(true);
    there = DownloadShowing(g_maker.downloadSite + "/soft/" + name, file, 5, [this](int percent) {
      进度条1.SetPosition(percent);
      超级按钮2.SetText("已下载 " + NumberText(percent) + "%");
    });
    进度条1.SetVisible(false);
  }
  超级按钮2.SetText("下载电脑管家");
  if (there) {
    OpenFolder(folder);
  } else {
    ShowMessage("电脑管家下载失败，请稍后再试！", "Halvecor提醒您：", this);
  }
  downloading_ = false;
  超级按钮1.SetEnabled(true);
  超级按钮2.SetEnabled(true);
}

void ShowAntivirusNotice() {
  const bool hasGuides = !std::ranges::all_of(g_maker.trustGuides, &Text::empty);
  if (hasGuides && !g_optNoFalseAlarmNotice.on()) {
    TheWindow<AntivirusHelpWindow>().Open(&TheWindow<MainWindow>());
  }
}

}  // namespace vantorel
