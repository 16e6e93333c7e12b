#include "shell/link_box.h"

#include <unordered_set>

#include "platform/dialogs.h"
#include "platform/disk.h"
#include "platform/system.h"
#include "shell/kept_links.h"
#include "shell/options.h"
#include "shell/program_state.h"
#include "toolkit/encoding.h"
#include "toolkit/links.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr int kMillisecondsBetweenRemovals = 500;

std::unordered_set<Text> g_finishedLinks;  // by LinkKey; still in the box

void TidyUrlBox() {
  TheWindow<MainWindow>().linkBox.Change([](const Text& links) {
    const Text tidy = TidyLinks(links);
    return tidy.empty() ? Text(kLinkBoxHint) : tidy;
  });
}

void ClearWhenConfirmed() {
  MainWindow& window = TheWindow<MainWindow>();
  if (!g_optDoubleClickClears.on() &&
      !AskYesNo("是否清空现有的网址？", "Halvecor提醒您：", &window)) {
    return;
  }
  ReplaceLinks({});
  g_csvPackText = "";
}

void AddLines(EditBox& box, TextView lines) {
  box.Change([lines = Text(lines)](const Text& shown) {
    Text links = shown == kLinkBoxHint ? Text() : shown;
    if (!links.empty() && !EndsWith(links, "\r\n")) links += "\r\n";
    return links + lines;
  });
}

// Dropped lists of links take the place of what the box holds if they may, data packs are added.
void HandleDroppedFiles(const std::vector<Text>& files) {
  EditBox& box = TheWindow<MainWindow>().linkBox;
  std::vector<Text> lists;
  Text packs;
  for (const Text& file : files) {
    if (EndsWith(file, ".csv")) packs += file + "\r\n";
    if (!EndsWith(file, ".txt")) continue;
    if (Text links = TextOfUserFile(ReadFile(file)); !links.empty()) lists.push_back(links);
  }
  const Text links = Join(lists, "\r\n");
  if (!links.empty()) MayReplaceLinks() ? ReplaceLinks(links) : AddLinks(links);
  box.Focus();
  if (!packs.empty()) AddLines(box, packs);
}

}  // namespace

void AddLinks(TextView links) {
  TheWindow<MainWindow>().linkBox.Change([links = Text(links)](const Text& box) {
    return WithLinks(box == kLinkBoxHint ? Text() : box, links);
  });
}

void ReplaceLinks(TextView links) {
  EditBox& box = TheWindow<MainWindow>().linkBox;
  if (box.text() == kLinkBoxHint) box.SetText("");
  box.Empty();
  box.SetText(links);
}

bool MayReplaceLinks() { return TheWindow<MainWindow>().downloadButton.text() == kBatchIdle; }

void TakeCopiedLinks(EditBox& box, const Text& copied, TextView word) {
  if (!Contains(copied, word, Letters::kAnyCase)) return;
  const Text shown = box.text();
  if (copied == box.selectedText() && Contains(shown, copied)) return;  // copied or cut from there
  std::unordered_set<Text> known;
  for (const Text& line : LinkLines(shown)) known.insert(LinkKey(line));
  Text added;
  for (const Text& line : LinkLines(copied)) {
    if (known.insert(LinkKey(line)).second) added += line + "\r\n";
  }
  if (added.empty()) return;
  AddLines(box, added);
  SetClipboardText("");
}

void StopMainClipboardCapture() {
  MainWindow& window = TheWindow<MainWindow>();
  window.选择框19.SetChecked(false);
  window.剪贴板1.SetOn(false);
}

Text AsLines(const std::vector<Text>& lines) {
  return lines.empty() ? Text() : Text(Join(lines, "\r\n") + "\r\n");
}

void RemoveFinishedLinks(const std::vector<Text>& lines) {
  for (const Text& line : lines) g_finishedLinks.insert(LinkKey(line));
  if (TheWindow<MainWindow>().删除时钟.interval() == 0) RemoveFinishedLinksNow();
}

void RemoveFinishedLinksNow() {
  MainWindow& window = TheWindow<MainWindow>();
  if (g_finishedLinks.empty()) return window.删除时钟.SetInterval(0);
  const auto rest = [](const Text& box) {
    return AsLines(WithoutDone(Split(box, "\r\n"), [](const Text& line) {
      return g_finishedLinks.contains(LinkKey(line));
    }));
  };
  window.isOpen() ? window.linkBox.Change(rest) : ChangeKeptLinks(rest);
  g_finishedLinks.clear();
  window.删除时钟.SetInterval(kMillisecondsBetweenRemovals);
}

Text HistoryFile() { return ProgramFolder() + "\\历史下图.txt"; }

void OpenDownloadHistory() {
  const Text history = HistoryFile();
  if (!FileExists(history) || !OpenFile(history)) {
    ShowMessage("暂无历史下图记录可查询的！", "Halvecor提醒您：");
  }
}

void SaveUrlBox() {
  MainWindow& window = TheWindow<MainWindow>();
  const Text links = window.linkBox.text();
  if (TidyLinks(links).empty() || links == kLinkBoxHint) {
    ShowMessage("当前没有网址呢？！", {}, &window);
    return;
  }
  const Text path = ChooseFileToSave(
      {.title = "保存当前网址", .filter = "TXT文档|*.txt", .extension = "txt"}, &window);
  if (path.empty()) return;
  ShowMessage(WriteFile(path, links) ? "保存成功！" : "保存失败！请换一个位置再试。", {}, &window);
}

void LoadUrlBox() {
  const Text links = TakeKeptLinks();
  if (!links.empty()) TheWindow<MainWindow>().linkBox.SetText(links);
}

void BindLinkBox(MainWindow& window) {
  EditBox& box = window.linkBox;
  // He may come back from copying the next link, or the number that the last one lacks.
  box.onFocus = [&box] {
    if (box.text() == kLinkBoxHint) box.SetText("");
    box.PutCursorAtEnd();
  };
  box.onLeave = TidyUrlBox;
  box.onChange = [&box] { KeepLinks(box.text()); };
  box.onDoubleClick = ClearWhenConfirmed;
  window.按钮12.onClick = [] { ReplaceLinks({}); };
  window.拖放对象1.onFiles = HandleDroppedFiles;
  window.拖放对象1.onText = AddLinks;
  window.选择框19.onClick = [&window] { window.剪贴板1.SetOn(window.选择框19.checked()); };
  window.删除时钟.onTick = RemoveFinishedLinksNow;
  window.剪贴板1.onCopy = [&box](const Text& copied) { TakeCopiedLinks(box, copied, "http"); };
}

}  // namespace vantorel
