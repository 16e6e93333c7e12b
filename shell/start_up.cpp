/*
 * Prepares the main window when it is created and arranges it again whenever its size changes.
 * InitMainWindow settles where the settings are, restores size, save folder, boxes and options
 * from them, and leaves the version check to a job. Each new layout also hands its size to
 * StoreSize, for RestoreSize to read at the next start.
 */
#include "shell/start_up.h"

#include <random>

#include "fetch/relay.h"
#include "platform/application.h"
#include "platform/dialogs.h"
#include "platform/disk.h"
#include "platform/save_soon.h"
#include "platform/settings.h"
#include "platform/system.h"
#include "shell/closing.h"
#include "shell/link_box.h"
#include "shell/option_boxes.h"
#include "shell/options.h"
#include "shell/program_state.h"
#include "shell/save_folder.h"
#include "shell/version.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr TextView kSizeSection = "Vantorel窗口";

// The stored size counts the frame, the title and the menu bar; places don't.
constexpr WindowSize kAround{12, 58};

void RestoreSize(MainWindow& window) {
  int width = static_cast<int>(IntegerOf(Setting(kSizeSection, "宽度", "0")));
  int height = static_cast<int>(IntegerOf(Setting(kSizeSection, "高度", "0")));
  // StoreSize writes -1 for a maximised window. This test must come first, because -1 would also
  // pass as a width below 1070 and get the default size.
  if (width == -1 || height == -1) return window.SetDisplay(Window::Display::kMaximised);
  if (height == 0 || width < 1070) {
    width = 1073;
    height = ScreenArea().height - 100;
  } else if (height < 500) {
    width = 1073;
    height = 758;
  }
  height = std::min(height, ScreenArea().height);  // the screen may have been a larger one
  // Takes off what StoreSize added: a stored 1200×800 gives a place of 1188×742.
  window.SetPlace({0, 0, width - kAround.width, height - kAround.height});
  window.SetDisplay(Window::Display::kCentred);
}

void StoreSize(const MainWindow& window) {
  const bool maximised = window.display() == Window::Display::kMaximised;
  const Place place = window.place();
  const int width = maximised ? -1 : place.width + kAround.width;
  const int height = maximised ? -1 : place.height + kAround.height;
  SaveSoon(kSizeSection, [width, height] {
    StoreSettings(kSizeSection, {{"宽度", NumberText(width)}, {"高度", NumberText(height)}});
  });
}

// The status line reaches as far as the maker's labels leave room.
void LayOutStatusLine(MainWindow& window) {
  const Place status = window.statusLine.place();
  int right = window.place().width - status.left;
  // The last label in this list that has text decides where the line ends, so the order matters.
  // The line stops short of it by its own left margin.
  for (Label* label : {&window.透明标签7, &window.透明标签9, &window.透明标签2}) {
    label->SetVisible(!label->text().empty());
    if (label->visible()) right = label->place().left - status.left;
  }
  window.statusLine.Resize(right - status.left, status.height);
}

// The link box takes what the window grows by; everything below it moves along.
void MainWindowLayout(MainWindow& window) {
  const Place inside = window.place();
  const Place links = window.linkBox.place();
  const int height = std::max(60, inside.height - 295);
  window.linkBox.Resize(inside.width - 2 * links.left, height);
  const Place bar = window.itemProgress.place();
  window.itemProgress.Resize(inside.width - 2 * bar.left, bar.height);
  Unit* const below[] = {&window.分组框1,  &window.分组框2, &window.分组框3,   &window.分组框4,
                         &window.分组框5,  &window.按钮2,   &window.透明标签4, &window.透明标签3,
                         &window.编辑框2,  &window.按钮1,   &window.按钮5,     &window.标签7,
                         &window.进度条1,  &window.标签1,   &window.透明标签2, &window.透明标签9,
                         &window.透明标签7};
  // links still holds the place from before Resize, so the difference is what the link box grew
  // by. If the window is now 700 high, the box gets 405; had it been 305, these units move down by
  // 100.
  for (Unit* unit : below) {
    const Place place = unit->place();
    unit->MoveTo(place.left, place.top + height - links.height);
  }
  LayOutStatusLine(window);
  StoreSize(window);
}

// Names this installation, and nobody can guess it: who knows it can read what the relay
// service fetched.
Text ClientId() {
  const Text file = SettingsFolder() + "\\client.id";
  Text id = TextOfBytes(ReadFile(file));
  // A missing or empty file gives a new id of 32 hex digits, 128 random bits. It is returned even
  // if it can't be written, and then holds for this run.
  if (id.empty()) {
    std::random_device random;
    constexpr TextView kDigits = "0123456789abcdef";
    while (id.size() < 32) id += kDigits[random() % 16];
    WritePrivateFile(file, BytesOfText(id));
  }
  return id;
}

// Start-up never waits for the network.
void LookForNewVersion(MainWindow& window) {
  // Reminding is also the default while none of the three update settings has a value. It goes
  // before the automatic way if both are on.
  const bool remind = g_updateRemind.on() ||
                      (g_updateRemind.get() + g_updateAuto.get() + g_updateNever.get()).empty();
  window.StartJob([&window, remind, automatic = g_updateAuto.on()] {
    g_latestVersion = AskForNewestVersion();
    if (!IsNewer(g_latestVersion.get())) return;
    if (remind) {
      window.时钟8.SetInterval(2000);
    } else if (automatic) {
      window.时钟9.SetInterval(500);
    }
  });
}

// An archive viewer unpacks into a folder that is gone when it closes.
void ChooseFirstSaveFolder(MainWindow& window) {
  const Text folder = ProgramFolder();
  const bool inArchive = Contains(folder, "$");
  window.编辑框2.SetText(inArchive ? DesktopFolder() : folder);
  if (!inArchive) return;
  // Posted, because this runs while the window is being set up and the message would hold up the
  // rest until it is answered.
  PostToWindowThread([&window] {
    ShowMessage("请解压后再使用本软件，否则软件容易出错哦！", "Halvecor提醒您：", &window);
  });
}

void InitMainWindow(MainWindow& window) {
  g_settingsPath = SettingsFolder() + "\\dorv_set.ini";
  g_clientId = ClientId();
  UseRelay(g_maker.relayHost, g_clientId);
  WriteFile(ProgramFolder() + "\\update.dat", "2.0");
  RemoveReplacedProgram();

  // Asked before anything is stored, since a first write would create the file and hide that this
  // is the first run.
  const bool firstRun = !FileExists(g_settingsPath.get());
  RestoreSize(window);
  // Goes before the two restoring calls: the box must hold a usable folder if the stored one isn't
  // taken, and on a first run RestoreOptionBoxes stores its text.
  ChooseFirstSaveFolder(window);
  RestoreSaveFolder(window);
  RestoreOptionBoxes(window, firstRun);
  LoadAdvancedSettings();
  LoadUrlBox();
  ShowStatusOfLastRun();
  // Comes after ShowStatusOfLastRun, so that the remark can be put in front of that message
  // instead of being overwritten by it.
  if (const Text remark = LookForLostSaveFolder(); !remark.empty()) {
    const Text lastRun = window.statusLine.tip().empty() ? Text() : "。" + window.statusLine.text();
    window.statusLine.SetText(remark + lastRun);
  }
  UseLook(static_cast<int>(IntegerOf(window.编辑框77.text())));
  window.托盘图标.Show("Vantorel");
  window.时钟19.SetInterval(5000);
  window.downloadButton.Focus();  // in the link box, the hint would be gone before anybody read it
  LookForNewVersion(window);
}

}  // namespace

void BindStartUp(MainWindow& window) {
  window.onCreated = [&window] { InitMainWindow(window); };
  window.onResize = [&window] { MainWindowLayout(window); };
}

}  // namespace vantorel
