#include "tools/hand_over.h"

#include <algorithm>

#include "platform/dialogs.h"
#include "shell/link_box.h"
#include "shell/options.h"
#include "toolkit/links.h"
#include "toolkit/search.h"

namespace vantorel {

Text MainLinks() {
  const Text shown = TheWindow<MainWindow>().linkBox.text();
  return shown == kLinkBoxHint ? Text() : shown;
}

void CopyLinksToMain(TextView links, bool replace) {
  if (replace && MayReplaceLinks()) return ReplaceLinks(links);
  AddLinks(links);
}

void AddLinksToMainList(Window& collector, const EditBox& result,
                        const std::function<void()>& before) {
  const Text links = RemoveDuplicateLines(result.text());
  if (std::ranges::all_of(Split(links, "\r\n"), IsMarkerLine)) {
    return ShowMessage("您还未获取一个链接呢！", {}, &collector);
  }
  if (before) before();
  const bool append = g_optAppendCollectedLinks.on() || !MayReplaceLinks();
  append
      ? TheWindow<MainWindow>().linkBox.SetText(RemoveDuplicateLines(WithLinks(MainLinks(), links)))
      : ReplaceLinks(links);
  collector.Close();
}

void HideMainWindowWhileMinimised(Window& tool) {
  // Only a change counts: a main window that the user has sent to the tray stays there.
  const auto hide = [hidden = std::make_shared<bool>()](bool wanted) {
    const bool changes = std::exchange(*hidden, wanted) != wanted;
    if (changes) TheWindow<MainWindow>().SetVisible(!wanted);
    return changes;
  };
  tool.onMove = [&tool, hide, own = tool.onMove] {
    if (own) own();
    const bool minimised = tool.display() == Window::Display::kMinimised;
    // The returning main window would lie over the tool, which keeps it from taking any click.
    if (hide(minimised) && !minimised) tool.Open();
  };
  tool.onDestroy = [hide, own = tool.onDestroy] {
    if (own) own();
    hide(false);
  };
}

}  // namespace vantorel
