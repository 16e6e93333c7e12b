#include "tools/tool_boxes.h"

#include <algorithm>

#include "platform/disk.h"
#include "platform/save_soon.h"
#include "platform/system.h"
#include "shell/link_box.h"
#include "toolkit/encoding.h"
#include "toolkit/links.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

int PageIn(const EditBox& box) {
  constexpr int64_t kMostPages = 999'999;  // so that pages times items is still an int
  return int(std::clamp<int64_t>(IntegerOf(box.text()), 1, kMostPages));
}

}  // namespace

Text KeptFile(TextView name) { return ProgramFolder() + "\\" + name; }

void LoadBox(EditBox& box, TextView fileName) {
  SaveNow(fileName);
  const Text kept = TextOfUserFile(ReadFile(KeptFile(fileName)));
  if (!kept.empty()) box.SetText(kept);
}

void SaveBox(const EditBox& box, TextView fileName) {
  SaveSoon(fileName, [file = KeptFile(fileName), content = BytesOfText(box.text())] {
    WritePrivateFile(file, content);
  });
}

std::vector<Text> TakeLines(EditBox& box) {
  box.Change(
      [](const Text& lines) { return RemoveDuplicateLines(Join(LinkLines(lines), "\r\n")); });
  return Split(box.text(), "\r\n");
}

std::vector<Text> TakeKeywords(EditBox& box) {
  std::vector<Text> keywords;
  for (const Text& line : TakeLines(box)) {
    if (!Trim(line).empty()) keywords.push_back(Trim(line));
  }
  return keywords;
}

ClipboardCapture::ClipboardCapture(Window* window, CheckBox* wanted, EditBox* links, TextView word)
    : watch_(window) {
  wanted->onClick = [this, wanted] {
    StopMainClipboardCapture();
    watch_.SetOn(wanted->checked());
  };
  watch_.onCopy = [links, word = Text(word)](const Text& copied) {
    TakeCopiedLinks(*links, copied, word);
  };
}

PageRange TakePageRange(EditBox& first, EditBox& last, Reversed reversed) {
  PageRange range{PageIn(first), PageIn(last)};
  if (range.first > range.last) {
    switch (reversed) {
      case Reversed::kExchange: std::swap(range.first, range.last); break;
      case Reversed::kKeepFirst: range.last = range.first; break;
      case Reversed::kKeepLast: range.first = range.last; break;
    }
  }
  first.SetText(NumberText(range.first));
  last.SetText(NumberText(range.last));
  return range;
}

void OpenRowFolder(const ListView& list, int column) {
  const Text folder = list.cell(list.current(), column);
  if (!folder.empty()) OpenFolder(folder);
}

}  // namespace vantorel
