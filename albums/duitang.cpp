// 堆糖: gathers the links of a user's albums and articles, and downloads those in the link box.
#include <algorithm>

#include "albums/album_pages.h"
#include "albums/download_log.h"
#include "item/addresses.h"
#include "item/description.h"
#include "item/local_page.h"
#include "pictures/picture_files.h"
#include "platform/dialogs.h"
#include "platform/disk.h"
#include "shell/link_box.h"
#include "shell/menu.h"
#include "toolkit/dates.h"
#include "toolkit/desktop_link.h"
#include "toolkit/html.h"
#include "toolkit/json.h"
#include "toolkit/links.h"
#include "toolkit/names.h"
#include "tools/tool_job.h"

namespace vantorel {
namespace {

const Text kDomain = "duitang.com";
const Text kSite = "https://www." + kDomain;
// These serve both to build links and to recognise them, so the two cannot drift apart.
const Text kAlbums = "/atlas", kArticles = "/article";
const Text kBaseFolder = "堆糖";
// Stands in the width box at first, and returns there when a download finds less than 1 in it.
constexpr TextView kUsualWidth = "1000";
constexpr int kItemsPerPage = 10;
constexpr int kLeastItems = 500, kMostItems = 1'000'000;  // that a user is taken to have

Page Read(const Text& address, Encoding encoding = Encoding::kUtf8) {
  return ReadOnce(address, {.encoding = encoding, .via = Via::kWebRequest});
}

Text UserIdOn(const Text& home) {
  const Text id = GetTextBetween(home, "data-userid=\"", "\"");
  // The page is searched for the id in a link only when the attribute is missing.
  return id.empty() ? GetTextBetween(home, "href=\"/people/?user_id=", "\"") : id;
}

// Of "专辑" or "文章".
int64_t CountOn(const Text& home, const Text& kind) {
  // For "专辑" it reads the 12 of "专辑</span><u> 12 </u>". The upper limit also keeps the sum of both
  // counts within an int.
  return std::clamp<int64_t>(IntegerOf(GetTextBetween(home, kind + "</span><u> ", " </u>")), 0,
                             kMostItems);
}

// A page has items, or it says that there are none.
bool IsActivity(const Text& reply) {
  return Json::OfReply(reply).Find("resource_id") || IsOrderlyJson(reply);
}

// What it is about may be an object of its own within the item.
Text IdOfItem(const Json& item) { return item.Find("resource_id").text(); }
// The kind is part of the key, as an album and an article might share an id: "2 12" and "4 12" are
// different items.
Text KeyOfItem(const Json& item) { return item["type"].text() + " " + IdOfItem(item); }

// `start` is the place to go on from, which the reply before has named; the first call gets a
// timestamp.
Page ReadActivity(const Text& user, const Text& start) {
  return Known(Read(kSite + "/napi/vienna/useractivity/personal/?user_id=" + user +
                    "&start=" + start + "&limit=" + NumberText(kItemsPerPage)),
               IsActivity);
}

// "12" of "…/atlas/?id=12" and of "…/atlas?from=a&id=12"; empty for a link of another kind.
Text IdIn(const Text& link, const Text& kind) {
  // With each "?" turned into "&", the id is found whether it comes first or later: "/?id=12"
  // becomes "/&id=12". The "&" in the marker keeps "user_id=" from matching.
  return StepBehind(Replace(After(link, kDomain + kind), "?", "&"), "&id=");
}
bool IsDuitangLink(const Text& line) {
  return !IdIn(line, kAlbums).empty() || !IdIn(line, kArticles).empty();
}

DownloadFolder FolderOf(DownloadRun& run, const Text& user, const Text& kind, const Text& title,
                        const Text& id, const Text& width) {
  // Album 12 is handed over as "12" for the original pictures and as "12", a tab and "1000" for
  // that width, so the two downloads can be told apart.
  return run.AlbumFolder({kBaseFolder, CleanTitleForFileName(user), kind, title},
                         width.empty() ? id : id + "\t" + width);
}

Text PlainTitle(const Text& title) { return CleanTitleForFileName(Remove(title, " - 堆糖")); }

// Their list may have another name. One that is there and empty has no pictures.
std::vector<Json> PicturesOf(const Json& atlas) {
  // Asks whether the name is there at all, not whether it has entries. Otherwise an empty list
  // would send the search on to any other object that has a path.
  const bool hasBlogs = !atlas.ObjectsWith("blogs").empty();
  return hasBlogs ? atlas.Find("blogs").items() : atlas.ObjectsWith("path");
}

// Here and below, an empty width leaves the pictures as the site names them.
void DownloadAlbum(DownloadRun& run, const Text& link, const Text& width) {
  const Text id = IdIn(link, kAlbums);
  Json atlas;
  std::vector<Text> addresses;
  // Leaves the album and its addresses in the variables above, which are used once the walk has
  // taken the page.
  const auto read = [&] {
    Page page = Read(kSite + "/napi/vienna/atlas/detail/?atlas_id=" + id);
    const Json reply = Json::OfReply(page.text);
    // The album may stand under "data" or be the reply itself.
    atlas = reply["data"] ? reply["data"] : reply;
    // Without this, a second reading of the page would list its pictures twice.
    addresses.clear();
    for (const Json& picture : PicturesOf(atlas)) {
      // The ending goes first, so that the extension is sought in the plain name: "a.jpg_webp"
      // becomes "a.jpg".
      Text& address = addresses.emplace_back(Remove(picture.Find("path").text(), "_webp"));
      if (!width.empty()) {
        const Text extension = GetImageExtension(address);
        // At width 1000, "a.jpg" becomes "a.thumb.1000_0_c.jpg".
        address = Replace(address, extension, ".thumb." + width + "_0_c" + extension);
      }
    }
    return ListPage{std::move(page), addresses};
  };
  // It has a single page.
  PageWalk walk(HasListAt("data.blogs"), [&](int, Trouble why) { run.Fail(link, why); });
  // A lost page is reported through the function given to the walk, so nothing is left to do here
  // but leave.
  if (!walk.Takes(1, read)) return;
  FolderOf(run, atlas.Find("username").text(), "专辑", PlainTitle(atlas["desc"].text()), id, width)
      .Save(PicturesAt(addresses));
}

Text ArticleBody(const Text& page, const Text& width) {
  // The result is searched for pictures by `src="` and saved as a local page. Hence picture
  // addresses must stand in that attribute, and those that begin with "//" need a scheme, since a
  // page opened from disk has none to lend them.
  constexpr Rewrite kPlain[] = {
      {"data-img=", "src="}, {"src=\"//", "src=\"https://"}, {"_webp"}, {"</div>"}};
  Text body = Rewritten(GetTextBetween(page, "blog-content\">", "</article>"), kPlain);
  body = RemoveTags(body, "<div ");
  body = UpTo(body, "<p class=\"original-tip grey\">");
  // At width 1000, "a.600_0.jpg" becomes "a.1000_0.jpg"; an address without that part stays
  // unchanged.
  return width.empty() ? body : Replace(body, ".600_0.", "." + width + "_0.");
}

void DownloadArticle(DownloadRun& run, const Text& link, const Text& width) {
  const Text id = IdIn(link, kArticles);
  const Page page = ReadUntil(
      "blog-content", [&] { return Read(kSite + kArticles + "/?id=" + id); }, 3);
  const Text body = ArticleBody(page.text, width);
  // Checked before the folder is asked for, so an article without a body is only reported.
  if (body.empty()) return run.Fail(link, WhyNothingOn(page));
  const Text title = PlainTitle(GetTextBetween(page.text, "<title>", "</"));
  DownloadFolder folder =
      FolderOf(run, GetTextBetween(page.text, "data-author=\"", "\""), "文章", title, id, width);
  std::map<Text, Text> files;
  // The addresses come from the same body that is saved below, so the keys of the map match its
  // text exactly. A picture that did not arrive is left out of the map.
  for (const SavedPicture& picture : folder.Save(PicturesAt(Addresses(body, "src=\"")))) {
    if (picture.isThere()) files.emplace(picture.address, FileUrl(picture.path));
  }
  // Comes last, because the page needs the paths under which the pictures were saved.
  folder.SaveText(title + ".html", LocalPageFile(DescriptionPage(body).With(files)));
}

// Gathering and downloading share one job and therefore never run together. The job disables the
// boxes that it depends on, so the choice of kinds, which the worker reads in LinkOf, cannot be
// changed by the user halfway.
struct DuitangWindow final : Window {
  // clang-format off
  Label       透明标签1{this, {12, 12, 86, 28}, "生活家首页："};
  EditBox     编辑框1{this, {98, 12, 584, 28}};
  CheckBox    选择框1{this, {696, 12, 86, 28}, "获取专辑", true};
  CheckBox    选择框2{this, {786, 12, 86, 28}, "获取文章", true};
  Button      按钮1{this, {880, 11, 102, 30}, "获取链接"};
  Label       透明标签2{this, {12, 50, 300, 24}, "专辑/文章链接（一行一个）："};
  EditBox     编辑框2{this, {12, 76, 970, 410}, Lines::kMany};
  Label       透明标签3{this, {12, 505, 72, 28}, "图片宽度："};
  RadioBox    单选框1{this, {84, 505, 60, 28}, "原图", true};
  RadioBox    单选框2{this, {150, 505, 82, 28}, "自定义："};
  EditBox     编辑框3{this, {232, 505, 60, 28}, kUsualWidth};
  ProgressBar 进度条1{this, {310, 511, 410, 16}};
  Button      超级按钮1{this, {738, 504, 98, 30}, "打开文件夹"};
  Button      按钮2{this, {848, 495, 134, 48}, "立即下载"};
  StatusBar   状态条1{this, {{}}};
  // clang-format on
  ToolJob job{this,  // gathers or downloads
              {.disabled = {&按钮1, &编辑框1, &选择框1, &选择框2, &编辑框2, &按钮2, &单选框1,
                            &单选框2, &编辑框3},
               .shown = {&进度条1}}};

  DuitangWindow() : Window("堆糖生活家下载", {994, 578}, Border::kResizable, {720, 360}) {
    Grow(kWidens, {&编辑框1});
    Grow(kMovesRight, {&选择框1, &选择框2, &按钮1});
    Grow(kWidens | kHeightens, {&编辑框2});
    Grow(kMovesDown, {&透明标签3, &单选框1, &单选框2, &编辑框3});
    Grow(kMovesDown | kWidens, {&进度条1});
    Grow(kMovesDown | kMovesRight, {&超级按钮1, &按钮2});

    onCreated = [this] {
      进度条1.SetVisible(false);
      // "原图" is chosen at first, and the width matters only for the other choice.
      编辑框3.SetEnabled(false);
    };
    // Both buttons share the handler, which looks at the state of the second one, so it does not
    // matter which was clicked.
    单选框1.onClick = 单选框2.onClick = [this] { 编辑框3.SetEnabled(单选框2.checked()); };
    按钮1.onClick = [this] { StartCollecting(); };
    按钮2.onClick = [this] { StartDownload(); };
    超级按钮1.onClick = OpenSaveFolder;
  }

  void Say(TextView text) { ShowMessage(text, "友情提示：", this); }

  void StartCollecting() {
    const Text home = DesktopLink(AddressIn(编辑框1.text()));
    // Only the form of the address is checked here; whether the page names a user turns out on the
    // worker.
    if (!Contains(home, kDomain + "/people/?user_id=")) return Say("请输入正确的堆糖生活家主页！");
    if (!选择框1.checked() && !选择框2.checked()) return Say("专辑和文章最少要选择一项！");
    进度条1.SetPosition(0);
    状态条1.SetText("正在获取链接……");
    job.Start([this, home] { 状态条1.SetText(CollectDuitangLinks(home)); });
  }

  // Empty for an item of a kind that is not wanted.
  Text LinkOf(const Text& type, const Text& id) const {
    // Type "2" is an album and "4" an article; the box for that kind must be ticked as well.
    if (type == "2" && 选择框1.checked()) return kSite + kAlbums + "/?id=" + id;
    if (type == "4" && 选择框2.checked()) return kSite + kArticles + "/?id=" + id;
    return {};
  }

  // Says how it ended. The link box stays as it is until an item is found.
  Text CollectDuitangLinks(const Text& address) {
    const Text kNothing = "没有获取到链接：";
    const Page home = Read(address, Encoding::kDetected);
    const Text user = UserIdOn(home.text);
    if (user.empty()) return kNothing + TroubleText(WhyNothingOn(home));
    const int64_t albums = CountOn(home.text, "专辑"), articles = CountOn(home.text, "文章");
    // Counts of 12 and 5 are raised to 500, which allows 52 pages; 700 and 45 allow 76. The walk
    // normally ends long before, when no new start is named.
    const int total = std::max(int(albums + articles), kLeastItems);
    const int mostPages = total / kItemsPerPage + 2;
    进度条1.SetMaximum(total);

    std::vector<Text> links;
    Trouble trouble = Trouble::kNone;
    PageWalk walk(IsActivity, [&](int, Trouble why) { trouble = why; });
    std::set<Text> seen;            // kind and id
    // Holds each start that has been used. As "" and "0" are in it from the outset, a reply that
    // names either ends the loop just as a repeated start does.
    std::set<Text> asked{"", "0"};  // the last page names nothing, 0 or an earlier page as the next
    Text start = MakeTimestampText(), next;
    std::vector<Json> items;
    // Besides its result it leaves `next` and `items` for the loop below, replacing those of the
    // page before.
    const auto read = [&] {
      Page page = ReadActivity(user, start);
      const Json reply = Json::OfReply(page.text);
      next = reply.Find("next_start").text();
      items = reply.ObjectsWith("type");
      // An object may have a type without being an item; with no id there is nothing to link to.
      std::erase_if(items, [](const Json& item) { return IdOfItem(item).empty(); });
      std::vector<Text> keys;
      for (const Json& item : items) keys.push_back(KeyOfItem(item));
      // A start not yet used means that another page follows. Without one, the counts on the home
      // page decide: if fewer items have been seen than they promise, more are due by count,
      // otherwise it is unknown.
      const Due due = !asked.contains(next)                      ? Due::kYes
                      : int64_t(seen.size()) < albums + articles ? Due::kCounted
                                                                 : Due::kUnknown;
      return ListPage{std::move(page), std::move(keys), due};
    };
    // The insertion must stay the last condition. When the page limit ends the loop, the next
    // start is then not yet in `asked`, and the message at the end tells by this that the listing
    // was cut short.
    for (int number = 1; number <= mostPages && walk.goesOn() && asked.insert(start).second;
         ++number) {
      walk.Takes(number, read);
      start = next;
      for (const Json& item : items) {
        // Pages may overlap, so an item seen before is skipped and moves the bar no further.
        if (!seen.insert(KeyOfItem(item)).second) continue;
        // Counts items of both kinds, wanted or not, as the bar's maximum does.
        进度条1.Advance();
        const Text link = LinkOf(item["type"].text(), IdOfItem(item));
        if (!link.empty()) links.push_back(link);
      }
      // Shows the first links at once and leaves the rest to the end, so the box is not rewritten
      // for every page.
      if (number == 1 && !seen.empty()) 编辑框2.SetText(AsLines(links));
    }

    // Only ticked kinds are expected: with 12 albums, 5 articles and just the albums ticked, 12
    // links are wanted.
    const int64_t wanted = (选择框1.checked() ? albums : 0) + (选择框2.checked() ? articles : 0);
    const Text shortfall = ShortfallText(int64_t(links.size()), wanted, "个");
    if (links.empty()) {
      // A failure explains an empty result better than a shortfall, so it is named first.
      if (trouble != Trouble::kNone) return kNothing + TroubleText(trouble);
      return kNothing + (shortfall.empty() ? Text("没有所选的专辑或文章") : shortfall);
    }
    编辑框2.SetText(AsLines(links));
    const Text count = "共获得 " + NumberText(links.size()) + " 个链接";
    if (trouble != Trouble::kNone) return count + "，后面的未能获取：" + TroubleText(trouble);
    // Reached only without trouble. A start that was named but never used means that pages were
    // left unread.
    if (!asked.contains(start)) return count + "，已到页数上限，可能不全";
    return shortfall.empty() ? count : count + "，可能不全：" + shortfall;
  }

  void StartDownload() {
    // An empty box or "0" is replaced by the usual width, and the next line reads the corrected
    // text.
    if (单选框2.checked() && IntegerOf(编辑框3.text()) < 1) 编辑框3.SetText(kUsualWidth);
    const Text width = 单选框2.checked() ? NumberText(IntegerOf(编辑框3.text())) : Text();
    const std::vector<Text> lines = LinkLines(编辑框2.text());
    // One usable line is enough to start; the same test is handed to the run, which picks the
    // links.
    if (std::ranges::none_of(lines, IsDuitangLink)) return Say("没有链接可下载！");
    job.Start([=, this] { DownloadDuitangLinks(lines, width); });
  }

  void DownloadDuitangLinks(const std::vector<Text>& lines, const Text& width) {
    DownloadRun run;
    const std::vector<Text> links = run.Served(lines, IsDuitangLink);
    // The bar follows the links that the run returns, not the lines in the box.
    进度条1.SetMaximum(int(links.size()));
    for (size_t i = 0; i < links.size(); ++i) {
      进度条1.SetPosition(int(i) + 1);
      状态条1.SetText(WhichOfAll(i + 1, links.size()));
      // A link without an article id is taken for an album. Both functions must keep the same
      // parameters, since one call below serves either.
      const bool isAlbum = IdIn(links[i], kArticles).empty();
      (isAlbum ? DownloadAlbum : DownloadArticle)(run, Trim(links[i]), width);
    }
    // The opening words depend on the whole run: one link with pictures is enough for the usual
    // message.
    状态条1.SetText(
        run.ClosingText(run.counts().foundNothing() ? "这些页面上没有图片，" : "下载完成！"));
  }
};

}  // namespace

void OpenDuitang() { TheWindow<DuitangWindow>().OpenModal(); }

}  // namespace vantorel
