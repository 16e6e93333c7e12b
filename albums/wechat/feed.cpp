#include "albums/wechat/feed.h"

#include <algorithm>

#include "albums/page_walk.h"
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

// An album is an object with a "share_time", at whatever depth the reply holds its list.
void CollectEntries(const Json& value, std::vector<Json>& entries) {
  const auto isShareTime = [](const auto& member) {
    return member.first.starts_with("share_time");
  };
  if (std::ranges::any_of(value.members(), isShareTime)) return entries.push_back(value);
  for (const Json& item : value.items()) CollectEntries(item, entries);
}

std::vector<Json> EntriesOf(const Text& reply) {
  std::vector<Json> entries;
  CollectEntries(Json::OfReply(reply), entries);
  return entries;
}

Json Field(const Json& entry, TextView key) { return entry[key] ? entry[key] : entry.Find(key); }

// The seller's words in one line.
Text WordsOf(const Json& entry) {
  return Replace(Remove(Field(entry, "title").text(), "\r"), "\n", " ");
}

WechatAlbum AlbumOf(const Json& entry) {
  WechatAlbum album{.stamp = Field(entry, "time_stamp").text(),
                    .description = WordsOf(entry),
                    .link = Field(entry, "link").text()};
  for (const TextView key : {"videoUrl", "videoURL"}) {
    const Text video = Field(entry, key).text();
    if (video.size() >= kShortestAddress) album.video = video;
  }
  for (const Text& address : Field(entry, "imgsSrc").texts()) {
    if (Contains(address, "//")) album.pictures.push_back("http://" + After(address, "//"));
  }
  return album;
}

std::vector<WechatAlbum> AlbumsOn(const Text& reply, WechatFeed::Kind kind) {
  std::vector<WechatAlbum> albums;
  for (const Json& entry : EntriesOf(reply)) albums.push_back(AlbumOf(entry));
  if (kind == WechatFeed::kVideos) return albums;
  // The words of picture albums get full-width signs, which the addresses beside them must not.
  constexpr Rewrite kFullWidth[] = {{"\\u0027", "’"}, {"\\u003d", "＝"}};
  const std::vector<Json> worded = EntriesOf(Rewritten(reply, kFullWidth));
  for (size_t i = 0; i < std::min(albums.size(), worded.size()); ++i) {
    albums[i].description = Remove(WordsOf(worded[i]), "?");  // what became of an emoji
  }
  return albums;
}

// None for a reply that only has no more albums.
Trouble WhyNoAlbumsOn(const Page& page) {
  if (Contains(page.text, kLogInAgain)) return Trouble::kLoginNeeded;
  return Known(page, IsOrderlyJson).trouble;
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
  if (shopName_.empty()) shopName_ = Json::OfReply(page.text).Find("shop_name").text();

  const std::vector<WechatAlbum> albums = AlbumsOn(page.text, kind_);
  trouble_ = albums.empty() ? WhyNoAlbumsOn(page) : Trouble::kNone;
  // A page that ends where the last one did is that page again.
  if (albums.empty() || albums.back().stamp == lastStamp_) return {};
  if (!lastStamp_) {
    endOfFirstPage_ = albums.back().stamp;
  } else if (albums.back().stamp == endOfFirstPage_) {
    trouble_ = Trouble::kNotRecognised;  // the site has started over in the middle of the list
    return {};
  }
  lastStamp_ = albums.back().stamp;
  return albums;
}

}  // namespace vantorel
