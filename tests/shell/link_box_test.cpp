#include "shell/link_box.h"

#include "shell/program_state.h"
#include "tests/shell/started_window.h"
#include "toolkit/encoding.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr TextView kLink = "https://item.taobao.com/item.htm?id=12";

class LinkBox : public StartedWindow {
 protected:
  EditBox& box = window.编辑框4;
};

TEST_F(LinkBox, KeepsItsLinksForTheNextStart) {
  Start();
  EXPECT_EQ(box.text(), kLinkBoxHint);
  Type(box, "http://a.cn/1 \r\n\r\nhttp://a.cn/12\r\nhttps://A.cn/1");
  Click(window.选择框14);
  EXPECT_EQ(box.text(), "http://a.cn/1\r\nhttp://a.cn/12\r\n");

  Start();
  EXPECT_EQ(box.text(), "http://a.cn/1\r\nhttp://a.cn/12\r\n");
  Click(window.按钮12);
  EXPECT_EQ(box.text(), "");
  Click(box);
  Click(window.选择框14);
  EXPECT_EQ(box.text(), kLinkBoxHint);
}

TEST_F(LinkBox, TwoProgramsKeepTheirLinksApartAndTheNextStartHasThemAll) {
  const Text kept = ProgramFolder() + "\\url.txt", marker = "-------->红<--------\r\n";
  auto other = std::make_unique<FileLock>(kept + ".lock", FileLock::kNever);
  WriteFile(kept, marker + "http://a.cn/1\r\nhttp://a.cn/2");
  Start();
  EXPECT_EQ(box.text(), kLinkBoxHint);
  Type(box, "http://a.cn/3\r\nhttp://a.cn/1");
  window.Close();
  EXPECT_EQ(TextOfBytes(ReadFile(kept)), marker + "http://a.cn/1\r\nhttp://a.cn/2");

  other.reset();  // as its end does, in whatever way
  const Text all = "http://a.cn/3\r\nhttp://a.cn/1\r\n" + marker + "http://a.cn/2\r\n";
  for (int start = 0; start < 2; ++start) {
    Start();
    EXPECT_EQ(box.text(), all);
  }
}

TEST_F(LinkBox, EachLinkThatIsPastedOrDroppedHasALineOfItsOwn) {
  Start();
  const Text link = "https://a.cn/?token=",
             html = "<b><a href=\"https://a.cn/?a=1&amp;b=2\">红裙</a>";
  DropText(box, "text/uri-list", link + "0=\r\n");
  DropText(box, "text/html", html);
  Text all = link + "0=\r\nhttps://a.cn/?a=1&b=2\r\n";
  for (TextView name : {"1=", "2=", "3="}) {
    SetClipboardText(link + name);
    Click(window.选择框14);
    box.Focus();  // as he comes back from copying it
    Press(window, "Ctrl+V");
    all += link + name + "\r\n";
  }
  DropText(box, "text/plain", link + "4=");
  EXPECT_EQ(box.text(), all + link + "4=\r\n");

  box.SelectAll();
  Click(window.选择框14);
  box.Focus();
  Press(window, "Ctrl+V");
  EXPECT_EQ(box.text(), link + "3=");  // in place of what he had chosen
}

TEST_F(LinkBox, ALinkThatIsBeingChangedGoesOnWhereTheUserWas) {
  Start();
  const Text open = "https://a.cn/?id=", other = "https://a.cn/2.html\r\n";
  const struct {
    Text links;
    TextView keys, copied;
    Text changed;
  } cases[] = {
      {open + "\r\n" + other, "End", "12", open + "12\r\n" + other},
      {open, "End", "12.html", open + "12.html\r\n"},
      {other + other, "Right", "www.a.cn", other + "www.a.cn\r\n"},
      {"https://", "End", "www.a.cn/1", "https://www.a.cn/1\r\n"},
      {"https://a.cn/", "End", "item.php?id=1", "https://a.cn/item.php?id=1\r\n"},
      {"www.a.cn/1", "End", "www.a.cn/2", "www.a.cn/1\r\nwww.a.cn/2\r\n"},
      {"a.cn/1\r\na.cn/2", "Down", "a.cn/3", "a.cn/1\r\na.cn/3\r\na.cn/2\r\n"},
      {other, "Ctrl+Home", "a.cn/3", other + "a.cn/3\r\n"},
      {"/包/1.csv", "End", "/包/a 2.csv", "/包/1.csv\r\n/包/a 2.csv\r\n"},
      {other, "End", "/包/1.csv\n", other + "/包/1.csv\r\n"},
      {"/包/", "End", "1.csv", "/包/1.csv\r\n"},
  };
  for (const auto& one : cases) {
    TypeAnew(box, one.links);
    for (TextView keys : {TextView("Ctrl+Home"), one.keys}) Press(window, keys);
    Click(window.选择框14);
    SetClipboardText(one.copied);
    box.Focus();
    Press(window, "Ctrl+V");
    Click(window.选择框14);
    EXPECT_EQ(box.text(), one.changed);
  }
}

TEST_F(LinkBox, AClickPutsTheCursorWhereTheUserAims) {
  Start();
  Text links;
  for (int i = 0; i < 200; ++i) links += "https://a.cn/" + NumberText(i) + "\r\n";
  box.SetText(links);
  Click(box);  // the first lines are in view
  Press(window, "!");
  EXPECT_LT(Find(box.text(), "!"), links.size() / 4);
}

TEST_F(LinkBox, TakesDroppedLists) {
  const Text links = "-------->红裙<--------\r\n" + Text(kLink);
  WriteFile(folder.path("gbk.txt"), links);
  WriteFile(folder.path("utf8.txt"), GbkToUtf8(links));
  Start();
  for (TextView name : {"gbk.txt", "utf8.txt"}) {
    DropFiles(box, {folder.path(name)});
    EXPECT_EQ(box.text(), links) << name;
    box.SetText("");
  }
  DropFiles(box, {folder.path("gbk.txt"), folder.path("utf8.txt")});
  EXPECT_EQ(box.text(), links + "\r\n" + links);

  window.downloadButton.SetText(kBatchRunning);
  box.SetText("http://a.com/failed");
  DropFiles(box, {folder.path("gbk.txt")});
  EXPECT_EQ(box.text(), "http://a.com/failed\r\n" + links + "\r\n");
  const Text pack = PathText(folder.native() / "my pack.csv");
  box.SetText(links);
  DropFiles(box, {folder.path("none.txt"), pack, folder.path("a.jpg")});
  Click(window.选择框14);
  EXPECT_EQ(box.text(), links + "\r\n" + pack + "\r\n");
}

TEST_F(LinkBox, TakesEachCopiedLinkOnce) {
  Start();
  Click(window.选择框19);
  SetClipboardText(kLink);
  ASSERT_TRUE(WaitUntil([] { return ClipboardText().empty(); }));
  SetClipboardText("https://item.taobao.com/item.htm?id=1");  // part of the first, but another
  ASSERT_TRUE(WaitUntil([] { return ClipboardText().empty(); }));
  EXPECT_EQ(box.text(), Text(kLink) + "\r\nhttps://item.taobao.com/item.htm?id=1\r\n");

  SetClipboardText(kLink);  // stands there already
  Click(window.按钮12);
  const auto stays = [this](TextView links) {
    WaitUntil([] { return false; }, std::chrono::milliseconds(250));
    EXPECT_EQ(box.text(), links);
    EXPECT_EQ(ClipboardText(), kLink);
  };
  stays("");

  Type(box, Text(kLink) + "3");
  for (TextView keys : {"Left", "Ctrl+Shift+Home", "Ctrl+X"}) Press(window, keys);
  stays("3");

  TypeAnew(box, kLink);
  Press(window, "Ctrl+A");
  Click(window.按钮12);
  SetClipboardText(kLink);  // once more, on purpose
  ASSERT_TRUE(WaitUntil([] { return ClipboardText().empty(); }));
  EXPECT_EQ(box.text(), Text(kLink) + "\r\n");
  Click(window.选择框19);
  Click(window.按钮12);
  SetClipboardText(kLink);
  stays("");
}

TEST_F(LinkBox, IsEmptiedByADoubleClickWhenTheUserSaysSo) {
  Start();
  box.SetText(kLink);
  g_csvPackText = "row";
  AnswerWith({"否"});
  DoubleClick(box);
  EXPECT_EQ(box.text(), kLink);
  AnswerWith({"是"});
  DoubleClick(box);
  EXPECT_EQ(box.text() + g_csvPackText.get(), "");
  Press(window, "Ctrl+Z");
  EXPECT_EQ(box.text(), kLink);

  box.SetText(kLink);
  g_optDoubleClickClears = "是";
  DoubleClick(box);
  EXPECT_EQ(box.text(), "");
  EXPECT_EQ(asked.size(), 2u);
}

TEST_F(LinkBox, WhatAButtonHasTakenOutComesBack) {
  Start();
  for (TextView instead : {"", "http://a.cn/2\r\n"}) {
    box.SetText(kLink);
    instead.empty() ? Click(window.按钮12) : ReplaceLinks(instead);
    EXPECT_EQ(box.text(), instead);
    Click(window.选择框14);  // which tidies the box, or puts the hint there
    box.Focus();
    Press(window, "Ctrl+Z");
    EXPECT_EQ(box.text(), kLink);
  }
}

TEST_F(LinkBox, IsSavedUnderAnotherName) {
  Start();
  AnswerWith({folder.path("list.txt")});
  SaveUrlBox();
  EXPECT_FALSE(FileExists(folder.path("list.txt")));

  box.SetText(kLink);
  SaveUrlBox();
  EXPECT_EQ(TextOfBytes(ReadFile(folder.path("list.txt"))), kLink);
  EXPECT_EQ(asked.back(), "保存成功！");
  AnswerWith({folder.path("no such folder\\list.txt")});
  SaveUrlBox();
  EXPECT_NE(asked.back(), "保存成功！");
}

}  // namespace
}  // namespace vantorel
