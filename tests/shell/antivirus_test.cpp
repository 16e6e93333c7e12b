#include "shell/antivirus_window.h"
#include "shell/maker.h"
#include "tests/shell/started_window.h"
#include "tests/support/opened_things.h"
#include "tests/support/test_server.h"

namespace vantorel {
namespace {

class AntivirusHelp : public StartedWindow {
 protected:
  AntivirusHelp() { Start(); }

  AntivirusHelpWindow& help = TheWindow<AntivirusHelpWindow>();
};

TEST_F(AntivirusHelp, ComesUntilTheUserWantsNoMoreOfIt) {
  ShowAntivirusNotice();
  EXPECT_FALSE(help.isOpen()) << "it would only have dead links";
  g_maker.trustGuides[1] = "https://maker.example/guide";
  ShowAntivirusNotice();
  ASSERT_TRUE(help.isOpen());
  Click(help.选择框1);
  Click(help.超级按钮1);
  EXPECT_FALSE(help.isOpen());
  Start();
  ShowAntivirusNotice();
  EXPECT_FALSE(help.isOpen());
  help.Open();
  EXPECT_TRUE(help.选择框1.checked());
}

TEST_F(AntivirusHelp, FetchesTheInstallerOnce) {
  TestServer server;
  OpenedThings opened;
  AnswerWith({"确定"});
  g_maker.downloadSite = server.Url("");
  g_maker.installerChannel = "7";
  const Text target = ProgramFolder() + "\\电脑管家";

  const auto done = [this] { return help.超级按钮2.enabled(); };
  help.Open();
  Click(help.超级按钮2);
  ASSERT_TRUE(WaitUntil(done));
  EXPECT_THAT(asked, testing::ElementsAre(testing::HasSubstr("下载失败")));
  EXPECT_TRUE(opened.addresses.empty());

  server.On("/soft/qqpcmgr_7.exe", {.body = "installer", .delay = std::chrono::milliseconds(300)});
  Click(help.超级按钮2);
  ASSERT_TRUE(WaitUntil([&] { return help.进度条1.visible(); }));
  AskToClose(help);
  EXPECT_TRUE(help.isOpen());
  ASSERT_TRUE(WaitUntil(done));
  EXPECT_EQ(opened.addresses.size(), 1u);
  EXPECT_EQ(TextOfBytes(ReadFile(target + "\\qqpcmgr_7.exe")), "installer");

  const size_t requests = server.requests().size();
  Click(help.超级按钮2);
  ASSERT_TRUE(WaitUntil([&] { return done() && opened.addresses.size() == 2; }));
  EXPECT_EQ(server.requests().size(), requests);
}

}  // namespace
}  // namespace vantorel
