// What tool windows share, tried in a window that has all of it.
#include "platform/application.h"
#include "platform/system.h"
#include "shell/options.h"
#include "tests/support/batch/started_batch.h"
#include "tests/support/ui.h"
#include "tools/hand_over.h"
#include "tools/tool_boxes.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

struct SampleTool : Window {
  SampleTool() : Window("工具", {400, 300}, Border::kResizable) {
    onCreated = [this] { LoadBox(links, "kept.txt"); };
    links.onChange = [this] { SaveBox(links, "kept.txt"); };
    done.onClick = [this] { AddLinksToMainList(*this, links); };
    HideMainWindowWhileMinimised(*this);
  }
  // clang-format off
  EditBox   links {this, {10, 10, 380, 200}, Lines::kMany};
  CheckBox  pastes{this, {10, 220, 120, 24}, "自动粘贴网址"};
  NumberBox first {this, {140, 220, 60, 24}, 1};
  NumberBox last  {this, {210, 220, 60, 24}, 1};
  Button    done  {this, {300, 220, 90, 28}, "确定"};
  // clang-format on
  ClipboardCapture capture{this, &pastes, &links, "tieba"};
};

struct ToolWindow : StartedBatch {
  ToolWindow() {
    Open();
    tool.Open();
  }
  SampleTool tool;
};

TEST_F(ToolWindow, HandsItsLinksOver) {
  const Text marker = "-------->甲<--------\r\n";
  const struct {
    Text option, main, result, expected;
  } cases[] = {
      {"否", "old", "a/12\r\na/1\r\na/12\r\n", "a/12\r\na/1"},
      {"是", "a/12", "a/1\r\na/12\r\n", "a/12\r\na/1"},
      {"是", Text(kLinkBoxHint), "a\r\n", "a"},
      {"是", marker + "a", "b\r\n", "b\r\n" + marker + "a"},
      {"是", marker + "a", marker + "b\r\n", marker + "a\r\n" + marker + "b"},
  };
  for (const auto& one : cases) {
    Open("xx36=" + one.option);
    window.编辑框4.SetText(one.main);
    tool.Open();
    tool.links.SetText(one.result);
    Click(tool.done);
    EXPECT_EQ(window.编辑框4.text(), one.expected);
    EXPECT_FALSE(tool.isOpen());
  }
}

TEST_F(ToolWindow, WhatABatchHasNotDownloadedYetStaysInTheMainBox) {
  window.编辑框4.SetText("old");
  window.downloadButton.SetText(kBatchRunning);
  tool.links.SetText("a/1\r\n");
  Click(tool.done);
  EXPECT_EQ(window.编辑框4.text(), "old\r\na/1");
}

TEST_F(ToolWindow, AResultWithoutLinksLeavesTheMainBoxAlone) {
  window.编辑框4.SetText("old");
  Click(tool.done);
  tool.links.SetText("-------->甲<--------\r\n");
  Click(tool.done);
  EXPECT_EQ(said, std::vector<Text>(2, "您还未获取一个链接呢！"));
  EXPECT_EQ(window.编辑框4.text(), "old");
  EXPECT_TRUE(tool.isOpen());
}

TEST_F(ToolWindow, TakesCopiedLinksInPlaceOfTheMainWindowAndKeepsThem) {
  window.Open();
  Click(window.选择框19);
  tool.Open();
  Type(tool.links, "http://tieba/p/12");
  Click(tool.pastes);
  EXPECT_FALSE(window.选择框19.checked());

  for (const Text left : {"http://elsewhere/1", "http://tieba/p/12"}) {
    SetClipboardText(left);
    PauseHandlingEvents(250ms);
    EXPECT_EQ(ClipboardText(), left);
  }
  SetClipboardText("http://tieba/p/1");
  ASSERT_TRUE(WaitUntil([] { return ClipboardText().empty(); }));

  AskToClose(tool);
  tool.Open();
  EXPECT_EQ(tool.links.text(), "http://tieba/p/12\r\nhttp://tieba/p/1\r\n");
}

TEST_F(ToolWindow, PutsThePageRangeRight) {
  const struct {
    Text first, last;
    Reversed reversed;
    PageRange expected;
  } cases[] = {{"5", "2", Reversed::kExchange, {2, 5}},
               {"5", "2", Reversed::kKeepFirst, {5, 5}},
               {"5", "2", Reversed::kKeepLast, {2, 2}},
               {"0", "x3", Reversed::kExchange, {1, 1}}};
  for (const auto& one : cases) {
    TypeAnew(tool.first, one.first);
    TypeAnew(tool.last, one.last);
    EXPECT_EQ(TakePageRange(tool.first, tool.last, one.reversed), one.expected);
    EXPECT_EQ((PageRange{tool.first.number(), tool.last.number()}), one.expected);
  }
}

TEST_F(ToolWindow, ClosedWhileMinimisedItBringsTheMainWindowBack) {
  tool.SetDisplay(Window::Display::kMinimised);
  ASSERT_TRUE(WaitUntil([this] { return !window.visible(); }));
  tool.Close();
  EXPECT_TRUE(window.visible());
}

}  // namespace
}  // namespace vantorel
