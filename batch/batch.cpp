#include "batch/batch.h"

#include <algorithm>
#include <set>
#include <system_error>

#include "batch/end_sound.h"
#include "item/item_download.h"
#include "platform/application.h"
#include "platform/cookies.h"
#include "platform/dialogs.h"
#include "platform/disk.h"
#include "platform/system.h"
#include "platform/worker.h"
#include "shell/link_box.h"
#include "shell/main_window.h"
#include "shell/program_state.h"
#include "shell/wishes.h"
#include "toolkit/links.h"
#include "toolkit/names.h"
#include "toolkit/records.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr TextView kTmallLabel = ".tmall.";
constexpr TextView kTmallDetailHost = "detail.tmall.com";
constexpr TextView kDomain1688 = "1688.com";
constexpr TextView kJdPictureDomain = "360buyimg.com";
constexpr TextView kVvicHost = "www.vvic.com";

// Only the window thread touches it.
struct Batch {
  Router route = nullptr;
  std::vector<Text> lines;
  int links = 0;                 // those lines that name no subfolder
  std::vector<Text> incomplete;  // numbers of the links that left something out
  std::set<Text> reasons;        // why, as far as the user can do something about it
  std::stop_source stop;
  BatchLine line;  // what the next downloader starts from
};
Batch& TheBatch() {
  static auto* const batch = new Batch;
  return *batch;
}

MainWindow& Main() { return TheWindow<MainWindow>(); }

Text InFolder(TextView folder, TextView name) {
  Text path(folder);
  if (!EndsWith(path, "\\") && !EndsWith(path, "/")) path += "\\";
  return name.empty() ? path : path + Text(name) + "\\";
}

// Two links are one when they differ in letter case or in http and https only.
Text SameLinkKey(TextView link) { return LowerCase(NormaliseLink(link)); }

bool IsLink(const Text& line) { return !Contains(line, kMarkerEnd) && Contains(line, "."); }

bool SomethingToDownload() {
  MainWindow& window = Main();
  for (const CheckBox* kind : {&window.选择框1, &window.选择框5, &window.选择框6, &window.选择框11,
                               &window.选择框12, &window.选择框13}) {
    if (kind->checked()) return true;
  }
  return false;
}

void ShowIdle() {
  MainWindow& window = Main();
  window.按钮2.SetText(kBatchIdle);
  window.按钮2.SetEnabled(true);
  window.编辑框4.SetEnabled(true);
}

// Links that Tmall's users share hold the item's address and more.
Text WithoutShareText(TextView link) {
  if (!Contains(link, kTmallLabel) || !Contains(link, "%22,%22")) return link;
  Text id = GetTextBetween(link + Text("&"), "?id=", "&");
  if (id.empty()) id = GetTextBetween(link + Text("&"), "&id=", "&");
  return id.empty() ? Text(link) : "https://" + Text(kTmallDetailHost) + "/item.htm?id=" + id;
}

// Thumbnail addresses of pictures become those of the pictures; old item addresses, coupons and
// review pages become items.
std::vector<Text> LinksIn(TextView box) {
  const Text jdPictures(kJdPictureDomain);
  const std::pair<Text, Text> rewrites[] = {
      {"_40x40.jpg", ""},
      {"s48x48_jfs", "jfs"},
      {jdPictures + "/n0/", jdPictures + "/popWaterMark/"},
      {Text("item.") + kDomain1688, Text("detail.") + kDomain1688},
      {"duo_coupon_landing.html", "goods.html"},
      {"goods_comments.html", "goods.html"},
  };
  Text links(box);
  for (const auto& [from, to] : rewrites) links = Replace(links, from, to, Letters::kAnyCase);
  std::vector<Text> lines = Split(links, "\r\n");
  std::erase_if(lines, [](const Text& line) { return Trim(line).empty(); });
  for (Text& line : lines) line = WithoutShareText(line);
  return lines;
}

// False, and said to the user, when the batch's folder can't be made.
bool MakeBatchFolder(BatchLine& line, int links) {
  const Text saveFolder = Main().编辑框2.text();
  const DateTime now = Now();
  line.batchFolderName.clear();
  if (g_optNoMainFolder.on()) {
    line.batchTag = NumberText(now.day) + NumberText(RandomInRange(100, 99999));
  } else {
    const auto two = [](int number) { return PadLeftWithZeros(NumberText(number), 2); };
    line.batchFolderName = NumberText(now.year) + two(now.month) + two(now.day) + "_" +
                           two(now.hour) + two(now.minute) + two(now.second) + "共下图" +
                           NumberText(links) + "个地址";
    Main().标签1.SetText("正在创建文件夹名为：" + line.batchFolderName);
  }
  line.batchPath = InFolder(saveFolder, line.batchFolderName);
  if (!CreateFolder(line.batchPath)) {
    ShowMessage("文件夹无法创建，请重新选择保存位置！\r\n\r\n" + line.batchPath,
                "Halvecor提醒您：");
    return false;
  }
  if (!line.batchFolderName.empty()) {
    Main().标签1.SetText("文件夹：《" + line.batchFolderName + "》已创建成功！");
  }
  return true;
}

void TakeNextLineLater(std::chrono::milliseconds least = {}) {
  Main().时钟3.SetInterval(static_cast<int>(std::max(least, PauseBetweenLinks()).count()));
}

void EndBatch(TextView said) {
  Batch& batch = TheBatch();
  MainWindow& window = Main();
  Text status = "（" + batch.line.progressLabel + "）" + Text(said);
  for (const Text& reason : batch.reasons) status += reason;
  if (!batch.incomplete.empty()) {
    status += "有" + NumberText(batch.incomplete.size()) +
              "个地址没有下载完整，已保留在地址框中，可再次下载：第" +
              Join(batch.incomplete, "、") + "个";
  }
  window.标签1.SetText(status);
  if (!g_optNoDoneSound.on()) PlaySound(EndSound());
  g_csvPackText = Text();
  ShowIdle();
  window.透明标签4.SetText("欢迎使用\r\n\r\nVantorel");
}

void FinishBatch() {
  EndBatch("全部下载完毕！");
  if (Main().选择框14.checked()) {
    EndProgram();
  } else if (Main().选择框15.checked()) {
    PowerOff();
  }
}

void PassOver() {
  ++TheBatch().line.nextLinkIndex;
  TakeNextLineLater();
}

// A line that names the folder of the links behind it, if there is a name.
void EnterSubfolder(TextView marker) {
  Batch& batch = TheBatch();
  const Text name = SafeName(CleanTitleForFileName(Piece(marker, kMarkerStart, kMarkerEnd)));
  if (!name.empty()) {
    batch.line.subfolderName = name;
    batch.line.positionInFolder = 0;
    if (CreateFolder(batch.line.batchPath + name)) {
      Main().标签1.SetText("子文件夹：《" + name + "》已创建成功！");
    }
  }
  PassOver();
}

void RefuseSite(const BatchLine& line, TextView site) {
  const Text reason = "暂时还不能下载" + Text(site) + "的商品！";
  Main().标签1.SetText("（" + line.progressLabel + "）" + reason);
  TheBatch().reasons.insert(reason);
  PassOver();
}

class MainWindowDisplay final : public ItemDisplay {
  void ShowStatus(TextView text) override { Main().标签1.SetText(text); }
  void ShowNotice(TextView text) override { Main().透明标签4.SetText(text); }
  void ShowProgress(int percent) override { Main().进度条1.SetPosition(percent); }
};

// However a downloader ends, the batch hears of it.
struct LineEnd {
  const BatchLine& line;
  LineOutcome outcome;
  ~LineEnd() { FinishLine(line, outcome); }
};

void StartDownloader(const BatchLine& line, Scraper scrape) {
  try {
    Worker::Start([line, scrape, stop = TheBatch().stop.get_token()] {
      const WindsDownWith wish(stop);
      MainWindowDisplay display;
      LineEnd end{line};
      ItemDownload item(line, display, end.outcome);
      scrape(item);
    });
  } catch (const std::system_error&) {  // the system gives no thread
    FinishLine(line, {.trouble = Trouble::kMissing});
  }
}

// What the history filter knows from now on. A link that left something out may come again.
void AddToHistory(const BatchLine& line) {
  const Text entry = FormatDateTime(Now()) + " " + NormaliseLink(line.boxLine) + "\r\n";
  AppendToPrivateFile(HistoryFile(), entry);
}

void RemoveFromBox(const BatchLine& line) {
  const Text finished = SameLinkKey(line.currentUrl);
  Main().编辑框4.Change([&](const Text& box) {
    std::vector<Text> lines = Split(box, "\r\n");
    std::erase_if(lines, [&](const Text& other) {
      return other == line.boxLine || SameLinkKey(other) == finished;
    });
    return Join(lines, "\r\n");
  });
}

}  // namespace

void UseRouter(Router router) { TheBatch().route = router; }

Text NormaliseLink(TextView line) {
  if (EndsWith(line, ".csv") && !Contains(line, "://")) return Trim(line);  // a file of the user
  Text link = Replace(Replace(line, "com//", "com/"), "cn//", "cn/");
  for (TextView blank : {"\r\n", "\r", "\n", "\t"}) link = Remove(link, blank);
  link = RemoveBlanks(link);
  if (Contains(link, Text(kVvicHost) + "/item/")) link = UpTo(link, "?");
  link = Replace(link, "https://", "http://", Letters::kAnyCase);
  return link.starts_with("http://") || Contains(link, kMarkerEnd) ? link : "http://" + link;
}

Text DropAlreadyDownloaded(TextView box) {
  const Text file = HistoryFile();
  if (!FileExists(file)) WritePrivateFile(file, {});
  std::set<Text> known;
  for (const Text& entry : Split(TextOfBytes(ReadFile(file)), "\r\n")) {
    const Text link = After(After(entry, " "), " ");  // behind date and time
    if (!link.empty()) known.insert(SameLinkKey(link));
  }
  std::vector<Text> lines = Split(Replace(box, "https", "http", Letters::kAnyCase), "\r\n");
  std::erase_if(lines, [&](const Text& line) {
    return !Contains(line, kMarkerEnd) && known.contains(SameLinkKey(line));
  });
  return Trim(Join(lines, "\r\n"));
}

void StartBatchDownload() {
  Batch& batch = TheBatch();
  MainWindow& window = Main();
  if (window.按钮2.text() != kBatchIdle) {
    window.按钮2.SetText(kBatchStopping);
    window.按钮2.SetEnabled(false);
    batch.stop.request_stop();
    return;
  }
  Text box = window.编辑框4.text();
  if (g_optHistoryFilter.on()) box = DropAlreadyDownloaded(box);
  batch.lines = LinksIn(box);
  window.编辑框4.SetText(Join(batch.lines, "\r\n"));
  if (!SomethingToDownload()) {
    return ShowMessage("您还未选择要下载的是主图、细节图、属性图、评论图或其他图片呢！？");
  }
  if (std::ranges::none_of(batch.lines, IsLink)) return ShowMessage("宝贝链接还未输入！");

  batch.links = static_cast<int>(std::ranges::count_if(
      batch.lines, [](const Text& line) { return !Contains(line, kMarkerEnd); }));
  batch.incomplete.clear();
  batch.reasons.clear();
  batch.line = BatchLine{.lineNumber = 0, .positionInFolder = 0, .nextLinkIndex = 1};
  g_csvPackText = Text();
  g_recordTable = Text();
  if (!MakeBatchFolder(batch.line, batch.links)) return;

  batch.stop = std::stop_source();
  window.按钮2.SetText(kBatchRunning);
  window.编辑框4.SetEnabled(false);
  TakeNextLineLater();
}

void DownloadDispatcher() {
  Batch& batch = TheBatch();
  BatchLine& line = batch.line;
  Main().时钟3.SetInterval(0);
  if (Main().按钮2.text() == kBatchStopping) return EndBatch("已停止下载！");
  if (line.nextLinkIndex > static_cast<int>(batch.lines.size())) return FinishBatch();
  if (!g_optKeepCache.on()) ClearVisitCookies();
  line.boxLine = batch.lines[line.nextLinkIndex - 1];
  line.currentUrl = NormaliseLink(line.boxLine);
  if (Contains(line.currentUrl, kMarkerEnd)) return EnterSubfolder(line.currentUrl);

  ++line.lineNumber;
  ++line.positionInFolder;
  line.progressLabel = NumberText(line.lineNumber) + "/" + NumberText(batch.links);
  line.lineNumberWidth = static_cast<int>(NumberText(batch.links).size());
  const Route route = batch.route ? batch.route(line.currentUrl) : Route{};
  if (!route.scrape) return RefuseSite(line, route.site);
  StartDownloader(line, route.scrape);
}

bool UrlBoxKeyDown(const Key& key) {
  const bool onlyCtrl = key.ctrl && !key.shift && !key.alt;
  if (onlyCtrl && key.code == 'A') {
    Main().编辑框4.SelectAll();
    return false;
  }
  if (onlyCtrl && key.code == 13) StartBatchDownload();
  return true;
}

void FinishLine(const BatchLine& line, const LineOutcome& outcome) {
  PostToWindowThread([line, outcome] {
    Batch& batch = TheBatch();
    const bool complete = outcome.trouble == Trouble::kNone;
    if (!complete) batch.incomplete.push_back(NumberText(line.lineNumber));
    if (!outcome.words.empty()) batch.reasons.insert(outcome.words);
    if (outcome.trouble == Trouble::kCannotWrite)
      batch.reasons.insert(TroubleText(outcome.trouble) + "！");
    if (complete && g_optHistoryFilter.on()) AddToHistory(line);
    if (complete && Main().选择框10.checked()) RemoveFromBox(line);
    ++batch.line.nextLinkIndex;
    Main().进度条1.SetPosition(0);
    TakeNextLineLater(outcome.pause);
  });
}

}  // namespace vantorel
