// 花瓣网: the pictures of boards and of single pins, from the site's open interface.
#include <algorithm>

#include "albums/album_pages.h"
#include "albums/download_log.h"
#include "platform/system.h"
#include "shell/link_box.h"
#include "shell/menu.h"
#include "toolkit/escapes.h"
#include "toolkit/json.h"
#include "toolkit/names.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"
#include "tools/tool_boxes.h"
#include "tools/tool_job.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

const Text kHost = "huaban.com";
const Text kBoards = kHost + "/boards/", kPins = kHost + "/pins/";
const Text kInterface = "https://api.huaban.com/v3/";
constexpr TextView kLinkFile = "hburl.txt";
constexpr size_t kPinsPerPage = 100;
constexpr int kEnterKey = 13;

bool IsHuabanAddress(const Text& line) {
  return !StepBehind(line, kBoards).empty() || !StepBehind(line, kPins).empty();
}

// {"err":404,"msg":"画板不存在"} has the status of a refusal.
Page Read(const Text& address, TextView entries) {
  const Page page =
      ReadOnce(kInterface + address,
               {.headers = kScriptRequestHeaders + Text("\r\nReferer: https://") + kHost + "/"});
  const int64_t status = IntegerOf(Json::OfReply(page.text)["err"].text());
  if (status > 0) {
    return {.trouble = TroubleOf({.status = int(status), .complete = true}), .url = page.url};
  }
  return Known(page, HasListAt(entries));
}

Page ReadBoardOrPin(const Text& address, TextView entry) {
  return ReadUntilKnown(
      HasListAt(entry), [&] { return Read(address, entry); }, 3);
}

Text IdOf(const Json& pin) { return pin["pin_id"].text(); }

// Named after the pin. Nothing, and a failure of the folder, when it has no picture.
std::optional<PictureToSave> PictureOf(const Json& pin, DownloadFolder& folder) {
  const Json file = pin["file"];
  const Text key = file["key"].text();
  Text address = file["url"].text();
  if (address.empty() && !key.empty()) address = "https://gd-hbimg.huaban.com/" + key;
  if (address.empty()) {
    folder.Fail("采集 " + IdOf(pin), Trouble::kNotRecognised);
    return {};
  }
  const Text type = Replace(After(file["type"].text(), "image/"), "jpeg", "jpg");
  return PictureToSave{address, IdOf(pin) + "." + (type.empty() ? "jpg" : type)};
}

Text StateOf(const DownloadCounts& counts) {
  if (WindingDown()) return "已停止";
  if (counts.whole()) return "下载完成";
  const int there = counts.saved + counts.alreadyThere;
  if (there == 0) return "下载失败";
  if (counts.failures() == 0) return "只找到 " + NumberText(there) + " 张";
  return "失败 " + NumberText(counts.failures()) + " 个";
}

struct HuabanImageWindow final : Window {
  enum ListColumn { kNumber, kTitle, kCount, kState, kFolder };

  // clang-format off
  Label       透明标签1{this, {12, 10, 736, 26}, "用户作品页或单个地址：（一行一个链接）示例：https://" + kBoards + "XXXXXXXX/"};
  EditBox     编辑框1{this, {12, 40, 606, 150}, Lines::kMany};  // a board or pin a line
  CheckBox    选择框1{this, {630, 40, 118, 26}, "自动粘贴网址"};
  Button      超级按钮2{this, {630, 74, 118, 30}, "浏览花瓣网"};
  Button      按钮1{this, {630, 132, 118, 58}, "立即下载"};
  Label       透明标签2{this, {12, 200, 72, 24}, "下载状态："};
  ProgressBar 多功能条1{this, {84, 204, 664, 16}};  // pins of the board in hand
  ListView    超级列表框1{this, {12, 232, 736, 280},
                     {{"序号", 50}, {.title = "标题", .width = 330, .grows = true},
                      {"数量", 100, Align::kCentre}, {"状态", 200, Align::kCentre}, {"目录", 0}}};
  Label       透明标签3{this, {12, 516, 626, 38}, "", Overflow::kElided};
  Button      超级按钮1{this, {650, 520, 98, 30}, "打开文件夹"};
  // clang-format on
  ClipboardCapture capture{this, &选择框1, &编辑框1, kHost + "/boards"};
  ToolJob download{this, {.shown = {&多功能条1}, .stop = {&按钮1, "停止下载", "正在停止"}}};

  HuabanImageWindow() : Window("花瓣网图片下载", {760, 560}, Border::kResizable, {720, 400}) {
    Grow(kWidens, {&透明标签1, &编辑框1, &多功能条1});
    Grow(kMovesRight, {&选择框1, &超级按钮2, &按钮1});
    Grow(kWidens | kHeightens, {&超级列表框1});
    Grow(kMovesDown | kWidens, {&透明标签3});
    Grow(kMovesDown | kMovesRight, {&超级按钮1});

    onCreated = [this] {
      多功能条1.SetVisible(false);
      StopMainClipboardCapture();
      LoadBox(编辑框1, kLinkFile);
    };
    编辑框1.onChange = [this] { SaveBox(编辑框1, kLinkFile); };
    编辑框1.onDoubleClick = [this] { 编辑框1.Empty(); };
    编辑框1.onKeyDown = [this](const Key& key) {
      if (key.ctrl && key.code == kEnterKey) StartHuabanDownload();
      return true;
    };
    按钮1.onClick = [this] { StartHuabanDownload(); };
    超级按钮2.onClick = [] { OpenAddress("http://" + kHost + "/all/"); };
    超级按钮1.onClick = OpenSaveFolder;
    超级列表框1.onDoubleClick = [this] { OpenRowFolder(超级列表框1, kFolder); };
  }

  void StartHuabanDownload() {
    if (download.running()) return download.WindDown();
    const std::vector<Text> lines = TakeLines(编辑框1);
    if (lines.empty()) return;
    if (std::ranges::none_of(lines, IsHuabanAddress)) {
      return 透明标签3.SetText("没有画板或采集的网址，如：https://" + kBoards + "XXXXXXXX/");
    }
    download.Start([this, lines] { DownloadHuabanImages(lines); });
  }

  void DownloadHuabanImages(const std::vector<Text>& lines) {
    DownloadRun run;
    const std::vector<Text> addresses = run.Served(lines, IsHuabanAddress);
    for (size_t i = 0; i < addresses.size() && !WindingDown(); ++i) {
      透明标签3.SetText(WhichOfAll(i + 1, addresses.size()));
      多功能条1.SetPosition(0);
      const Text pin = StepBehind(addresses[i], kPins);
      pin.empty() ? DownloadBoard(run, Trim(UpToQuery(addresses[i]))) : DownloadPin(run, pin);
    }
    透明标签3.SetText(run.ClosingText("已下载完成全部网址，", "已停止下载，"));
  }

  void DownloadPin(DownloadRun& run, const Text& id) {
    const Page page = ReadBoardOrPin("pins/" + id, "pin");
    const Json pin = Json::OfReply(page.text)["pin"];
    const Text title = CleanTitleForFileName(UpTo(pin["raw_text"].text(), "\n"));
    // Pictures are named by their ids, so pins with one description can share a folder.
    DownloadFolder folder = title.empty() ? run.CommonFolder({}) : run.CommonFolder({title});
    const int row = AddRow(title.empty() ? id : title, 1, folder);
    if (page.failed()) {
      folder.Fail("采集 " + id, page.trouble);
    } else {
      SavePins({pin}, folder);
    }
    超级列表框1.SetCell(row, kState, StateOf(folder.counts()));
  }

  void DownloadBoard(DownloadRun& run, const Text& address) {
    const Text id = StepBehind(address, kBoards);
    const Page page = ReadBoardOrPin("boards/" + id + "?fields=board:BOARD_DETAIL", "board");
    const Json board = Json::OfReply(page.text)["board"];
    const Text title = CleanTitleForFileName(board["title"].text());
    const Text name = title.empty() ? address : title;
    const int count = int(std::clamp<int64_t>(IntegerOf(board["pin_count"].text()), 0, INT32_MAX));
    DownloadFolder folder = run.AlbumFolder({title}, kBoards + id);
    const int row = AddRow(name, count, folder);
    if (page.failed()) {
      folder.Fail(name, page.trouble);
    } else {
      DownloadPinsOf(id, name, size_t(count), folder);
    }
    超级列表框1.SetCell(row, kState, StateOf(folder.counts()));
  }

  void DownloadPinsOf(const Text& board, const Text& name, size_t count, DownloadFolder& folder) {
    const Text first = "boards/" + board + "/pins?limit=" + NumberText(kPinsPerPage);
    std::set<Text> seen;
    Text last;  // leads to the next page, so none follows one that was lost
    const auto isKnown = [](const Text&) { return true; };
    PageWalk walk(isKnown, FailuresOf(name, folder), PageWalk::kChain);
    for (int number = 1; !WindingDown(); ++number) {
      std::vector<Json> pins;
      std::vector<Text> ids;
      const auto read = [&] {
        Page page = Read(last.empty() ? first : first + "&max=" + last, "pins");
        pins = Json::OfReply(page.text)["pins"].items();
        ids.clear();
        for (const Json& pin : pins) ids.push_back(IdOf(pin));
        return ListPage{std::move(page), ids, seen.size() < count ? Due::kCounted : Due::kUnknown};
      };
      if (!walk.Takes(number, read)) break;
      std::erase_if(pins, [&](const Json& pin) { return !seen.insert(IdOf(pin)).second; });
      SavePins(pins, folder);
      last = ids.back();
      if (ids.size() < kPinsPerPage && seen.size() >= count) break;
    }
    folder.CompareCount(name, int64_t(seen.size()), int64_t(count));
  }

  void SavePins(const std::vector<Json>& pins, DownloadFolder& folder) {
    std::vector<PictureToSave> open, withPass;
    for (const Json& pin : pins) {
      if (const auto picture = PictureOf(pin, folder)) {
        (Contains(picture->address, "auth_key=") ? withPass : open).push_back(*picture);
      }
    }
    Saving how{.fileName = [](const PictureToSave& picture, int) { return picture.name; },
               .hasPasses = true,
               .saved = [this](const SavedPicture&, const Text&) { 多功能条1.Advance(); }};
    folder.Save(withPass, how);
    how.before = [](const Text&) { Pause(300ms); };  // the host refuses who asks too fast
    folder.Save(open, how);
  }

  int AddRow(const Text& title, int count, const DownloadFolder& folder) {
    多功能条1.SetMaximum(count);
    const int row = 超级列表框1.AddRow({NumberText(超级列表框1.rowCount() + 1), title,
                                        NumberText(count), "正在下载", folder.path()});
    超级列表框1.ShowRow(row);
    return row;
  }
};

}  // namespace

void OpenHuabanImages() { TheWindow<HuabanImageWindow>().Open(&TheWindow<MainWindow>()); }

}  // namespace vantorel
