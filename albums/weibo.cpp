// 新浪微博: the first pages of users' photo albums, which only those see who have logged in.
#include <algorithm>

#include "albums/album_pages.h"
#include "albums/download_log.h"
#include "browser/ask_browser.h"
#include "platform/dialogs.h"
#include "toolkit/dates.h"
#include "toolkit/json.h"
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

Page Read(const Text& address) { return ReadOnce(address, {.via = Via::kWebRequest}); }

// A login or a notice has pictures of its own, so only a page that is known is searched for any.
bool IsAlbumPage(const Text& page) {
  return ContainsAny(page, {kNick, kTitleEnd, "photo_pict", "thumb300", "mw1024", "since_id="});
}

// A later page is markup in JSON. Behind the last one that is empty: {"code":"100000","data":""}.
bool IsLaterPage(const Text& reply) {
  const Json json = Json::Parse(reply);
  const bool isOnlyMarkup = json.members().size() == 1 && json["data"];
  return IsAlbumPage(reply) || isOnlyMarkup || IsOrderlyJson(reply);
}

// The site may renew the login first, on a page whose script leads on to the album.
Page ReadPhotoPage(const Text& id) {
  const Page page = Read("https://" + kUserPages + id + "/photos");
  const Text next = GetTextBetween(page.text, kLeadsOn, "\"");
  return Known(next.empty() ? page : Read(next), IsAlbumPage);
}

Page ReadLaterPage(const Text& id, int number, const Text& sinceId) {
  return Known(Read("https://" + kUserPages + "aj/album/loading?ajwvr=6&since_id=" + sinceId +
                    "&page_id=" + id + "&page=" + NumberText(number) +
                    "&ajax_call=1&__rnd=" + NumberText(GetUnixTimeNow(Precision::kMilliseconds))),
               IsLaterPage);
}

Text NickOn(const Text& page, const Text& id) {
  if (Contains(page, kNick)) return Piece(page, kNick, "'");
  if (!Contains(page, "<title>")) return id;
  return Remove(GetTextBetween(page, "<title>", "</title>"), kTitleEnd);
}

std::vector<Text> AddressesOn(const Text& markup) {
  std::vector<Text> addresses;
  for (const Text& thumbnail : Pieces(markup, "img src=\"http://", "\"")) {
    addresses.push_back(UpTo(Rewritten("http://" + thumbnail, kFullSize), "?"));
  }
  return addresses;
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

    PageWalk walk(IsLaterPage, FailuresOf(nick, folder));
    std::set<Text> seen;
    Text sinceId;  // where the next page begins; without one the site starts over
    for (int number = 1; number <= pages; ++number) {
      log.SayProgress(number, pages);
      if (number > 1) page = ReadLaterPage(id, number, sinceId);
      const Due due = sinceId.empty() ? Due::kUnknown : Due::kYes;
      const Text markup = Rewritten(page.text, kPlainMarkup);
      std::vector<Text> keys = AddressesOn(markup);
      std::vector<PictureToSave> pictures;
      for (const Text& address : keys) {
        if (seen.insert(address).second) pictures.push_back({address, AfterLast(address, "/")});
      }
      sinceId = GetTextBetween(markup, "since_id=", "\"");
      if (!sinceId.empty()) keys.push_back(sinceId);  // a page without pictures may lead further
      if (!walk.Takes(number, page, keys, due)) break;
      folder.Save(pictures, {.fileName = OwnNames(), .saved = logPicture});
    }
    if (seen.empty() && !walk.lostAny()) folder.Fail(nick, Trouble::kNotRecognised);
  }
};

}  // namespace

void OpenWeiboAlbums() { TheWindow<WeiboAlbumWindow>().OpenModal(); }

}  // namespace vantorel
