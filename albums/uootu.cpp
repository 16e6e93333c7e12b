// 有图: the albums of one user. The site's scripts make its pages, so the browser reads them.
#include <atomic>
#include <map>

#include "albums/paged_album_window.h"
#include "browser/ask_browser.h"
#include "item/addresses.h"
#include "toolkit/html.h"
#include "toolkit/json.h"
#include "toolkit/names.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

const Text kHost = "www.uootu.com";
constexpr TextView kPagerEntry = "ivu-page-item\"><a>", kOriginal = "data-original=\"";
constexpr TextView kEntry = "\"photos-item\"";
constexpr int kLastPage = 1000;
// Nothing on an album's page tells when its script has added the last picture.
constexpr auto kAlbumHeadStart = 4s;
// A list page may show its pager before its albums. One that has none yet is given a second try.
constexpr std::chrono::seconds kListHeadStarts[] = {3s, 10s};

Page Rendered(const PageRequest& request) {
  const auto page = AskBrowser(WantedPage::kRendered, request);
  return page ? Page{.text = *page} : Page{.trouble = Trouble::kTimeOver};
}

// The user's albums and their pager, without those that the page recommends beside them.
Text AlbumBlock(const Text& page) {
  const Text markup = RemoveElements(page, "<script", "</script>");
  for (const TextView marker : {" id=\"photos\"", " name=\"photos\""}) {
    if (Contains(markup, marker)) return InsideOf(markup, marker).value_or("");
  }
  return markup;
}

std::vector<Album> AlbumsIn(const Text& block, const Text& user) {
  constexpr TextView kLineBreak = "&#10;";
  std::vector<Album> albums;
  for (const Text& item : Pieces(block, kEntry)) {
    // The browser writes a line break in an attribute down as it is.
    Text title = Replace(GetTextBetween(item, "div title=\"", "\""), "\n", kLineBreak);
    if (Contains(title, kLineBreak)) {
      title = UpTo(title, kLineBreak) + " " + AfterLast(title, kLineBreak);
    }
    const Text link = GetTextBetween(item, "photos-item-link\" href=\"", "\"");
    if (link.empty()) continue;
    albums.push_back({.title = CleanTitleForFileName(title),
                      .key = WholeAddress(link, "https://" + kHost),
                      .owner = user,
                      .more = GetTextBetween(item, "<a title=\"", "\"")});
  }
  return albums;
}

int64_t LastPageNamed(const Text& block) {
  int64_t last = 0;
  for (const Text& number : Pieces(block, kPagerEntry, "</")) {
    last = std::max(last, IntegerOf(number));
  }
  return last;
}

Text UserName(const Text& page) {
  Text name;
  for (const TextView marker : {"name: '", "name\":\""}) {
    const size_t at = Find(page, marker);
    if (name.empty() && at != kNotFound) name = Json::Parse(page, at + marker.size() - 1).text();
  }
  return CleanTitleForFileName(name.empty() ? UpTo(TitleOf(page), " | ") : name);
}

Text Description(const Text& page) {
  constexpr Rewrite kBreaks[] = {{"</div>", "<br>"}, {"</p>", "<br>"}, {"??", " "}};
  const Text html = InsideOf(page, "title-content\"").value_or("");
  std::vector<Text> lines;
  for (const Text& line : Split(Rewritten(html, kBreaks), "<br>")) {
    lines.push_back(StripHtmlTags(line));
  }
  return Join(lines, "\r\n");
}

struct AlbumPictures {
  std::vector<Text> addresses;
  size_t markers = 0;  // they decide on the width of the numbers, repeated pictures too
};

AlbumPictures PicturesOn(const Text& page) {
  std::vector<Text> found = Pieces(page, kOriginal, "\"");
  const bool areOriginals = !found.empty();
  if (!areOriginals) {
    // "…/a.jpg-zMin?…" is the small form of "…/a.jpg".
    std::vector<Text> pieces = Split(page + " ", "zMin?");
    pieces.pop_back();
    for (const Text& piece : pieces) found.push_back(CutBetweenFromEnd(piece, "-", "\""));
  }
  // The browser writes an "&" in an attribute down as "&amp;".
  constexpr Rewrite kFetchable[] = {{".webp", ".jpg", Letters::kAnyCase}, {"&amp;", "&"}};
  AlbumPictures pictures{.markers = found.size()};
  std::set<Text> seen;
  for (const Text& written : found) {
    const Text address = Rewritten(written, kFetchable);
    if (address.empty() || (!areOriginals && !seen.insert(address).second)) continue;
    pictures.addresses.push_back(address);
  }
  return pictures;
}

struct UootuAlbumWindow final : AlbumWindow {
  PageChoice pages{this, "10"};
  CheckBox 选择框1{this, {362, kOptionsTop, 120, 26}, "导出描述文档", true};

  std::atomic<int> listed = 0;             // by the running listing
  Shared<std::map<Text, Text>> userNames;  // by id; the first album of a user names his folder

  UootuAlbumWindow()
      : AlbumWindow({.caption = "有图相册下载",
                     .prompt = "有图相册网址：",
                     .promptWidth = 98,
                     .listCaption = "获取相册",
                     .columns = {{"序号", 100}, {"分类标题", 200}, {"相册标题", 450}}}) {
    MakeJobs({&pages.单选框1, &pages.单选框2, &pages.编辑框2, &pages.编辑框3});
  }

  std::vector<Text> AlbumCells(const Album& album) override {
    return {NumberText(++listed), album.more, album.title};
  }

  // What is handed on is the user's id.
  std::optional<Text> AcceptAddress() override {
    const Text user = GetTextBetween(UpTo(TidyAddress("https://"), "?") + "/", kHost + "/", "/");
    if (IntegerOf(user) > 0) return user;
    状态条1.SetText("请输入正确的有图相册网址，如：https://" + kHost + "/12345678");
    return std::nullopt;
  }

  Page ListAlbums(const Text& user) override {
    const PageRange range = pages.单选框2.checked() ? TakePageRange(pages.编辑框2, pages.编辑框3)
                                                    : PageRange{1, kLastPage};
    listed = 0;
    // A page without albums looks like one whose albums are late, so none is taken for the end.
    PageWalk walk([](const Text&) { return false; }, ListingFailures());
    int64_t last = range.first;
    for (int number = range.first; number <= last && walk.goesOn(); ++number) {
      std::vector<Album> albums;
      const auto read = [&, headStart = std::begin(kListHeadStarts)]() mutable {
        Page page = Rendered({.url = "https://" + kHost + "/" + user + "/" + NumberText(number),
                              .until = kPagerEntry,
                              .headStart = *headStart++});
        const Text block = AlbumBlock(page.text);
        last = std::clamp<int64_t>(LastPageNamed(block), last, range.last);
        albums = AlbumsIn(block, user);
        return ListPage{std::move(page), KeysOf(albums, &Album::key), Due::kYes};
      };
      if (!walk.Takes(number, read)) continue;
      for (const Album& album : albums) AddAlbumRow(album);
      超级列表框1.ShowRow(超级列表框1.rowCount() - 1);
    }
    CompareListing(walk.pagesTaken(), last - range.first + 1, "页");
    return {};
  }

  void DownloadAlbum(DownloadRun& run, const Album& album, int) override {
    const Text id = IdAtEndOf(album.key);
    if (IntegerOf(id) < 1) return run.Fail(album.title, Trouble::kNotRecognised);
    const Page page = Rendered({.url = album.key, .headStart = kAlbumHeadStart});
    const AlbumPictures pictures = PicturesOn(page.text);
    if (pictures.addresses.empty()) return run.Fail(album.title, WhyNothingOn(page));

    const Text name = UserName(page.text);
    const Text user = userNames.Change([&](std::map<Text, Text>& names) {
      return names.try_emplace(album.owner, name.empty() ? id : name).first->second;
    });
    std::vector<Text> levels{"有图_" + user, CleanTitleForFileName(album.more),
                             JoinNames({id, album.title})};
    std::erase(levels, Text());  // an album may be in no category
    DownloadFolder folder = run.AlbumFolder(levels, id);
    if (选择框1.checked()) folder.SaveText(user + ".txt", Description(page.text));
    folder.Save(PicturesAt(pictures.addresses),
                {.fileName = PaddedNumbers(int64_t(pictures.markers) + 1), .bar = &进度条1});
  }
};

}  // namespace

void OpenUootuAlbums() { TheWindow<UootuAlbumWindow>().OpenModal(); }

}  // namespace vantorel
