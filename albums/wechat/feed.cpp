#include "albums/wechat/feed.h"

#include "albums/album_pages.h"
#include "shell/program_state.h"
#include "toolkit/desktop_link.h"
#include "toolkit/escapes.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// It has the same shops as kWechatSite, and serves those who have not logged in.
const Text kVisitorSite = "https://www.wecatalog.cn";

// Links that are copied today and those of earlier years: "…/weshop/goods/SHOP/ALBUM" and
// "…#/shop_detail/SHOP/goods_detail/ALBUM".
constexpr TextView kShop = "shop_detail/", kStore = "weshop/store/", kCategory = "goods_list/",
                   kAlbum = "weshop/goods/", kAlbumOfShop = "goods_detail/";

// What a reply that is refused has as its "errcode".
constexpr TextView kLogIn = "9", kClosedForNow = "1019", kNoRight = "2210013",
                   kTryAgain = "1001002";

// Empty for a line that names a whole shop or a category.
Text AlbumId(const Text& line) {
  const Text id = StepBehind(line, kAlbumOfShop);
  return id.empty() ? StepBehind(line, kAlbum + WechatShopId(line) + "/") : id;
}

// A category is a tag ("goods_list/SHOP/[123]") or a group, which follows the shop's id or is
// named in the query.
Text TagOf(const Text& line) { return GetTextBetween(line, "[", "]"); }

Text GroupOf(const Text& line) {
  if (!Contains(line, kCategory) || !TagOf(line).empty()) return {};
  const Text group = StepBehind(line, "groupId=");
  return group.empty() ? StepBehind(line, kCategory + WechatShopId(line) + "/") : group;
}

// All of a request but its site and what changes from page to page.
Text RequestOf(const Text& line, WechatFeed::Kind kind, const WechatFilter& filter) {
  const Text group = GroupOf(line);
  const Text list = group.empty() ? "all" : kind == WechatFeed::kVideos ? "video" : "image";
  const Text shop = "/album/personal/" + list + "?albumId=" + WechatShopId(line);
  // One album is wanted whatever its age.
  if (!AlbumId(line).empty()) {
    return shop + "&searchValue=&searchImg=&startDate=&endDate=&requestDataType=";
  }
  return shop + "&searchValue=" + UrlEncodeText(filter.keyword, {.utf8 = true}) +
         "&searchImg=&startDate=" + FormatDateYmd(filter.from) +
         "&endDate=" + FormatDateYmd(filter.to) +
         "&requestDataType=" + (group.empty() ? Text() : "&tagGroupId=" + group);
}

Text StorePage(const Text& site, const Text& line) {
  return site + "/" + kStore + WechatShopId(line);
}

void Visit(const Text& site, const Text& line) {
  ReadOnce(StorePage(site, line), {.headers = kBrowserAgent});
}

Text ErrorCodeOf(const Page& page) { return Json::OfReply(page.text)["errcode"].text(); }

Trouble RefusalIn(const Page& page) {
  const Text code = ErrorCodeOf(page);
  if (code == kLogIn) return Trouble::kLoginNeeded;
  return code == kNoRight || code == kClosedForNow ? Trouble::kNotOpen : Trouble::kNone;
}

}  // namespace

bool IsWechatAddress(const Text& line) { return !WechatShopId(DesktopLink(line)).empty(); }

Text WechatShopId(const Text& line) {
  for (const TextView marker : {kShop, kStore, kCategory, kAlbum}) {
    if (const Text id = StepBehind(line, marker); !id.empty()) return id;
  }
  return {};
}

void VisitWechatShop(const Text& line) { Visit(kVisitorSite, line); }

WechatFeed::WechatFeed(const Text& line, Kind kind, const WechatFilter& filter)
    : line_(line),
      kind_(kind),
      album_(AlbumId(line)),
      request_(RequestOf(line, kind, filter)),
      site_(kVisitorSite),
      walk_(
          HasListAt("result.items"), [this](int, Trouble why) { trouble_ = why; },
          PageWalk::kChain) {}

Page WechatFeed::AskAt(const Text& site) const {
  const Text page = stamp_.empty() ? Text() : "&slipType=1&timestamp=" + stamp_;
  const Text tag = TagOf(line_);
  return ReadOnce(site + request_ + page,
                  {.headers = Text(kBrowserAgent) +
                              "\r\nAccept: application/json\r\nReferer: " + StorePage(site, line_),
                   .form = Contains(line_, kCategory) ? "tagList=[" + tag + "]" : Text()});
}

// Shops that aren't open to all want a login, and so do those whose page the visitor has left too
// long ago.
Page WechatFeed::Ask() {
  Page page = AskAt(site_);
  for (const Text& site : {kVisitorSite, kWechatSite}) {
    const Text code = ErrorCodeOf(page);
    if (code != kLogIn && code != kNoRight) break;
    Visit(site, line_);
    page = AskAt(site_ = site);
  }
  const Text code = ErrorCodeOf(page);
  if (code == kLogIn) g_loginWantedAt = StorePage(site_, line_);
  return code == kTryAgain ? AskAt(site_) : page;
}

WechatAlbum WechatFeed::AlbumOf(const Json& entry) const {
  constexpr Rewrite kOneLine[] = {{"\r"}, {"\n", " "}};
  constexpr Rewrite kFullWidth[] = {{"'", "’"}, {"=", "＝"}};
  WechatAlbum album{.stamp = entry["time_stamp"].text(),
                    .description = Rewritten(entry["title"].text(), kOneLine),
                    .link = entry["link"].text(),
                    .video = entry["videoUrl"].text()};
  if (kind_ == kAlbums) album.description = Rewritten(album.description, kFullWidth);
  if (album.link.empty()) {
    album.link = kWechatSite + "/" + kAlbum + WechatShopId(line_) + "/" + entry["goods_id"].text();
  }
  for (const Text& address : entry["imgsSrc"].texts()) {
    // What follows the "?" makes it smaller.
    if (Contains(address, "//"))
      album.pictures.push_back("http://" + UpTo(After(address, "//"), "?"));
  }
  return album;
}

std::vector<WechatAlbum> WechatFeed::NextPage() {
  std::vector<Json> entries;
  Json next;
  const auto read = [&] {
    Page page = Ask();
    const Json result = Json::OfReply(page.text)["result"];
    if (shopName_.empty()) shopName_ = result["targetAlbum"]["name"].text();
    next = result["pagination"];
    entries = result["items"].items();
    std::vector<Text> ids;
    for (const Json& entry : entries) ids.push_back(entry["goods_id"].text());
    const Trouble refusal = RefusalIn(page);
    if (refusal != Trouble::kNone) page = {.trouble = refusal};
    return ListPage{std::move(page), std::move(ids)};
  };
  trouble_ = Trouble::kNone;
  const bool isTaken = walk_.Takes(++pagesAsked_, read);

  std::vector<WechatAlbum> albums;
  for (const Json& entry : entries) {
    const Text id = entry["goods_id"].text();
    if (!seen_.insert(id).second || (!album_.empty() && id != album_)) continue;
    albums.push_back(AlbumOf(entry));
  }
  const bool isFound = !album_.empty() && !albums.empty();
  if (kind_ == kVideos) std::erase_if(albums, [](auto& album) { return album.video.empty(); });

  const Text before = std::exchange(stamp_, next["pageTimestamp"].text());
  if (stamp_.empty() && !entries.empty()) stamp_ = entries.back()["time_stamp"].text();
  const bool isLast = isFound || next["isLoadMore"].text() == "false" || stamp_ == before;
  // A list that starts over leads nowhere, but albums may follow a page that has none.
  const bool leadsOn = isTaken || (entries.empty() && IntegerOf(stamp_) > 0);
  goesOn_ = leadsOn && !isLast && walk_.goesOn();
  return albums;
}

}  // namespace vantorel
