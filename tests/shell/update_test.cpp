/*
 * Runs the program's update against a local server: the offer with its log, the download, the
 * signature check, the unpacking and the start of the new program. The fixture points the updater
 * at that server and at a key made for the test. Publish() puts a package and its signature there,
 * and Fetch() runs the progress window until it closes. Messages to the user are collected in
 * `asked`, whose order shows how far an update got.
 */
#include "platform/application.h"
#include "shell/maker.h"
#include "shell/program_state.h"
#include "shell/upgrade_window.h"
#include "shell/version.h"
#include "tests/shell/started_window.h"
#include "tests/support/test_package.h"
#include "tests/support/test_server.h"

namespace vantorel {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class Update : public StartedWindow {
 protected:
  Update() {
    AnswerWith({"是"});
    g_maker.updateSite = server.Url("");
    // Packages signed by `maker` are accepted because its public key takes the place of the
    // program's own.
    g_maker.updateKey = maker.PublicKey();
    g_latestVersion = "2.0.3.0";
    server.On("/rq842/down.html", {.body = server.Url("/packages/") + "\r\n"});
  }

  void Publish(const std::vector<PackedFile>& files, const Signer& by) {
    Pack(folder.path("new.zip"), files);
    // The signature covers the finished package, so the bytes are read back after packing.
    const Bytes package = ReadFile(folder.path("new.zip"));
    server.On("/packages/wrpl.zip", {.body = TextView(package.raw())});
    server.On("/packages/wrpl.zip.sig", {.body = TextView(by.Sign(package).raw())});
  }
  void Fetch() {
    UpdateProgressWindow& progress = TheWindow<UpdateProgressWindow>();
    progress.Open();
    // A failed ASSERT leaves only this function; the test that called it goes on.
    ASSERT_TRUE(WaitUntil([&] { return !progress.isOpen(); }));
  }

  const Text program = "VantorelV2.0.3.0正式版.exe";
  const Text path = ProgramFolder() + "\\" + program;
  const Signer maker;
  TestServer server;
};

TEST_F(Update, StartsTheNewProgramInPlaceOfThisOne) {
  // The new program is a script that creates a file beside itself, which proves later that it
  // really ran.
  Publish({{program, "#!/bin/sh\ntouch \"$0.started\"\n", true}}, maker);
  Fetch();
  EXPECT_THAT(asked, ElementsAre("更新成功！", HasSubstr("请手动删除旧版本")));
  EXPECT_TRUE(WaitUntil([&] { return FileExists(path + ".started"); }));
  // The note names the program being replaced, for RemoveReplacedProgram() to read.
  EXPECT_EQ(TextOfBytes(ReadFile(HandOverFile())), ProgramFile());
  EXPECT_FALSE(FileExists(ProgramFolder() + "\\wrpl.zip"));
}

TEST_F(Update, UnpacksNothingThatIsNotTheMakers) {
  const Signer stranger;
  // The content is the same as before and only the signer differs, so nothing but the signature
  // can cause the refusal.
  Publish({{program, "#!/bin/sh\ntouch \"$0.started\"\n", true}}, stranger);
  Fetch();
  EXPECT_THAT(asked, ElementsAre(HasSubstr("没有通过安全校验")));
  EXPECT_FALSE(FileExists(path));
  EXPECT_FALSE(FileExists(ProgramFolder() + "\\wrpl.zip"));
}

TEST_F(Update, SaysWhatFails) {
  // Nothing has been published yet, so the download itself fails.
  Fetch();
  EXPECT_THAT(asked, ElementsAre(HasSubstr("下载失败")));
  // Properly signed, but without the program that the update expects.
  Publish({{"other.exe", "x", true}}, maker);
  Fetch();
  EXPECT_THAT(asked.back(), HasSubstr("解压失败"));
}

TEST_F(Update, IsGivenUpByClosingItsWindow) {
  // The reply stops after 500 of 1000 bytes, which holds the bar at 50 while the window is closed.
  server.On("/packages/wrpl.zip",
            {.body = Text(1000, 'x'), .end = TestReply::kStall, .endAfter = 500});
  UpdateProgressWindow& progress = TheWindow<UpdateProgressWindow>();
  progress.Open();
  ASSERT_TRUE(WaitUntil([&] { return progress.进度条1.position() == 50; }));
  AskToClose(progress);
  EXPECT_FALSE(progress.isOpen());
  EXPECT_TRUE(StopAllWorkers(std::chrono::seconds(5)));
  EXPECT_TRUE(asked.empty());
  EXPECT_FALSE(FileExists(ProgramFolder() + "\\wrpl.zip"));
}

TEST_F(Update, IsOfferedWithItsLog) {
  UpgradeWindow& offer = TheWindow<UpgradeWindow>();
  server.On("/q8vm_wrpl/up.txt", {.body = "1、支持更多平台"});
  offer.Open();
  EXPECT_TRUE(WaitUntil([&] { return offer.超级编辑框1.text() == "1、支持更多平台"; }));
  EXPECT_EQ(offer.标签3.text() + offer.标签4.text(), "v2.0.2.2v2.0.3.0");
  Click(offer.超级按钮1);
  EXPECT_FALSE(offer.isOpen());

  // Equal to the running version, so the button only gives a message.
  g_latestVersion = "2.0.2.2";
  offer.Open();
  Click(offer.按钮1);
  EXPECT_EQ(asked.back(), "当前版本为最新版，无须升级！");
}

}  // namespace
}  // namespace vantorel
