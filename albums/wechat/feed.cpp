#include "albums/wechat/feed.h"

#include "fetch/page_reader.h"
#include "toolkit/escapes.h"
#include "toolkit/json.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr TextView kShop = "shop_detail/", kCategory = "goods_list/";
constexpr TextView kLogInAgain = "系统优化成功，请重新登陆";
constexpr size_t kShortestAddress = 10;

// A category is named by a tag ("[123]") or by the group that follows the shop's id.
Text CategoryQuery(const Text& line, const Text& shop) {
  const Text tag = GetTextBetween(line, "[", "]");
  if (!tag.empty()) return "&tag_id=[" + tag + "]&group_id=";
  return "&tag_id=&group_id=" + GetTextBetween(line + "/", shop + "/", "/");
}

// All of a request but what changes from page to page.
Text RequestOf(const Text& line, WechatFeed::Kind kind, const WechatFilter& filter) {
  const Text list = Text(kWechatSite) + "/service/album/get_album_themes_list.jsp?act=";
  const Text shop = WechatShopId(line);
  const Text dates = "&search_img=&start_date=" + FormatDateYmd(filter.from) +
                     "&end_date=" + FormatDateYmd(filter.to);
  const Text search = "&shop_id=" + shop +
                      "&search_value=" + UrlEncodeText(filter.keyword, {.utf8 = true}) + dates +
                      "&tag=[]";
  if (kind == WechatFeed::kVideos) {
    return list + "single_album&query_type=video" + search + "&page_index=1";
  }
  const Text what = Contains(line, kCategory)
                        ? "tag_list&shop_id=" + shop + CategoryQuery(line, shop) +
                              "&search_value=" + dates + "&from_id="
                        : "single_album" + search;
  return list + what + "&from_id=&slip_type=1&page_index=1";
}

// The seller's words in one line. They may hold a quote, so they are read as a string, not cut.
Text WordsBehind(TextView piece, TextView marker) {
  const size_t at = Find(piece, marker, 0, Letters::kAnyCase);
  if (at == kNotFound) return {};
  const Json words = Json::Parse(piece, at + marker.size() - 1);  // from its opening quote
  if (!words) return Replace(GetTextBetween(piece, marker, "\""), "\\n", " ");
  return Replace(Remove(words.text(), "\r"), "\n", " ");
}

WechatAlbum AlbumOf(const Text& piece, WechatFeed::Kind kind) {
  WechatAlbum album{.stamp = GetTextBetween(piece, "time_stamp\":", ","),
                    .link = GetTextBetween(piece, "link\":\"", "\""),
                    .video = GetTextBetween(piece, "videoUrl\":\"", "\"")};
  if (album.video.size() < kShortestAddress) album.video.clear();
  if (kind == WechatFeed::kVideos) {
    album.description = WordsBehind(piece, "title\":\"");
    return album;
  }
  constexpr Rewrite kFullWidth[] = {{"\\u0027", "’"}, {"\\u003d", "＝"}};
  // A "?" is what became of an emoji.
  album.description = Remove(WordsBehind(Rewritten(piece, kFullWidth), "\"title\":\""), "?");
  for (const Text& rest : Pieces(GetTextBetween(piece, "\"imgsSrc\":[", "]"), "//", "\"")) {
    album.pictures.push_back("http://" + rest);
  }
  return album;
}

// None for an orderly reply that only has no more albums.
Trouble WhyNoAlbumsOn(const Page& page) {
  if (Contains(page.text, kLogInAgain)) return Trouble::kLoginNeeded;
  const Json reply = Json::Parse(page.text);
  const bool isOrderly = reply.IsObject() && IntegerOf(reply["errcode"].text()) == 0;
  return isOrderly ? Trouble::kNone : WhyNothingOn(page);
}

}  // namespace

bool IsWechatAddress(TextView line) {
  return ContainsAny(line, {kWechatDomain, kShop, kCategory}, Letters::kExact);
}

Text WechatShopId(const Text& line) {
  const auto behind = [&](TextView marker) {
    return UpTo(UpTo(GetTextBetween(line + "/", marker, "/"), "?"), "&");
  };
  const Text id = behind(kShop);
  return id.empty() ? behind(kCategory) : id;
}

WechatFeed::WechatFeed(const Text& line, Kind kind, const WechatFilter& filter)
    : line_(line), kind_(kind), request_(RequestOf(line, kind, filter)) {}

std::vector<WechatAlbum> WechatFeed::NextPage() {
  const Reading how{.via = Via::kWebRequest};
  const Text request = request_ + (lastStamp_ ? "&time_stamp=" + *lastStamp_ : Text()) +
                       "&_=" + NumberText(GetUnixTimeNow(Precision::kMilliseconds));
  Page page = ReadOnce(request, how);
  if (kind_ == kAlbums && Contains(page.text, kLogInAgain)) {
    ReadOnce(line_, how);  // the shop's own page gives a visitor new cookies
    page = ReadOnce(request, how);
  }
  if (shopName_.empty()) shopName_ = GetTextBetween(page.text, "shop_name\":\"", "\"");

  std::vector<WechatAlbum> albums;
  for (const Text& piece : Pieces(page.text, "\"share_time")) {
    albums.push_back(AlbumOf(piece, kind_));
  }
  trouble_ = albums.empty() ? WhyNoAlbumsOn(page) : Trouble::kNone;
  // A page that ends where the last one did is that page again.
  if (albums.empty() || albums.back().stamp == lastStamp_) return {};
  lastStamp_ = albums.back().stamp;
  return albums;
}

}  // namespace vantorel
