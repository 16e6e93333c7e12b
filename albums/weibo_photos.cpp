#include "albums/weibo_photos.h"

#include <algorithm>
#include <memory>

#include "albums/album_pages.h"
#include "item/page_parts.h"
#include "toolkit/dates.h"
#include "toolkit/desktop_link.h"
#include "toolkit/html.h"
#include "toolkit/json.h"
#include "toolkit/regex.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

const Text kOldPages = kWeiboHost + "/p/", kUserPages = kWeiboHost + "/u/";
const Text kAlbums = "https://photo.weibo.com/";
constexpr TextView kUserKind = "100505";  // stands in front of a user's id
constexpr size_t kAlbumsAtOnce = 20, kPhotosAtOnce = 30;
constexpr TextView kNick = "onick']='", kTitleEnd = "的微博_微博";
constexpr TextView kLeadsOn = "location.replace(\"";

// Empty for the pages of old that belong to no user.
Text UserIdOf(const Text& pageId) {
  return Text(pageId.substr(std::min(pageId.size(), kUserKind.size())));
}

// A reply that has that list. {"ok":-100,"url":"https://passport.weibo.com/…"} wants a login.
Page ReadList(TextView list, const Text& address, const Text& referer) {
  const Text headers = kScriptRequestHeaders + Text("\r\nReferer: ") + referer +
                       "\r\nX-Requested-With: XMLHttpRequest";
  const Page page = ReadOnce(address, {.headers = headers});
  Page known = Known(page, HasListAt(Text("data.") + list));
  if (known.failed()) known.trouble = WhyNoAlbumsOn(page);
  return known;
}

WeiboPhotos ReadWall(const Text& userId, const Text& next) {
  const Text since = next.empty() ? Text("0") : next;
  WeiboPhotos photos{.page = ReadList("list",
                                      "https://" + kWeiboHost + "/ajax/profile/getImageWall?uid=" +
                                          userId + "&sinceid=" + since + "&has_album=true",
                                      "https://" + kUserPages + userId + "?tabtype=album"),
                     .nick = userId};
  const Json data = Json::OfReply(photos.page.text)["data"];
  for (const Text& id : data["list"].texts("pid")) {
    photos.addresses.push_back("https://wx1.sinaimg.cn/large/" + id + ".jpg");
  }
  const Text following = data["since_id"].text();
  if (!following.empty() && following != "0" && following != since) photos.next = following;
  // An empty page may say that it is the last one. Any other was promised by the one before it.
  const bool isEnd = data["since_id"] && !photos.next && photos.addresses.empty();
  if (!next.empty() && !isEnd) photos.due = Due::kYes;
  return photos;
}

// A user's albums one after another. "2/3" stands for page 3 of the album behind the first two.
class AlbumReader {
 public:
  explicit AlbumReader(const Text& userId) : userId_(userId) {}

  WeiboPhotos Read(const Text& next) {
    const size_t place = size_t(IntegerOf(next));
    const int64_t number = std::max<int64_t>(IntegerOf(After(next, "/")), 1);
    if (place == albums_.size()) {
      Page list = ReadAlbums();
      if (place == albums_.size()) return {.page = std::move(list)};
    }
    const Json& album = albums_[place];
    WeiboPhotos photos{
        .page = ReadList("photo_list",
                         kAlbums + "photos/get_all?uid=" + userId_ + "&album_id=" +
                             album["album_id"].text() + "&count=" + NumberText(kPhotosAtOnce) +
                             "&page=" + NumberText(number) + "&type=" + album["type"].text(),
                         referer_),
        .nick = userId_};
    const Json data = Json::OfReply(photos.page.text)["data"];
    for (const Json& photo : data["photo_list"].items()) {
      photos.addresses.push_back(photo["pic_host"].text() + "/large/" + photo["pic_name"].text());
    }
    if (number == 1) {
      shown_.clear();
      total_ = PictureCount(IntegerOf(album.At("count.photos").text()));
    }
    shown_.insert(photos.addresses.begin(), photos.addresses.end());
    if (!photos.page.failed()) total_.Renew(IntegerOf(data["total"].text()));
    photos.due = total_.DueBehind((number - 1) * int64_t(kPhotosAtOnce));
    photos.found = int64_t(shown_.size());
    photos.count = total_.value();
    const Due further = total_.DueBehind(number * int64_t(kPhotosAtOnce));
    if (further == Due::kCounted || (further == Due::kUnknown && !photos.addresses.empty())) {
      photos.next = NumberText(place) + "/" + NumberText(number + 1);
    }
    if (place + 1 < albums_.size() || hasMoreAlbums_) photos.nextAlbum = NumberText(place + 1);
    return photos;
  }

 private:
  Page ReadAlbums() {
    const Text address = kAlbums + "albums/get_all?uid=" + userId_ +
                         "&page=" + NumberText(albums_.size() / kAlbumsAtOnce + 1) +
                         "&count=" + NumberText(kAlbumsAtOnce);
    Page list = ReadUntilKnown(
        HasListAt("data.album_list"), [&] { return ReadList("album_list", address, referer_); }, 2);
    const std::vector<Json> found = Json::OfReply(list.text).At("data.album_list").items();
    albums_.insert(albums_.end(), found.begin(), found.end());
    hasMoreAlbums_ = found.size() == kAlbumsAtOnce;
    return list;
  }

  const Text userId_, referer_ = kAlbums + userId_ + "/talbum/index";
  std::vector<Json> albums_;
  bool hasMoreAlbums_ = false;
  std::set<Text> shown_;  // of the album in hand
  PictureCount total_;
};

// A login or a notice has pictures of its own, so only a page that is known is searched for any.
bool IsOldPage(const Text& page) {
  return ContainsAny(page, {kNick, kTitleEnd, "photo_pict", "thumb300", "mw1024", "since_id="});
}

// A later page is markup in JSON. Behind the last one that is empty: {"code":"100000","data":""}.
bool IsLaterOldPage(const Text& reply) {
  const Json json = Json::Parse(reply);
  const bool isOnlyMarkup = json.members().size() == 1 && json["data"];
  return IsOldPage(reply) || isOnlyMarkup || IsOrderlyJson(reply);
}

Page ReadOldPage(const Text& id, int number, const Text& sinceId) {
  const auto read = [](const Text& address) {
    return ReadOnce(address, {.via = Via::kWebRequest});
  };
  if (number > 1) {
    return Known(read("https://" + kOldPages + "aj/album/loading?ajwvr=6&since_id=" + sinceId +
                      "&page_id=" + id + "&page=" + NumberText(number) +
                      "&ajax_call=1&__rnd=" + NumberText(GetUnixTimeNow(Precision::kMilliseconds))),
                 IsLaterOldPage);
  }
  // The site may renew the login first, on a page whose script leads on to the album.
  const Page page = read("https://" + kOldPages + id + "/photos");
  const Text next = GetTextBetween(page.text, kLeadsOn, "\"");
  return Known(next.empty() ? page : read(next), IsOldPage);
}

WeiboPhotos ReadOldPhotos(const Text& id, int number, const Text& sinceId) {
  // The pictures stand in markup within the strings of scripts.
  constexpr Rewrite kPlainMarkup[] = {
      {"\\"}, {"\"//", "\"http://"}, {" class=\"photo_pict\"", "", Letters::kAnyCase}};
  constexpr Rewrite kFullSize[] = {{"thumb300", "large", Letters::kAnyCase},
                                   {"mw1024", "large", Letters::kAnyCase}};
  WeiboPhotos photos{.page = ReadOldPage(id, number, sinceId)};
  const Text& page = photos.page.text;
  const Text markup = Rewritten(page, kPlainMarkup);
  for (const Text& thumbnail : Pieces(markup, "img src=\"http://", "\"")) {
    photos.addresses.push_back(UpTo(Rewritten("http://" + thumbnail, kFullSize), "?"));
  }
  photos.next = GetTextBetween(markup, "since_id=", "\"");
  // The first page, once more, is none of the later ones.
  if (number > 1 && !photos.addresses.empty()) photos.due = Due::kYes;
  photos.nick = FirstNotEmpty({Piece(page, kNick, "'"), Remove(TitleOf(page), kTitleEnd), id});
  if (number == 1 && photos.addresses.empty() && photos.next->empty() && !photos.page.failed()) {
    photos.page = {.trouble = Trouble::kNotRecognised};
  }
  return photos;
}

}  // namespace

Text WeiboPageId(const Text& link) {
  const Text address = DesktopLink(link);
  if (const Text page = StepBehind(address, kOldPages); IntegerOf(page) > 0) return page;
  const Text user = FirstMatch(UpToQuery(Trim(After(address, kWeiboHost + "/"))),
                               R"re(^(?:u/|profile/)?(\d{5,})(?-i:/[a-z/]*)?$)re");
  return user.empty() ? Text() : kUserKind + user;
}

bool IsWeiboUser(const Text& pageId) { return !UserIdOf(pageId).empty(); }

std::pair<WeiboPhotos, WeiboReader> FirstWeiboPhotos(const Text& pageId) {
  std::vector<WeiboReader> ways;
  if (const Text user = UserIdOf(pageId); !user.empty()) {
    ways.push_back([user](int, const Text& next) { return ReadWall(user, next); });
    const auto albums = std::make_shared<AlbumReader>(user);
    ways.push_back([albums](int, const Text& next) { return albums->Read(next); });
  }
  ways.push_back(
      [pageId](int number, const Text& next) { return ReadOldPhotos(pageId, number, next); });
  std::pair<WeiboPhotos, WeiboReader> first;
  for (const WeiboReader& way : ways) {
    WeiboPhotos photos = way(1, {});
    // The first album may be private, and others not.
    const bool leadsOn = photos.nextAlbum || !photos.next.value_or(Text()).empty();
    if (!photos.page.failed() || leadsOn) return {std::move(photos), way};
    if (!first.second) first = {std::move(photos), way};
  }
  return first;
}

}  // namespace vantorel
