// 花瓣网: the pictures of boards and of single pins. Only a pin's own page names its picture.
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

const Text kHost = "huaban.com";
const Text kBoards = kHost + "/boards/", kPins = kHost + "/pins/";
const Text kUsualPictureHost = "hbimg.huabanimg.com";
const Text kPinId = "pin_id\":";
constexpr TextView kLinkFile = "hburl.txt";
constexpr int kMostPages = 10'000;
constexpr size_t kPinsAtOnce = 6;  // their pictures are fetched together
constexpr int kEnterKey = 13;

bool IsHuabanAddress(const Text& line) { return Contains(line, kBoards) || Contains(line, kPins); }

Page ReadPin(const Text& id) { return ReadOnce("http://" + kPins + id + "/"); }

Text PictureHostOn(const Text& page) {
  const Text host = GetTextBetween(page, "hbimg_http\":\"", "\"");
  return host.empty() ? kUsualPictureHost : host;
}

// Named after the pin. Nothing, and a failure of the folder, when the page doesn't tell of it.
std::optional<PictureToSave> PictureOfPin(const Text& id, const Page& page, const Text& host,
                                          DownloadFolder& folder) {
  const Text record = GetTextBetween(page.text, kPinId + id + ",", "}");
  const Text key = GetTextBetween(record, "\"key\":\"", "\"");
  if (key.empty()) {
    folder.Fail("采集 " + id, WhyNothingOn(page));
    return {};
  }
  const Text type = Replace(GetTextBetween(record, "type\":\"image/", "\""), "jpeg", "jpg");
  return PictureToSave{"http://" + host + "/" + key, id + "." + (type.empty() ? "jpg" : type)};
}

Text PinTitle(const Text& page) {
  const Text firstLine = UpTo(GetTextBetween(page, "raw_text\":\"", "\""), "\\n");
  return CleanTitleForFileName(Contains(firstLine, "\\") ? UnescapeViaScript(firstLine)
                                                         : firstLine);
}

// The page is called "春装(120图)_@小林收集_花瓣".
Text BoardTitle(const Text& page) {
  Text title = GetTextBetween(page, "<title>", "</");
  if (title.empty()) title = GetTextBetween(page, "title\":\"", "\"");
  return CleanTitleForFileName(UpTo(title, "("));
}

int PinCount(const Text& page) {
  int64_t count = IntegerOf(GetTextBetween(page, "\"pin_count\":", ","));
  if (count < 1) count = IntegerOf(CutBetweenFromEnd(page, "图)_", "("));
  return int(std::clamp<int64_t>(count, 0, INT32_MAX));
}

// Also when it has no pins.
bool IsBoardPage(const Text& page) {
  return IsOrderlyJson(page) || (!Json::Parse(page).IsObject() && !IsCutJson(page) &&
                                 ContainsAny(page, {"\"pins\":", "pin_count\":", "图)_"}));
}

Text StateOf(const DownloadCounts& counts) {
  if (WindingDown()) return "已停止";
  if (counts.whole()) return "下载完成";
  const int there = counts.saved + counts.alreadyThere;
  if (counts.failures() == 0) return "只找到 " + NumberText(there) + " 个";
  return there == 0 ? "下载失败" : "失败 " + NumberText(counts.failures()) + " 个";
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
  Label       透明标签3{this, {12, 523, 626, 24}, "", Overflow::kElided};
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
    编辑框1.onDoubleClick = [this] { 编辑框1.SetText(""); };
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
    if (std::ranges::none_of(lines, IsHuabanAddress)) return;
    download.Start([this, lines] { DownloadHuabanImages(lines); });
  }

  void DownloadHuabanImages(const std::vector<Text>& lines) {
    DownloadRun run;
    for (size_t i = 0; i < lines.size() && !WindingDown(); ++i) {
      透明标签3.SetText(WhichOfAll(i + 1, lines.size()));
      多功能条1.SetPosition(0);
      const Text address = Trim(UpToQuery(lines[i]));
      if (Contains(address, kBoards)) {
        DownloadBoard(run, address);
      } else if (const Text id = Piece(address, "/pins/", "/"); !id.empty()) {
        DownloadPin(run, id);
      } else if (IsHuabanAddress(address)) {
        run.Fail(address, Trouble::kNotRecognised);
      }
    }
    透明标签3.SetText(run.ClosingText("已下载完成全部网址，", "已停止下载，"));
  }

  void DownloadPin(DownloadRun& run, const Text& id) {
    const Page page = ReadPin(id);
    const Text title = PinTitle(page.text);
    // Pictures are named by their ids, so pins with one description can share a folder.
    DownloadFolder folder = title.empty() ? run.CommonFolder({}) : run.CommonFolder({title});
    const int row = AddRow(title.empty() ? id : title, 1, folder);
    if (const auto picture = PictureOfPin(id, page, PictureHostOn(page.text), folder)) {
      SavePins({*picture}, folder);
    }
    超级列表框1.SetCell(row, kState, StateOf(folder.counts()));
  }

  void DownloadBoard(DownloadRun& run, const Text& address) {
    Page page = ReadOnce(address);
    const Text title = BoardTitle(page.text), name = title.empty() ? address : title;
    const int count = PinCount(page.text);
    DownloadFolder folder = run.AlbumFolder({title}, kBoards + Piece(address, kBoards, "/"));
    const int row = AddRow(name, count, folder);

    PageWalk walk(IsBoardPage, FailuresOf(name, folder));
    std::set<Text> seen;
    for (int number = 1; number <= kMostPages; ++number) {
      std::vector<Text> ids = Pieces(page.text, kPinId, ",");
      std::erase(ids, Text());
      const Due due = count == 0                    ? Due::kUnknown
                      : seen.size() < size_t(count) ? Due::kYes
                                                    : Due::kNo;
      // Only a page's last pin leads to the next page, so none follows one that was lost.
      if (!walk.Takes(number, page, ids, due)) break;
      std::vector<Text> fresh;
      for (const Text& id : ids) {
        if (seen.insert(id).second) fresh.push_back(id);
      }
      DownloadPinsOfPage(fresh, PictureHostOn(page.text), folder);
      if (WindingDown()) break;
      page = ReadOnce(address + "?jsuapgjp&max=" + ids.back() + "&limit=20&wfl=1");
    }
    folder.CompareCount(name, int64_t(seen.size()), count);
    超级列表框1.SetCell(row, kState, StateOf(folder.counts()));
  }

  void DownloadPinsOfPage(const std::vector<Text>& ids, const Text& host, DownloadFolder& folder) {
    std::vector<PictureToSave> pictures;
    for (const Text& id : ids) {
      if (WindingDown()) break;
      if (auto picture = PictureOfPin(id, ReadPin(id), host, folder)) pictures.push_back(*picture);
      if (pictures.size() == kPinsAtOnce) SavePins(std::exchange(pictures, {}), folder);
    }
    SavePins(pictures, folder);
  }

  void SavePins(const std::vector<PictureToSave>& pictures, DownloadFolder& folder) {
    folder.Save(pictures,
                {.fileName = [](const PictureToSave& picture, int) { return picture.name; },
                 .goesOnAfterStop = true,
                 .saved = [this](const SavedPicture&, const Text&) { 多功能条1.Advance(); }});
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
