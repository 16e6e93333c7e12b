// The program as its user finds it, with folders of its own and a made-up web: links go into the
// link box, the button is pressed, and what is on disk afterwards is told as text.
#pragma once

#include <gtest/gtest.h>

#include "shell/main_window.h"
#include "tests/support/batch/made_up_web.h"
#include "tests/support/test_folder.h"
#include "toolkit/dates.h"

namespace vantorel {

class StartedBatch : public testing::Test {
 protected:
  StartedBatch();
  ~StartedBatch() override;

  // The program starts with this settings file; lines before the first "[section]" belong to
  // the section of the options.
  void Open(TextView settings = {});
  void Start(TextView links);
  void WaitForEnd();
  // Until neither a batch nor a job of any window runs.
  void WaitUntilIdle() {
    WaitUntilIdleOr([] { return false; });
  }
  void WaitUntilIdleOr(const std::function<bool()>& condition);
  void Download(TextView links) {
    Start(links);
    WaitForEnd();
  }

  // Every file in the save folder, sorted, without the dated folder of the batch:
  //   主图\1.jpg = http://a.com/1.jpg     where a picture or video came from, a shortcut leads
  //   主图\2.jpg 800x600                  its size, when marks or limits changed it
  //   细节图\详情.html                    a text, with its lines below
  //     <img src="file:///细节图\001.jpg">
  // "DATE" stands for the moment in names that are made of it, "NOW" for the moment as a text.
  Text Saved() const;

  TestFolder folder;
  Text saveFolder;
  MadeUpWeb web;
  MainWindow& window = TheWindow<MainWindow>();
  std::vector<Text> said;        // in message boxes
  std::vector<Text> nextAnswer;  // to the next box that asks; none cancels it

 private:
  Text WithoutMoments(Text text) const;

  const int64_t startedAt_ = GetUnixTimeNow(Precision::kSeconds);
};

}  // namespace vantorel
