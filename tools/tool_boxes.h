// What the boxes and lists of several tool windows do alike. Any thread.
//
// Elsewhere: "打开文件夹" is OpenSaveFolder (shell/menu.h), "访问" is ToggleLoginBrowser
// (browser/site_login.h), and rows are exported by shell/exports.h.
#pragma once

#include "platform/window.h"

namespace vantorel {

// The path of a file in which a tool keeps something from one opening to the next.
Text KeptFile(TextView name);
// A box that is kept in a file of the program folder ("tburl.txt"), which only the user can read.
// A missing or empty file leaves the box as it is described.
void LoadBox(EditBox& box, TextView fileName);
void SaveBox(const EditBox& box, TextView fileName);

// Gives each link of the box a line of its own, takes repeated and empty lines out and hands back
// those that stay.
std::vector<Text> TakeLines(EditBox& box);
// The same, handed back without the blanks at their ends; a line of blanks is none.
std::vector<Text> TakeKeywords(EditBox& box);

// "自动粘贴网址": while the check box is ticked, copied text that holds the word goes into the link
// box. A click on it turns the main window's own capture off. A member of the window, below both.
class ClipboardCapture {
 public:
  ClipboardCapture(Window* window, CheckBox* wanted, EditBox* links, TextView word);

 private:
  ClipboardWatch watch_;
};

struct PageRange {
  int first = 1, last = 1;
  int count() const { return last - first + 1; }
  friend bool operator==(const PageRange&, const PageRange&) = default;
};
// What becomes of "5" to "2": 2 to 5, 5 to 5, or 2 to 2.
enum class Reversed { kExchange, kKeepFirst, kKeepLast };
// What is no page number counts as 1. The boxes show the range afterwards.
PageRange TakePageRange(EditBox& first, EditBox& last, Reversed reversed = Reversed::kExchange);

// The folder that the current row holds in that column, in the file manager; nothing without one.
void OpenRowFolder(const ListView& list, int column);

}  // namespace vantorel
