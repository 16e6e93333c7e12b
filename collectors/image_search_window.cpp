// "搜索图片下载": the pictures that three sites find for one keyword, all into one folder.
#include <algorithm>
#include <atomic>

#include "collectors/picture_searches.h"
#include "fetch/second_try.h"
#include "pictures/picture_files.h"
#include "platform/dialogs.h"
#include "platform/web_requests.h"
#include "shell/menu.h"
#include "toolkit/records.h"
#include "toolkit/search.h"
#include "tools/tool_boxes.h"
#include "tools/tool_job.h"

namespace vantorel {
namespace {

constexpr int kHighestFirstPage = 2000, kHighestLastPage = 60;
constexpr int kFullBar = 10000;
constexpr int kTriesForAPicture = 3;
constexpr std::chrono::milliseconds kPauseBetweenPages{1500};  // Baidu turns faster readers away

int TakePage(EditBox& box, int highest) {
  const double number = NumberOf(box.text());
  if (number < 1) box.SetText("1");
  if (number > highest) box.SetText(NumberText(highest));
  return int(IntegerOf(box.text()));
}

// 100000 to 999999.
Text RandomSuffix() { return NumberText(RandomInRange(1, 9)) + MakeRandomDigits(5); }

// Saves the first picture of each title, or the next one where that doesn't arrive. In later runs
// the same picture stands for its title, so that none is added when the sites give another order.
class OnePerTitle {
 public:
  explicit OnePerTitle(const Text& folder) : record_(folder) {}

  void SaveFirsts(std::vector<FoundPicture> found, DownloadFolder& folder, const Saving& how) {
    while (!found.empty()) {
      std::vector<Text> titles;
      std::vector<PictureToSave> firsts;
      std::erase_if(found, [&](const FoundPicture& picture) {
        const Text title = picture.title.empty() ? picture.address : picture.title;
        if (done_.contains(title)) return true;
        if (std::ranges::count(titles, title) > 0) return false;
        const Text earlier = tried_.insert(title).second ? record_.WordsOn(title) : Text();
        titles.push_back(title);
        firsts.push_back(picture);
        if (!earlier.empty()) firsts.back() = {UpTo(earlier, " "), After(earlier, " ")};
        return true;
      });
      for (const SavedPicture& saved : folder.Save(firsts, how)) {
        const size_t place = size_t(saved.position) - 1;
        if (!saved.isThere()) continue;
        done_.insert(titles[place]);
        record_.NoteWords(titles[place], firsts[place].address + " " + firsts[place].name);
      }
    }
  }

 private:
  FolderRecord record_;
  std::set<Text> tried_, done_;  // titles of this run
};

struct ImageSearchWindow final : Window {
  // clang-format off
  Label       标签1  {this, {12, 19, 84, 18}, "图片关键词："};
  EditBox     编辑框1{this, {98, 14, 530, 28}};
  Button      按钮1  {this, {644, 14, 144, 64}, "搜索并下图"};
  Label       标签3  {this, {12, 55, 84, 18}, "下载第："};
  EditBox     编辑框4{this, {98, 50, 56, 28}, "1"};
  Label       标签2  {this, {164, 55, 30, 18}, "到："};
  EditBox     编辑框2{this, {196, 50, 56, 28}, "5"};
  Label       标签6  {this, {260, 55, 16, 18}, "页"};
  CheckBox    选择框1{this, {304, 53, 120, 22}, "过滤重复名称"};  // one picture a title, without a random suffix
  Button      按钮5  {this, {528, 49, 100, 30}, "打开文件夹"};
  Label       标签4  {this, {12, 90, 84, 18}, "下图记录："};
  Label       标签5  {this, {98, 90, 240, 18}};                    // the count
  EditBox     编辑框3{this, {2, 114, 795, 400}, Lines::kMany};     // the log
  ProgressBar 进度条1{this, {2, 520, 795, 14}, kFullBar};          // pages
  // clang-format on
  ToolJob download{this, {.disabled = {&按钮1}}};
  std::atomic<int> savedSinceOpening;

  ImageSearchWindow() : Window("搜图下载", {800, 540}, Border::kResizable, {720, 320}) {
    Grow(kWidens, {&编辑框1});
    Grow(kMovesRight, {&按钮1, &按钮5});
    Grow(kWidens | kHeightens, {&编辑框3});
    Grow(kWidens | kMovesDown, {&进度条1});

    onCreated = [this] { savedSinceOpening = 0; };
    编辑框4.onLeave = [this] { TakePage(编辑框4, kHighestFirstPage); };
    编辑框2.onLeave = [this] { TakePage(编辑框2, kHighestLastPage); };
    按钮1.onClick = [this] { StartImageSearch(); };
    按钮5.onClick = OpenSaveFolder;
  }

  void StartImageSearch() {
    const PageRange pages{TakePage(编辑框4, kHighestFirstPage),
                          TakePage(编辑框2, kHighestLastPage)};
    if (pages.count() < 1) return ShowMessage("开始页不能大于结束页！", "Halvecor提醒您：", this);
    download.Start(
        [this, pages, keyword = 编辑框1.text()] { DownloadSearchImages(keyword, pages); });
  }

  void DownloadSearchImages(const Text& keyword, PageRange pages) {
    const DocumentsAreReadTwice overBadLines;
    DownloadRun run(&编辑框3);
    DownloadFolder folder = run.CommonFolder({Trim(keyword) + "_搜图"});
    OnePerTitle titles(folder.path());
    const Saving how{
        .fileName = [this](const PictureToSave& picture, int) { return FileNameOf(picture); },
        .request = [](const Text& address) { return WinHttpRequest(address); },
        .tries = kTriesForAPicture,
        .mustDecode = true,
        .freesNames = 选择框1.checked(),
        .saved = [&](const SavedPicture& picture, const Text& name) { Tell(run, picture, name); }};
    for (int page = pages.first; page <= pages.last; ++page) {
      if (page > pages.first) Pause(kPauseBetweenPages);
      进度条1.SetPosition((page - pages.first + 1) * kFullBar / pages.count());
      for (const auto search : {SearchBaiduPictures, Search58picPictures, SearchSogouPictures}) {
        const std::vector<FoundPicture> found = search(run, keyword, page);
        if (选择框1.checked()) {
          titles.SaveFirsts(found, folder, how);
        } else {
          folder.Save({found.begin(), found.end()}, how);
        }
      }
    }
    run.Log(run.ClosingText());
  }

  Text FileNameOf(const PictureToSave& picture) const {
    const Text suffix = 选择框1.checked() ? Text() : RandomSuffix();
    return picture.name + suffix + GetImageExtension(picture.address);
  }

  void Tell(DownloadRun& run, const SavedPicture& picture, const Text& fileName) {
    const Text title = fileName.substr(0, FindLast(fileName, "."));
    run.Log("【" + title + "】" + picture.address + ResultWords(picture));
    if (picture.isNew()) 标签5.SetText("已下图： " + NumberText(++savedSinceOpening) + " 张");
  }
};

}  // namespace

void OpenImageSearch() { TheWindow<ImageSearchWindow>().Open(); }

}  // namespace vantorel
