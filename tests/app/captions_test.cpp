#include <gmock/gmock.h>

#include "pictures/stitch_window.h"
#include "pictures/watermark_window.h"
#include "platform/system.h"
#include "shell/advanced_settings_window.h"
#include "shell/antivirus_window.h"
#include "shell/closing.h"
#include "shell/review_settings_window.h"
#include "shell/supported_sites_window.h"
#include "shell/upgrade_window.h"
#include "tests/support/test_folder.h"
#include "tests/support/ui.h"

namespace vantorel {
namespace {

template <class... W>
void EachHasRoomForItsCaptions() {
  const auto look = [](Window& window) {
    window.Open();
    const Text name = window.caption();
    EXPECT_THAT(CaptionsWithoutRoom(window), testing::IsEmpty()) << name;
    window.Close();
  };
  (look(TheWindow<W>()), ...);
}

TEST(Windows, HaveRoomForTheirCaptions) {
  TestFolder folder;
  UseFoldersUnder(folder.path());
  EachHasRoomForItsCaptions<MainWindow, AdvancedSettingsWindow, ReviewImageSettingsWindow,
                            ClosePromptWindow, UpgradeWindow, SupportedSitesWindow,
                            AntivirusHelpWindow, ImageStitchWindow, WatermarkSettingsWindow>();
}

}  // namespace
}  // namespace vantorel
