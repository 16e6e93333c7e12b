// 新浪微博: the first pages of users' photo albums, which only those see who have logged in.
#include <algorithm>

#include "albums/album_pages.h"
#include "albums/download_log.h"
#include "browser/ask_browser.h"
#include "platform/dialogs.h"
#include "toolkit/dates.h"
#include "toolkit/search.h"
#include "tools/tool_job.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

const Text kHost = "weibo.com";
const Text kUserPages = kHost + "/p/";
const Text kExample = "https://" + kUserPages + "100505xxxxxxxxxx/photos";
constexpr WindowSize kSize{950, 600};
constexpr int kPicturesPerPage = 24;
constexpr TextView kNick = "onick']='", kTitleEnd = "的微博_微博";
constexpr TextView kLeadsOn = "location.replace(\"";

// The pictures stand in markup within the strings of scripts.
constexpr Rewrite kPlainMarkup[] = {
    {"\\"}, {"\"//", "\"http://"}, {" class=\"photo_pict\"", "", Letters::kAnyCase}};
constexpr Rewrite kFullSize[] = {{"thumb300", "large", Letters::kAnyCase},
                                 {"mw1024", "large", Letters::kAnyCase}};

std::vector<Text> PageIdsIn(const Text& lines) {
  std::vector<Text> ids;
  for (const Text& line : Split(lines, "\r\n")) {
    if (!Contains(line, kUserPages)) continue;
    ids.push_back(Trim(Piece(Replace(line, "?", "/"), kUserPages, "/")));
  }
  return ids;
}

// Nothing of a login or error page is handed on: it has pictures of its own. A user's page is
// neither, whatever words his nick puts into its title.
Page Read(const Text& address) {
  const Page page = ReadOnce(address, {.via = Via::kWebRequest});
  if (Contains(page.text, kLeadsOn)) return page;
  const bool isUserPage = ContainsAny(page.text, {kNick, kTitleEnd});
  const Trouble why = WhyNothingOn(isUserPage ? Page{.url = page.url} : page);
  return why == Trouble::kLoginNeeded || why == Trouble::kGone ? Page{.trouble = why} : page;
}

// The site may renew the login first, on a page whose script leads on to the album.
Page ReadPhotoPage(const Text& id) {
  const Page page = Read("https://" + kUserPages + id + "/photos");
  const Text next = GetTextBetween(page.text, kLeadsOn, "\"");
  return next.empty() ? page : Read(next);
}

Page ReadLaterPage(const Text& id, int number, const Text& sinceId) {
  return Read("https://" + kUserPages + "aj/album/loading?ajwvr=6&since_id=" + sinceId +
              "&page_id=" + id + "&page=" + NumberText(number) +
              "&ajax_call=1&__rnd=" + NumberText(GetUnixTimeNow(Precision::kMilliseconds)));
}

Text NickOn(const Text& page, const Text& id) {
  if (Contains(page, kNick)) return Piece(page, kNick, "'");
  if (!Contains(page, "<title>")) return id;
  return Remove(GetTextBetween(page, "<title>", "</title>"), kTitleEnd);
}

std::vector<PictureToSave> NewPicturesOn(const Text& markup, std::set<Text>& seen) {
  std::vector<PictureToSave> pictures;
  for (const Text& thumbnail : Pieces(markup, "img src=\"http://", "\"")) {
    const Text address = UpTo(Rewritten("http://" + thumbnail, kFullSize), "?");
    if (seen.insert(address).second) pictures.push_back({address, AfterLast(address, "/")});
  }
  return pictures;
}

struct WeiboAlbumWindow final : Window {
  // clang-format off
  Label       标签1{this, {12, 12, 100, 28}, "微博相册首页："};
  EditBox     编辑框1{this, {112, 12, 676, 110}, Lines::kMany};  // an address a line
  Label       透明标签1{this, {112, 126, 676, 22}, kExample + " （一行一个网址）"};
  Label       标签2{this, {800, 12, 58, 28}, "下载前："};
  EditBox     编辑框2{this, {858, 12, 56, 28}, "3"};             // pages of each
  Label       标签3{this, {920, 12, 18, 28}, "页"};
  Button      按钮1{this, {800, 72, 138, 50}, "下载相册"};
  DownloadLog log{this, kSize, 156, "请先用IE浏览器登录微博，再下载。"};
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
    if (!StartsWith(lines, "http", Letters::kAnyCase)) lines = "http://" + lines;
    编辑框1.SetText(lines);
    const int pages = TakeCount(编辑框2);
    const std::vector<Text> ids = PageIdsIn(lines);
    if (ids.empty()) {
      return ShowMessage("请输入正确的新浪微博相册地址！\r\n\r\n如：" + kExample, {}, this);
    }
    download.Start([=, this] { DownloadAll(ids, pages); });
  }

  void DownloadAll(const std::vector<Text>& ids, int pages) {
    DownloadRun run(&log.lines);
    run.LogStart();
    log.bar.SetPosition(0);
    log.status.SetText("正在检查登录……未登录或登录已过期时，请在弹出的窗口中登录微博");
    if (!AskBrowser(WantedPage::kWeiboHome, {.url = "https://" + kHost + "/"})) {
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
    log.status.SetText(run.ClosingText("已全部下载完毕，"));
  }

  void DownloadWeiboAlbum(DownloadRun& run, const Text& id, int pages) {
    Page page = ReadPhotoPage(id);
    const Text nick = NickOn(page.text, id);
    DownloadFolder folder = run.AlbumFolder({"新浪微博（" + nick + "）的相册"}, kUserPages + id);
    const auto logPicture = [&](const SavedPicture& picture, const Text& name) {
      run.Log(name + ResultWords(picture));
      log.bar.Advance();
    };

    std::set<Text> seen;
    Text sinceId;  // where the next page begins; without one the site starts over
    std::set<Text> sinceIds{sinceId};
    for (int number = 1; number <= pages; ++number) {
      log.SayProgress(number, pages);
      if (number > 1) page = ReadLaterPage(id, number, sinceId);
      const Text markup = Rewritten(page.text, kPlainMarkup);
      const std::vector<PictureToSave> pictures = NewPicturesOn(markup, seen);
      folder.Save(pictures, {.fileName = OwnNames(), .saved = logPicture});

      sinceId = GetTextBetween(markup, "since_id=", "\"");
      const bool leadsFurther = sinceIds.insert(sinceId).second;
      if (!pictures.empty() || leadsFurther) continue;
      if (page.failed() && !seen.empty()) {
        folder.Fail(nick + " 第 " + NumberText(number) + " 页", page.trouble);
      }
      break;
    }
    if (seen.empty()) folder.Fail(nick, WhyNothingOn(page));
  }
};

}  // namespace

void OpenWeiboAlbums() { TheWindow<WeiboAlbumWindow>().OpenModal(); }

}  // namespace vantorel
