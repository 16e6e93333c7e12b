// POCO: the works with a run of ids, each into a folder of its own.
#include "albums/album_pages.h"
#include "albums/download_log.h"
#include "item/addresses.h"
#include "item/page_parts.h"
#include "platform/dialogs.h"
#include "platform/disk.h"
#include "toolkit/html.h"
#include "toolkit/names.h"
#include "toolkit/regex.h"
#include "toolkit/search.h"
#include "tools/tool_job.h"

namespace vantorel {
namespace {

const Text kWorksPage = "http://www.poco.cn/works/detail?works_id=";
constexpr TextView kTitle = "<h1>标题：", kPicture = "<img data-src=\"//";
constexpr WindowSize kSize{966, 660};
constexpr int kPictureTries = 5;
constexpr Rewrite kFullWidth[] = {{".jpg", "_W1920.jpg", Letters::kAnyCase},
                                  {".png", "_W1920.png", Letters::kAnyCase},
                                  {".gif", "_W1920.gif", Letters::kAnyCase}};

std::vector<PictureToSave> PicturesOn(const Text& page) {
  std::vector<PictureToSave> pictures;
  // Each may have attributes of its own in front of the address, such as its size.
  const bool isBare = Contains(MarkupOf(page), kPicture);
  for (const ListedTag& picture : TagsWith(page, isBare ? kPicture : "data-src")) {
    const Text address = AttributeOf(picture.tag, "data-src");
    if (Contains(address, "//")) pictures.push_back({Rewritten(WholeAddress(address), kFullWidth)});
  }
  return pictures;
}

// The site's own page for an id that has no works, or works without pictures.
bool SaysNoWorks(const Page& page) {
  const Trouble why = WhyNothingOn(page);
  if (why != Trouble::kNotRecognised) return why == Trouble::kGone;
  return Contains(TitleOf(page.text), "POCO", Letters::kAnyCase) ||
         ContainsAny(page.text, {kTitle, "不存在", "已删除", "被删除"});
}

// False when there are no such works.
bool DownloadWorks(DownloadRun& run, const Text& id) {
  Page page;
  std::vector<PictureToSave> pictures;
  const auto read = [&] {
    page = ReadOnce(kWorksPage + id, {.via = Via::kWebRequest});
    pictures = PicturesOn(page.text);
    return ListPage{page, KeysOf(pictures, &PictureToSave::address),
                    SaysNoWorks(page) ? Due::kNo : Due::kUnknown};
  };
  // They have a single page.
  PageWalk walk([](const Text& text) { return SaysNoWorks({text}); },
                [&](int, Trouble why) { run.Fail("相册ID " + id, why); });
  if (!walk.Takes(1, read)) return walk.lostAny();
  const size_t heading =
      std::min(Find(page.text, AsWrittenOn(page.text, kTitle)), page.text.size());
  const Text words = After(WordsIn(page.text.substr(heading), "<h1"), "：");
  const Text title = CleanTitleForFileName(words);
  DownloadFolder folder =
      run.AlbumFolder({JoinNames({title, NumberText(pictures.size()) + "P"})}, kWorksPage + id);
  const auto log = [&](const SavedPicture& picture, const Text& name) {
    run.Log(ShownPath(folder.path() + name) + ResultWords(picture));
  };
  folder.Save(pictures, {.tries = kPictureTries, .mustDecode = true, .saved = log});
  return true;
}

struct PocoAlbumWindow final : Window {
  // clang-format off
  Label       透明标签1{this, {12, 12, 150, 28}, "poco相册ID（开始数）："};
  EditBox     编辑框1{this, {162, 12, 160, 28}};       // the first id
  Label       透明标签2{this, {342, 12, 72, 28}, "下载数量："};
  EditBox     编辑框2{this, {414, 12, 60, 28}, "5"};   // how many ids
  Label       透明标签3{this, {480, 12, 24, 28}, "个"};
  Button      按钮1{this, {516, 11, 94, 30}, "立即下载"};
  Label       透明标签4{this, {12, 46, 600, 22}, "例：" + kWorksPage + "相册ID"};
  DownloadLog log{this, kSize, 76, "不存在的相册ID会自动跳过。"};
  // clang-format on
  ToolJob download{this, {.disabled = {&编辑框1, &编辑框2, &按钮1}}};

  PocoAlbumWindow() : Window("poco相册下载", kSize, Border::kResizable, {640, 360}) {
    按钮1.onClick = [this] { StartPocoDownload(); };
  }

  void StartPocoDownload() {
    const int count = TakeCount(编辑框2);
    // The id may stand in the address of the works: "…/works/detail_id12".
    const int64_t first =
        IntegerOf(FirstMatch(编辑框1.text(), R"((?:^\s*|works_id=|detail_id)(\d+))"));
    if (first < 1) {
      return ShowMessage("请输入正确的相册ID！如：" + kWorksPage + "12345678 只要输入：12345678",
                         "Halvecor提醒您：", this);
    }
    download.Start([=, this] { DownloadPocoWorks(uint64_t(first), count); });
  }

  void DownloadPocoWorks(uint64_t first, int count) {
    DownloadRun run(&log.lines);
    run.LogStart();
    log.bar.SetMaximum(count);
    bool foundAny = false;
    for (int i = 0; i < count; ++i) {
      log.bar.SetPosition(i + 1);
      log.SayProgress(i + 1, count);
      foundAny |= DownloadWorks(run, NumberText(first + uint64_t(i)));
    }
    run.LogEnd();
    log.status.SetText(foundAny ? run.ClosingText("全部下载完成！")
                                : "没有下载到图片：这些相册ID不存在，或页面上没有图片");
  }
};

}  // namespace

void OpenPocoAlbums() { TheWindow<PocoAlbumWindow>().OpenModal(); }

}  // namespace vantorel
