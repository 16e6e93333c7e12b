// The main window as a fresh start of the program shows it, with folders of its own.
#pragma once

#include <gmock/gmock.h>

#include "platform/dialogs.h"
#include "platform/disk.h"
#include "platform/settings.h"
#include "platform/system.h"
#include "shell/main_window.h"
#include "shell/options.h"
#include "tests/support/test_folder.h"
#include "tests/support/ui.h"

namespace vantorel {

class StartedWindow : public testing::Test {
 protected:
  StartedWindow() { UseFoldersUnder(folder.path()); }
  ~StartedWindow() override { window.Close(); }

  void Start() {
    window.Close();
    window.Open();
  }
  // The settings file as somebody wrote it by hand.
  void StartWith(TextView settings) {
    WriteFile(SettingsFolder() + "\\dorv_set.ini", settings);
    Start();
  }
  Text Stored(TextView key) { return Setting(kMainSection, key, "(none)"); }
  void AnswerWith(std::vector<Text> answer) {
    AnswerQuestionsWith([this, answer = std::move(answer)](const Question& question) {
      asked.push_back(question.text);
      return answer;
    });
  }

  TestFolder folder;
  MainWindow& window = TheWindow<MainWindow>();
  std::vector<Text> asked;
};

}  // namespace vantorel
