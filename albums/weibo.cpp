// 新浪微博: the newest pictures of users, as many pages of them as are wanted.
#include <algorithm>

#include "albums/album_pages.h"
#include "albums/download_log.h"
#include "albums/weibo_photos.h"
#include "browser/ask_browser.h"
#include "platform/dialogs.h"
#include "toolkit/links.h"
#include "toolkit/search.h"
#include "tools/tool_job.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

const Text kExample = "https://" + kWeiboHost + "/u/xxxxxxxxxx";
constexpr WindowSize kSize{950, 600};
constexpr int kPicturesPerPage = 24;

bool IsWeiboAddress(const Text& line) { return !WeiboPageId(line).empty(); }

struct WeiboAlbumWindow final : Window {
  // clang-format off
  Label       标签1{this, {12, 12, 100, 28}, "微博相册首页："};
  EditBox     编辑框1{this, {112, 12, 676, 110}, Lines::kMany};  // an address a line
  Label       透明标签1{this, {112, 126, 676, 22}, kExample + " （一行一个网址）"};
  Label       标签2{this, {800, 12, 58, 28}, "下载前："};
  EditBox     编辑框2{this, {858, 12, 56, 28}, "3"};             // pages of each
  Label       标签3{this, {920, 12, 18, 28}, "页"};
  Button      按钮1{this, {800, 72, 138, 50}, "下载相册"};
  DownloadLog log{this, kSize, 156, "需要登录时会弹出微博的登录窗口。"};
  // clang-format on
  ToolJob download{this,
                   {.disabled = {&编辑框1, &编辑框2, &按钮1}, .captions = {{&按钮1, "正在下图"}}}};

  WeiboAlbumWindow() : Window("新浪微博相册下图", kSize, Border::kResizable, {720, 400}) {
    Grow(kWidens, {&编辑框1, &透明标签1});
    Grow(kMovesRight, {&标签2, &编辑框2, &标签3, &按钮1});
    按钮1.onClick = [this] { StartWeiboAlbumDownload(); };
  }

  void StartWeiboAlbumDownload() {
    Text lines = Trim(编辑框1.text());
    const bool hasScheme = StartsWith(lines, "http", Letters::kAnyCase);
    if (!hasScheme && HoldsLink(UpTo(lines, "\r\n"))) lines = "http://" + lines;
    编辑框1.SetText(lines);
    const int pages = TakeCount(编辑框2);
    const std::vector<Text> addresses = LinkLines(lines);
    if (std::ranges::none_of(addresses, IsWeiboAddress)) {
      return ShowMessage("请输入正确的新浪微博相册地址！\r\n\r\n如：" + kExample, {}, this);
    }
    download.Start([=, this] { DownloadAll(addresses, pages); });
  }

  void DownloadAll(const std::vector<Text>& addresses, int pages) {
    DownloadRun run(&log.lines);
    run.LogStart();
    std::vector<Text> ids = run.Served(addresses, IsWeiboAddress);
    std::ranges::transform(ids, ids.begin(), WeiboPageId);
    log.bar.SetPosition(0);
    isLoginAsked_ = false;
    // A user's own page may be open to visitors, the photo pages of earlier years are not.
    if (!std::ranges::all_of(ids, IsWeiboUser) && !AskForLogin()) {
      constexpr TextView kNoLogin = "未登录微博或登录已过期，请登录后再下载。";
      run.Log(kNoLogin);
      return log.status.SetText(kNoLogin);
    }
    const int64_t estimate = int64_t(ids.size()) * pages * kPicturesPerPage;
    log.bar.SetMaximum(int(std::min<int64_t>(estimate, INT32_MAX)));
    for (const Text& id : ids) {
      DownloadWeiboAlbum(run, id, pages);
      Pause(1s);
    }
    run.LogEnd();
    log.bar.SetPosition(log.bar.maximum());
    log.status.SetText(
        run.ClosingText(run.counts().foundNothing() ? "这些用户没有图片，" : "已全部下载完毕，"));
  }

  bool AskForLogin() {
    isLoginAsked_ = true;
    log.status.SetText("正在检查登录……未登录或登录已过期时，请在弹出的窗口中登录微博");
    return AskBrowser(WantedPage::kWeiboHome, {.url = "https://" + kWeiboHost + "/"}).has_value();
  }

  std::pair<WeiboPhotos, WeiboReader> ReadFirstPhotos(const Text& id) {
    auto first = FirstWeiboPhotos(id);
    if (first.first.page.trouble != Trouble::kLoginNeeded || isLoginAsked_) return first;
    // Read again also when the user has closed the window: it may not have noticed his login.
    AskForLogin();
    return FirstWeiboPhotos(id);
  }

  void DownloadWeiboAlbum(DownloadRun& run, const Text& id, int pages) {
    auto [photos, read] = ReadFirstPhotos(id);
    const Text nick = photos.nick;
    DownloadFolder folder =
        run.AlbumFolder({"新浪微博（" + nick + "）的相册"}, kWeiboHost + "/p/" + id);
    const Saving how{.fileName = OwnNames(),
                     .request = RequestsFrom("https://" + kWeiboHost + "/"),
                     .saved = [&](const SavedPicture& picture, const Text& name) {
                       run.Log(name + ResultWords(picture));
                       log.bar.Advance();
                     }};

    const auto isKnown = [](const Text&) { return true; };
    PageWalk walk(isKnown, FailuresOf(nick, folder), PageWalk::kChain);
    std::set<Text> seen;
    std::optional<Text> next = Text();
    for (int number = 1; number <= pages && next && walk.goesOn(); ++number) {
      log.SayProgress(number, pages);
      bool isRead = number == 1;
      const auto readPage = [&] {
        if (!std::exchange(isRead, false)) photos = read(number, *next);
        return ListPage{photos.page, photos.addresses, photos.due};
      };
      const bool isTaken = walk.Takes(number, readPage);
      if (isTaken) {
        std::vector<PictureToSave> pictures;
        for (const Text& address : photos.addresses) {
          if (seen.insert(address).second) pictures.push_back({address, AfterLast(address, "/")});
        }
        folder.Save(pictures, how);
      }
      const bool leadsOn = isTaken || !photos.next.value_or(Text()).empty();
      next = leadsOn && walk.goesOn() ? photos.next : std::nullopt;
      if (!next) {
        folder.CompareCount(nick, photos.found, photos.count);
        next = photos.nextAlbum;
        walk.BeginAnother();
      }
    }
  }

  bool isLoginAsked_ = false;  // in this run; the user may be away
};

}  // namespace

void OpenWeiboAlbums() { TheWindow<WeiboAlbumWindow>().OpenModal(); }

}  // namespace vantorel
