#include "albums/qq/qq_space.h"

#include "browser/ask_browser.h"
#include "fetch/relay.h"
#include "platform/cookies.h"
#include "toolkit/dates.h"
#include "toolkit/escapes.h"
#include "toolkit/records.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

// The space's host passes on what is asked of the photo servers, whose name follows.
const Text kProxy = kQqSpaceHost + "/proxy/domain/";
const Text kAlbumHost = "photo.qzone.qq.com";
const Text kOldAlbumListHost = "alist.photo.qq.com";
const Text kOldPhotoListHost = "plist.photo.qq.com";
const Text kRouteHost = "route.store.qq.com";
const Text kOriginalsHost = "r.photo.store.qq.com";
const Text kPhotoPage =
    "qzs.qq.com/qzone/photo/v7/page/photo.html?init=photo.v7/module/albumList/index&navBar=1";

const Text kRouteAgent =
    "User-Agent: Mozilla/5.0 (Windows NT 6.1) AppleWebKit/535.1 (KHTML, like Gecko) "
    "Chrome/14.0.802.30 Safari/535.1 SE 2.X MetaSr 1.0";
const Text kAlbumListHeaders =
    "Referer: https://" + kPhotoPage +
    "\r\nUser-Agent: Mozilla/5.0 (Windows NT 6.1) AppleWebKit/537.36 (KHTML, like Gecko) "
    "Chrome/30.0.1599.101 Safari/537.36";
const Text kAlbumPageHeaders =
    "User-Agent: Mozilla/5.0 (Windows NT 6.1; Win64; x64; rv:65.0) Gecko/20100101 Firefox/65.0\r\n"
    "Accept: */*\r\n"
    "Accept-Language: zh-CN,zh;q=0.8,zh-TW;q=0.7,zh-HK;q=0.5,en-US;q=0.3,en;q=0.2\r\n"
    "Referer: https://" +
    kProxy + kPhotoPage +
    "&g_iframedescend=1\r\n"
    "Connection: keep-alive\r\nPragma: no-cache\r\nCache-Control: no-cache\r\nTE: Trailers";

constexpr TextView kAlbum = "\"allowAccess\"";
constexpr TextView kAlbumTotal = "albumsInUser\":";
constexpr TextView kLoginExpired = "对不起，您尚未登录或者登录超时。";
constexpr int kMostAlbumPages = 1000, kPageTries = 3, kRouteTries = 5;
constexpr size_t kVisitorDigits = 10;
// Stands for an address that a list lacks, so that its photo fails and is not just passed over.
const Text kNoAddress = "http://";
constexpr int kMostRelayedPhotos = 50;  // the list of a larger album would be cut off

Text Milliseconds() { return NumberText(GetUnixTimeNow(Precision::kMilliseconds)); }

int64_t NumberBehind(const Text& text, TextView key) { return IntegerOf(Piece(text, key, ",")); }

Trouble WhyNothingIn(const Page& reply) {
  return Contains(reply.text, kLoginExpired) ? Trouble::kLoginNeeded : WhyNothingOn(reply);
}

// What the lists of version 2 begin their query with.
Text VersionTwoQuery(const Text& owner, TextView format, const Text& visitor) {
  const Text padded = PadLeftWithZeros(visitor, kVisitorDigits);
  return "inCharset=gbk&outCharset=gbk&hostUin=" + owner +
         "&notice=0&callbackFun=&format=" + format +
         "&plat=qzone&source=qzone&appid=4&uin=" + padded.substr(padded.size() - kVisitorDigits);
}

// Which servers hold the owner's photos.
struct Route {
  Text albumHost, photoHost, centre;
};

Route ReadRoute(const QqVisit& visit, const Text& site, int tries) {
  const Page reply = ReadUntil(
      "",
      site + "/GetRoute?UIN=" + visit.owner + "&type=json&version=2&json_esc=1&g_tk=" + visit.gtk,
      {.via = Via::kWebRequestText, .headers = kRouteAgent, .tries = tries});
  const Text route = GetTextBetween(reply.text, "photoDomainNameCallback(", ")");
  const Text chosen = GetTextBetween(route, "\"default\":\"", "\"");
  const Text servers = GetTextBetween(route, "\"" + chosen + "\":", "}");
  const auto server = [&](TextView key) {
    const Text host = GetTextBetween(servers, key, "\"");
    return host.empty() ? kAlbumHost : host;
  };
  return {server("\"p\":\""), server("\"s\":\""), GetTextBetween(route, "\"idcno\":\"", "\"")};
}

// The lists set blanks around their colons in no fixed way. Those within names go as well.
Text Compact(const Text& list) { return RemoveBlanks(Replace(list, "\\/", "/")); }

Album ListedAlbum(const Text& entry, const Text& owner) {
  Album album{.count = "1",
              .key = GetTextBetween(entry, "id\":\"", "\""),
              .owner = owner,
              .cover = GetTextBetween(entry, "pre\":\"", "\"")};
  album.title = Contains(entry, "name\":\"") ? GetTextBetween(entry, "name\":\"", "\"") : album.key;
  album.title = UnescapeIfUnicode(album.title);
  if (Contains(entry, "total\":")) album.count = NumberText(NumberBehind(entry, "total\":"));
  return album;
}

std::vector<Album> AlbumsIn(const Text& list, const Text& owner) {
  std::vector<Album> albums;
  std::set<Text> ids;
  for (const Text& entry : Pieces(Replace(list, "\\\"", "\""), kAlbum, "}")) {
    const Album album = ListedAlbum(Replace(entry, "https:", "http:"), owner);
    if (!album.cover.empty() && ids.insert(album.key).second) albums.push_back(album);
  }
  return albums;
}

int64_t AlbumEntriesIn(const Text& list) {
  std::set<Text> ids;  // a page may have come twice
  for (const Text& entry : Pieces(list, kAlbum)) ids.insert(GetTextBetween(entry, "id\":\"", "\""));
  return int64_t(ids.size());
}

// The list of version 3, which also has the albums that the visitor was let into.
QqAlbums ListQqSpaceAlbumsPaged(const QqVisit& visit, const Text& key) {
  const Text first =
      "https://" + kProxy + kAlbumHost + "/fcgi-bin/fcg_list_album_v3?g_tk=" + QqGtkHash(key) +
      "&callback=shine0_Callback&t=688636587&hostUin=" + visit.owner + "&uin=" + visit.visitor() +
      "&appid=4&inCharset=utf-8&outCharset=utf-8&source=qzone&plat=qzone&format=jsonp&notice=0"
      "&filter=1&handset=4&pageNumModeSort=40&pageNumModeClass=15&needUserInfo=1&idcNum=4"
      "&callbackFun=shine0&_=" +
      Milliseconds();
  Text list;
  Trouble trouble = Trouble::kNone;
  int64_t start = 0, total = 0;
  for (int number = 1; number <= kMostAlbumPages && !WindingDown(); ++number) {
    const Text address =
        number == 1 ? first : first + "&pageStart=" + NumberText(start) + "&pageNum=56";
    const auto read = [&] {
      Page page = ReadOnce(address, {.headers = kAlbumPageHeaders});
      page.text = Compact(page.text);
      return page;
    };
    Page page = ReadUntilAny({kAlbum, kAlbumTotal}, read, kPageTries);
    if (page.failed()) {
      trouble = WhyNothingIn(page);
      break;
    }
    list += page.text;
    if (total < 1) total = NumberBehind(page.text, kAlbumTotal);
    const int64_t next = NumberBehind(page.text, "nextPageStartModeSort\":");
    if (next >= total || next <= std::exchange(start, next)) break;
  }
  return {AlbumsIn(list, visit.owner), trouble, AlbumEntriesIn(list), total};
}

// `field` cuts one value out of the photo's entry.
QqPhoto PhotoOf(const Text& address, const std::function<Text(const Text& name)>& field) {
  const Text raw = field("raw"), full = raw.empty() ? address : raw;
  const Text host = GetTextBetween(full, "//", "/");
  return {.address = address,
          .original = host.empty() ? full : Replace(full, host, kOriginalsHost),
          .name = field("name"),
          .uploaded = field("uploadtime"),
          .description = field("desc")};
}

// The relay is no party to the login: it asks as the owner, with the g_tk of no cookie at all. For
// the user's own albums even that would tell it his number.
Text ReadPhotoListThroughRelay(const QqVisit& visit, const Text& albumId) {
  if (IntegerOf(visit.owner) == IntegerOf(visit.loginNumber)) return {};
  return FetchThroughRelay("http://" + kProxy + kAlbumHost + "/fcgi-bin/fcg_list_photo_v2?" +
                           VersionTwoQuery(visit.owner, "xml", visit.owner) +
                           "&pageNum=" + NumberText(kMostRelayedPhotos) +
                           "&pageStart=0&albumid=" + albumId + "&t=0&g_tk=" + QqGtkHash(""));
}

}  // namespace

Text QqGtkHash(TextView key) {
  uint32_t hash = 5381;
  for (const unsigned char byte : key) hash = hash * 33 + byte;
  return NumberText(hash & 0x7fffffff);
}

std::optional<QqVisit> LogInToQq(const Text& owner) {
  const auto space =
      AskBrowser(WantedPage::kQqSpace, {.url = "http://" + kQqSpaceHost + "/" + owner});
  if (!space) return std::nullopt;
  const int64_t number = IntegerOf(Piece(*space, "g_iLoginUin=", ";"));

  // Only its cookies matter: the key is the one that a photo server gets.
  const Text oldList =
      "http://" + kOldAlbumListHost + "/fcgi-bin/fcg_list_album?uin=" + owner + "&outstyle=2";
  ReadOnce(oldList);
  return QqVisit{
      .owner = owner,
      .loginNumber = number > 0 ? NumberText(number) : Text(),
      .gtk = QqGtkHash(GetTextBetween(ReadBrowserCookies(kOldAlbumListHost) + ";", "skey=", ";"))};
}

QqAlbums ReadQqAlbums(const QqVisit& visit) {
  const Route route = ReadRoute(visit, "http://" + kRouteHost, kRouteTries);
  const Page reply =
      ReadUntil("",
                "https://" + kProxy + route.albumHost + "/fcgi-bin/fcg_list_album_v2?" +
                    VersionTwoQuery(visit.owner, "jsonp", visit.visitor()) + "&g_tk=" + visit.gtk,
                {.via = Via::kWebRequestText, .headers = kAlbumListHeaders});
  const Text list = Compact(reply.text);
  QqAlbums listed{.albums = AlbumsIn(list, visit.owner),
                  .sent = AlbumEntriesIn(list),
                  .count = NumberBehind(list, "albumnum\":")};
  if (listed.albums.empty()) listed.trouble = WhyNothingIn(reply);

  const bool isWhole = Contains(list, kAlbum) && NumberBehind(list, "pic_num\":") >= listed.count;
  const Text key = FindCookieValue(ReadBrowserCookies(kQqSpaceHost), "p_skey");
  if (isWhole || key.empty()) return listed;
  QqAlbums paged = ListQqSpaceAlbumsPaged(visit, key);
  if (!paged.albums.empty()) return paged;
  if (paged.trouble != Trouble::kNone) listed.trouble = paged.trouble;
  return listed;
}

std::vector<QqPhoto> ReadQqPhotoList(const QqVisit& visit, const Text& albumId, int64_t count) {
  Text list = ReadPlain("http://" + kProxy + kOldPhotoListHost +
                            "/fcgi-bin/fcg_list_photo?uin=" + visit.owner + "&albumid=" + albumId,
                        Encoding::kDetected);
  if (list.empty() && count <= kMostRelayedPhotos) list = ReadPhotoListThroughRelay(visit, albumId);
  std::vector<QqPhoto> photos;
  for (const Text& entry : Pieces(Remove(list, "\\"), "<pic>")) {
    const auto field = [&](const Text& name) {
      return GetTextBetween(entry, "<" + name + ">", "</" + name + ">");
    };
    const Text address = field("url");
    photos.push_back(PhotoOf(address.empty() ? kNoAddress : address, field));
  }
  return photos;
}

QqPhotoPage ReadQqPhotoPage(const QqVisit& visit, const Text& albumId, int64_t number) {
  const Route route = ReadRoute(visit, "https://" + kProxy + kRouteHost, 1);
  const Page reply = ReadOnce(
      "https://" + kProxy + route.photoHost + "/fcgi-bin/cgi_list_photo?g_tk=" + visit.gtk +
          "&callback=shine0_Callback&t=" + NumberText(RandomInRange(123'456'789, 999'999'999)) +
          "&mode=0&idcNum=" + route.centre + "&hostUin=" + visit.owner + "&topicId=" + albumId +
          "&noTopic=0&uin=" + visit.visitor() + "&pageStart=" +
          NumberText((number - 1) * kQqPhotosPerPage) + "&pageNum=" + NumberText(kQqPhotosPerPage) +
          "&skipCmtCount=0&singleurl=1&batchId=&notice=0&appid=4&inCharset=utf-8&outCharset=utf-8"
          "&source=qzone&plat=qzone&outstyle=json&format=jsonp&json_esc=1&callbackFun=shine0&_=" +
          Milliseconds(),
      {.encoding = Encoding::kDetected,
       .headers = "Referer: http://" + kPhotoPage + "\r\n" + kRouteAgent});
  QqPhotoPage page{.reply = reply};
  for (const Text& entry : Pieces(Remove(reply.text, "\\"), "\"batchId\"")) {
    const auto field = [&](const Text& name) {
      return GetTextBetween(entry, "\"" + name + "\" : \"", "\"");
    };
    const QqPhoto photo = PhotoOf(Replace(field("url"), "psbe?", "psb?"), field);
    if (!photo.original.empty()) page.photos.push_back(photo);
  }
  if (Contains(reply.text, kLoginExpired)) page.reply.trouble = Trouble::kLoginNeeded;
  return page;
}

}  // namespace vantorel
