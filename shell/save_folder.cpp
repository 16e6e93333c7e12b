#include "shell/save_folder.h"

#include "platform/dialogs.h"
#include "platform/disk.h"
#include "platform/reach.h"
#include "platform/settings.h"
#include "platform/system.h"
#include "shell/options.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr TextView kFolderKey = "保存位置";
// A folder that has gone is given up at the next start. One that was typed before any download
// has made it is not.
constexpr TextView kNotMadeYetKey = "保存位置未创建";

Text g_unchanged;  // what the box held when it was last restored or stored
Text g_lost;       // the stored folder, while it is gone and he has chosen no other

bool IsThere(const Text& folder) { return InReach(folder) && FolderExists(folder); }

void ChooseSaveFolder(MainWindow& window) {
  const Text folder = Trim(BrowseForFolder(TypedSaveFolder(), "下图保存位置", &window));
  if (folder.empty()) return;
  window.编辑框2.SetText(folder);
  g_unchanged.clear();
  KeepSaveFolder();
}

}  // namespace

Text TypedSaveFolder() {
  const Text typed = Trim(TheWindow<MainWindow>().编辑框2.text());
  if (typed.empty()) return ProgramFolder();
  const std::filesystem::path path = NativePath(typed);
  if (!path.empty() && path.is_relative()) return ShownPath(ProgramFolder() + "\\" + typed);
  return typed.starts_with('~') || Contains(typed, "://") ? ShownPath(typed) : typed;
}

void RestoreSaveFolder(MainWindow& window) {
  const Text folder = Setting(kMainSection, kFolderKey);
  const bool notMadeYet = SettingIsOn(kMainSection, kNotMadeYetKey);
  if (notMadeYet) window.编辑框2.SetText(folder);
  if (notMadeYet && IsThere(folder)) StoreSetting(kMainSection, kNotMadeYetKey, OnOff(false));
  g_unchanged = window.编辑框2.text();
  g_lost = notMadeYet ? Text() : folder;  // until it has been looked for
}

Text LookForLostSaveFolder() {
  EditBox& box = TheWindow<MainWindow>().编辑框2;
  if (g_lost.empty() || box.text() != g_unchanged) return {};
  if (!IsThere(g_lost)) {
    return "文件将保存到 " + ShownPath(TypedSaveFolder()) + "，因为找不到原来的保存位置 " +
           ShownPath(g_lost);
  }
  g_unchanged = std::exchange(g_lost, {});
  box.SetText(g_unchanged);
  return {};
}

void KeepSaveFolder() {
  EditBox& box = TheWindow<MainWindow>().编辑框2;
  if (box.text() == g_unchanged) return;
  g_unchanged = TypedSaveFolder();
  box.SetText(g_unchanged);
  g_lost.clear();
  StoreSettings(kMainSection, {{Text(kFolderKey), g_unchanged},
                               {Text(kNotMadeYetKey), OnOff(!IsThere(g_unchanged))}});
}

void BindSaveFolder(MainWindow& window) {
  window.编辑框2.onLeave = KeepSaveFolder;
  window.按钮1.onClick = [&window] { ChooseSaveFolder(window); };
}

}  // namespace vantorel
