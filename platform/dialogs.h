// Boxes that ask the user something. Any thread may ask; it waits for the answer. A worker
// that is asked to end meanwhile leaves with Stopped and the box closes.
#pragma once

#include <functional>
#include <vector>

#include "platform/picture.h"
#include "toolkit/text.h"

namespace vantorel {

class Window;

void ShowMessage(TextView text, TextView title = {}, Window* owner = nullptr);
bool AskYesNo(TextView text, TextView title = {}, Window* owner = nullptr);
// One line of text; empty when the user cancelled.
Text AskForText(TextView prompt, TextView title, TextView preset = {}, Window* owner = nullptr);

struct FileChoice {
  Text title;
  Text filter;     // "图片|*.jpg;*.png|所有文件|*.*"
  Text folder;     // where it opens
  Text name;       // suggested
  Text extension;  // added to a typed name that has none
};
// Empty when the user cancelled.
Text ChooseFileToOpen(const FileChoice& choice, Window* owner = nullptr);
std::vector<Text> ChooseFilesToOpen(const FileChoice& choice, Window* owner = nullptr);
Text ChooseFileToSave(const FileChoice& choice, Window* owner = nullptr);
Text BrowseForFolder(TextView startFolder, TextView title = {}, Window* owner = nullptr);

std::vector<Text> InstalledFonts();

// Tests answer in place of the user, on the window thread as he does. What is asked stands in
// the question; the answer is the button ("是", "否", "确定"), the typed text or the
// chosen paths, and nothing for cancelled.
struct Question {
  enum Kind { kMessage, kYesNo, kOpenFile, kOpenFiles, kSaveFile, kFolder, kText } kind;
  Text text, title;
};
void AnswerQuestionsWith(std::function<std::vector<Text>(const Question&)> answerer);

}  // namespace vantorel
