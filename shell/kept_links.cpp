#include "shell/kept_links.h"

#include <memory>

#include "platform/disk.h"
#include "platform/save_soon.h"
#include "platform/system.h"
#include "shell/main_window.h"
#include "toolkit/encoding.h"
#include "toolkit/links.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr int kMostPrograms = 99;

struct LinkFile {
  Text path;
  std::unique_ptr<FileLock> lock;
};
LinkFile g_own;

Text LinkFileOf(int program) {
  return ProgramFolder() + "\\url" + (program > 1 ? "_" + NumberText(program) : Text()) + ".txt";
}

}  // namespace

Text TakeKeptLinks() {
  LetGoOfKeptLinks();
  Text links;
  for (int program = 1; program <= kMostPrograms; ++program) {
    const Text path = LinkFileOf(program);
    if (g_own.lock && !FileExists(path)) continue;
    auto lock = std::make_unique<FileLock>(path + ".lock", FileLock::kNever);
    if (!lock->held()) continue;  // it runs
    // An empty box shows its hint, which the file then holds too.
    const Text kept = Remove(TextOfUserFile(ReadFile(path)), kLinkBoxHint);
    if (!g_own.lock) {
      g_own = {path, std::move(lock)};
      links = kept;
    } else {
      links = JoinedLinks(links, kept);
      if (WritePrivateFile(g_own.path, BytesOfText(links))) RemoveFile(path);
    }
  }
  return links;
}

void KeepLinks(TextView links) {
  if (!g_own.lock) return;
  SaveSoon(g_own.path,
           [path = g_own.path, content = BytesOfText(links)] { WritePrivateFile(path, content); });
}

void LetGoOfKeptLinks() {
  SaveNow(g_own.path);
  g_own.lock.reset();
}

void ChangeKeptLinks(const std::function<Text(const Text&)>& change) {
  const FileLock lock(g_own.path + ".lock", FileLock::kNever);
  if (!lock.held()) return;
  WritePrivateFile(g_own.path, BytesOfText(change(TextOfUserFile(ReadFile(g_own.path)))));
}

}  // namespace vantorel
