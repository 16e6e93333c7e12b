// The albums of one WeChat shop as the site's interface lists them, newest first. For workers.
#pragma once

#include <optional>

#include "fetch/trouble.h"
#include "toolkit/dates.h"

namespace vantorel {

inline constexpr TextView kWechatSite = "https://www.szwego.com";
inline constexpr TextView kWechatDomain = "szwego.com";

bool IsWechatAddress(TextView line);
Text WechatShopId(const Text& line);

struct WechatAlbum {
  Text stamp;
  Text description;
  Text link;
  Text video;  // an address, or empty
  std::vector<Text> pictures;

  DateTime time() const { return UnixTimeToDateTime(IntegerOf(stamp)); }
};

struct WechatFilter {
  Text keyword;  // the site takes none for the pictures of a category
  DateTime from, to;
};

// Pages have no numbers: each is asked for with the time of the last album before it, so the way
// to page 3 leads through pages 1 and 2.
class WechatFeed {
 public:
  enum Kind { kAlbums, kVideos };
  WechatFeed(const Text& line, Kind kind, const WechatFilter& filter);

  // Empty behind the last page, and when the page failed.
  std::vector<WechatAlbum> NextPage();
  Trouble trouble() const { return trouble_; }        // of the page that was asked for last
  const Text& shopName() const { return shopName_; }  // empty until a page has named it

 private:
  const Text line_;
  const Kind kind_;
  const Text request_;
  std::optional<Text> lastStamp_;
  Text endOfFirstPage_;  // the stamp of its last album
  Text shopName_;
  Trouble trouble_ = Trouble::kNone;
};

}  // namespace vantorel
