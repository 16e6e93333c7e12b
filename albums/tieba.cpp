// 百度贴吧: the pictures and videos of threads, page by page.
#include <algorithm>

#include "albums/album_pages.h"
#include "albums/download_log.h"
#include "albums/tieba_thread.h"
#include "fetch/media.h"
#include "fetch/page_reader.h"
#include "pictures/picture_files.h"
#include "platform/dialogs.h"
#include "platform/system.h"
#include "shell/main_window.h"
#include "shell/menu.h"
#include "toolkit/dates.h"
#include "toolkit/escapes.h"
#include "toolkit/links.h"
#include "toolkit/names.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"
#include "tools/download_run.h"
#include "tools/tool_boxes.h"
#include "tools/tool_job.h"

namespace vantorel {
namespace {

const Text kExampleList = "https://" + kTiebaHost + "/f?kw=摄影&ie=utf-8&pn=50";
const Text kForumDirectory = "https://" + kTiebaHost + "/f/index/forumclass";
const Text kBaseFolder = "贴吧";
constexpr TextView kLinkFile = "tburl.txt";
constexpr Rewrite kPlainTitle[] = {{"【图片】"}, {"【视频】"}, {"_百度贴吧"}};

// A forum's name that was typed in Chinese would go out in GBK, whatever the address announces.
Text WithForumEncoded(const Text& list) {
  const Text forum = Piece(list, "kw=", "&");
  if (!Contains(list, "ie=utf-8", Letters::kAnyCase) || Contains(forum, "%")) return list;
  return Replace(list, "kw=" + forum,
                 "kw=" + UrlEncodeText(forum, {.keepSafe = true, .utf8 = true}));
}

// The same for all pages of a thread, so that they share a folder.
Text ThreadKey(const Text& address) {
  return Contains(address, "/p/") ? UpToQuery(address) : address;
}

// Empty for what is no thread. The site has other hosts too, such as dq.tieba.com, and on the phone
// a thread is "…/mo/q/pb?kz=12&pn=2".
Text ThreadAddress(const Text& line) {
  const Text address = HttpLink(WithoutTitle(Trim(line)));
  if (!ContainsAny(GetUrlHost(address), {"tieba", "wapp.baidu.com", "bdimg.com"})) return {};
  const Text ofPhone = StepBehind(address, "kz="), page = StepBehind(address, "pn=");
  const Text path = ofPhone.empty() ? GetUrlPath(address)
                                    : "/p/" + ofPhone + (page.empty() ? Text() : "?pn=" + page);
  return IntegerOf(StepBehind(path, "/p/")) > 0 ? "http://" + kTiebaHost + path : Text();
}
bool IsThread(const Text& line) { return !ThreadAddress(line).empty(); }

Text UrlLastSegment(const Text& address) { return AfterLast(UpToQuery(address), "/"); }

struct TiebaImageWindow final : Window {
  // clang-format off
  Label       透明标签1{this, {12, 12, 230, 28}, "贴吧网址：（一行一个贴子网址）"};
  Label       超级链接框1{this, {404, 12, 64, 28}, "贴吧大全"};
  CheckBox    选择框4{this, {484, 12, 112, 28}, "自动粘贴网址"};
  Button      按钮3{this, {604, 11, 138, 30}, "批量获取贴吧贴子"};
  Button      按钮12{this, {750, 11, 98, 30}, "清空网址"};
  EditBox     编辑框1{this, {12, 48, 836, 190}, Lines::kMany};  // a thread a line

  Label       透明标签2{this, {12, 250, 72, 26}, "下载范围："};
  RadioBox    单选框1{this, {84, 250, 100, 26}, "网址所在页", true};
  RadioBox    单选框2{this, {196, 250, 122, 26}, "指定页码从第："};
  EditBox     编辑框2{this, {318, 250, 48, 26}, "1"};  // first page
  Label       透明标签3{this, {372, 250, 66, 26}, "页 到 第："};
  EditBox     编辑框3{this, {438, 250, 48, 26}, "3"};  // last page
  Label       透明标签4{this, {492, 250, 20, 26}, "页"};
  CheckBox    选择框1{this, {84, 282, 100, 26}, "下载原图", true};
  CheckBox    选择框2{this, {196, 282, 114, 26}, "同时下载视频"};
  CheckBox    选择框3{this, {318, 282, 100, 26}, "分类保存", true};
  Button      按钮1{this, {710, 250, 138, 58}, "开始下载"};

  Label       透明标签5{this, {12, 318, 72, 24}, "下载状态："};
  Label       透明标签6{this, {84, 318, 764, 24}, "", Overflow::kElided};
  ProgressBar 进度条1{this, {12, 346, 836, 16}};                 // threads
  EditBox     编辑框4{this, {12, 370, 836, 186}, Lines::kMany};  // the log
  ProgressBar 进度条2{this, {12, 571, 728, 16}};                 // pictures or videos of a page
  Button      按钮2{this, {750, 564, 98, 30}, "打开文件夹"};
  // clang-format on
  ClipboardCapture capture{this, &选择框4, &编辑框1, kTiebaHost};
  ToolJob collecting{this, {.disabled = {&按钮3}}};
  ToolJob download{this, {.stop = {&按钮1, "停止下载", "正在停止"}}};

  TiebaImageWindow() : Window("百度贴吧图片下载", {860, 604}, Border::kResizable, {720, 490}) {
    Grow(kMovesRight, {&超级链接框1, &选择框4, &按钮3, &按钮12, &按钮1});
    Grow(kWidens, {&编辑框1, &透明标签6, &进度条1});
    Grow(kWidens | kHeightens, {&编辑框4});
    Grow(kMovesDown | kWidens, {&进度条2});
    Grow(kMovesDown | kMovesRight, {&按钮2});

    onCreated = [this] {
      LoadBox(编辑框1, kLinkFile);
      编辑框1.Focus();
    };
    编辑框1.onChange = [this] { SaveBox(编辑框1, kLinkFile); };
    超级链接框1.onClick = [] { OpenAddress(kForumDirectory); };
    按钮12.onClick = [this] { 编辑框1.Empty(); };
    按钮3.onClick = [this] { collecting.Start([this] { CollectTiebaThreadLinks(); }); };
    按钮2.onClick = OpenSaveFolder;
    按钮1.onClick = [this] { StartOrStop(); };
  }

  void CollectTiebaThreadLinks() {
    const Text list =
        Trim(AskForText("请输入百度贴吧列表页网址：", "贴吧网址：", kExampleList, this));
    if (list.empty()) return;
    const Page page = ReadOnce(WithForumEncoded(list));
    const std::vector<Text> threads =
        CutAllBetween(page.text, "\"/p/", "\"", {.prefix = "http://" + kTiebaHost + "/p/"});
    if (threads.empty()) throw JobFailure("没有获取到贴子：" + TroubleText(WhyNothingOn(page)));
    编辑框1.Change([found = Join(threads, "\r\n")](const Text& box) {
      return TidyLinks(box + "\r\n" + found);
    });
  }

  void StartOrStop() {
    if (download.running()) return download.WindDown();
    if (编辑框1.text().empty()) return;
    const std::vector<Text> lines = TakeLines(编辑框1);
    if (std::ranges::none_of(lines, IsThread)) {
      return 透明标签6.SetText("没有贴子网址，如：https://" + kTiebaHost + "/p/XXXXXXXX");
    }
    download.Start([this, lines] { DownloadTiebaImages(lines); });
  }

  void DownloadTiebaImages(const std::vector<Text>& lines) {
    DownloadRun run(&编辑框4);
    const std::vector<Text> threads = run.Served(lines, IsThread);
    进度条1.SetMaximum(int(threads.size()));
    for (size_t i = 0; i < threads.size() && !WindingDown(); ++i) {
      进度条1.SetPosition(int(i) + 1);
      透明标签6.SetText(WhichOfAll(i + 1, threads.size()));
      DownloadThread(run, ThreadAddress(threads[i]));
    }
    透明标签6.SetText(run.ClosingText(
        run.counts().foundNothing() ? "这些页面上没有图片，" : "已下载完成，", "已停止下载，"));
  }

  void DownloadThread(DownloadRun& run, const Text& thread) {
    LogWithTime(run, "开始下载：" + thread);
    const int failuresBefore = run.counts().failures();
    const bool hasRange = 单选框2.checked();
    const PageRange range = hasRange ? TakePageRange(编辑框2, 编辑框3) : PageRange();
    const Text base = hasRange ? UpToQuery(thread) : thread;

    const auto addressOf = [&](int page) {
      return page > 1 ? base + "?pn=" + NumberText(page) : base;
    };
    Text address = base;
    TiebaThread reader(选择框1.checked());
    const auto isKnown = [](const Text&) { return true; };
    PageWalk walk(isKnown, [&](int lost, Trouble why) { run.Fail(addressOf(lost), why); });
    std::vector<Text> firstFiles, lastFiles;
    int64_t pages = 0;  // that the thread has
    int number = range.first;
    const auto hasMore = [&] {
      return number == range.first || number <= std::min<int64_t>(pages, range.last);
    };
    for (; hasMore() && walk.goesOn(); ++number) {
      address = addressOf(number);
      TiebaPage page;
      // A page may hold only words, or only pictures that were posted before. So its number is its
      // key, unless it has just the files of the first page or of the one before it.
      const auto read = [&] {
        page = reader.Read(address);
        LogWithTime(run, "共获得：" + NumberText(page.pictures.size()) + " 张图片");
        std::vector<Text> files = page.pictures;
        files.insert(files.end(), page.videos.begin(), page.videos.end());
        const bool isAgain =
            (!files.empty() && files == firstFiles) || (files.size() > 1 && files == lastFiles);
        if (number == range.first) firstFiles = files;
        if (!isAgain) lastFiles = files;
        ListPage list{.page = page.page, .due = Due::kCounted};
        if (!page.page.failed() && page.hasPosts) {
          list.keys = {NumberText(isAgain ? range.first : number)};
        }
        return list;
      };
      const bool isTaken = walk.Takes(number, read);
      pages = std::max(pages, page.pages);
      if (!isTaken) continue;
      SavePage(run, page, address, number);
    }
    const int64_t wanted = std::min<int64_t>(pages, range.last) - range.first + 1;
    if (!walk.lostAny()) {
      run.CommonFolder({kBaseFolder}).CompareCount(thread, walk.pagesTaken(), wanted, "页");
    }
    const TextView outcome = WindingDown()                              ? " 已停止"
                             : run.counts().failures() > failuresBefore ? " 有内容下载失败"
                                                                        : " 下载完成";
    LogWithTime(run, "链接：" + address + outcome);
  }

  void SavePage(DownloadRun& run, const TiebaPage& page, const Text& address, int number) {
    const bool isSorted = 选择框3.checked();
    const Text title = CleanTitleForFileName(Rewritten(page.title, kPlainTitle));
    const Text key = ThreadKey(address) + (选择框1.checked() ? "" : "\t小图");
    DownloadFolder folder =
        isSorted ? run.AlbumFolder({kBaseFolder, title}, key) : run.CommonFolder({kBaseFolder});
    const auto nameOf = [&](const Text& file, size_t place, const Text& extension) {
      return isSorted ? NumberText(number) + "_" + NumberText(place) + extension
                      : UrlLastSegment(file);
    };
    const Saving how{.fileName =
                         [&](const PictureToSave& picture, int place) {
                           return nameOf(picture.address, size_t(place),
                                         GetImageExtension(picture.address));
                         },
                     .hasPasses = true,
                     // The list of a whole thread is more than the page in hand.
                     .goesOnAfterStop = page.pictureCount == 0,
                     .bar = &进度条2,
                     .saved =
                         [&](const SavedPicture& file, const Text& name) {
                           if (!file.isThere()) LogWithTime(run, name + ResultWords(file));
                         }};
    folder.Save(PicturesAt(page.pictures), how);
    folder.CompareCount(title, int64_t(page.pictures.size()), page.pictureCount);

    if (选择框2.checked()) {
      const std::vector<Text>& videos = page.videos;
      LogWithTime(run, "共获得：" + NumberText(videos.size()) + " 个视频");
      进度条2.SetMaximum(int(videos.size()));
      for (size_t i = 0; i < videos.size(); ++i) {
        进度条2.SetPosition(int(i) + 1);
        folder.SaveVideo(videos[i], nameOf(videos[i], i + 1, GetVideoExtension(videos[i])), how);
      }
    }
  }

  static void LogWithTime(DownloadRun& run, const Text& words) {
    run.Log(FormatDateTime(Now()) + " " + words);
  }
};

}  // namespace

void OpenTiebaImages() { TheWindow<TiebaImageWindow>().Open(&TheWindow<MainWindow>()); }

}  // namespace vantorel
