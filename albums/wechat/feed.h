// The albums of one WeChat shop as the site's interface lists them, newest first. For workers.
#pragma once

#include "albums/page_walk.h"
#include "toolkit/dates.h"
#include "toolkit/json.h"

namespace vantorel {

inline const Text kWechatSite = "https://www.szwego.com";

// A shop, a category of it or one of its albums. The service has many hosts, and shops have their
// own, so the path tells.
bool IsWechatAddress(const Text& line);
Text WechatShopId(const Text& line);
// The interface answers only those who have been on the shop's page.
void VisitWechatShop(const Text& line);

struct WechatAlbum {
  Text stamp;
  Text description;
  Text link;
  Text video;  // an address, or empty
  std::vector<Text> pictures;

  DateTime time() const { return UnixTimeToDateTime(IntegerOf(stamp)); }
};

struct WechatFilter {
  Text keyword;
  DateTime from, to;
};

// Pages have no numbers: each is asked for with the time stamp that the one before it names, so
// the way to page 3 leads through pages 1 and 2.
class WechatFeed {
 public:
  enum Kind { kAlbums, kVideos };
  WechatFeed(const Text& line, Kind kind, const WechatFilter& filter);

  // False behind the last page, and once none leads on from a page that has failed.
  bool goesOn() const { return goesOn_; }
  // A page may have nothing that is wanted: albums without a video, or others than the one that
  // the line names.
  std::vector<WechatAlbum> NextPage();
  Trouble trouble() const { return trouble_; }        // of the page that was asked for last
  const Text& shopName() const { return shopName_; }  // empty until a page has named it

 private:
  Page Ask();
  Page AskAt(const Text& site) const;
  WechatAlbum AlbumOf(const Json& entry) const;

  const Text line_;
  const Kind kind_;
  const Text album_;  // the id of the one that is wanted; empty: all of them
  const Text request_;
  Text site_;
  Text stamp_;           // that the last page has named
  std::set<Text> seen_;  // ids; an album that is pinned on top comes again in its place
  PageWalk walk_;
  int pagesAsked_ = 0;
  Text shopName_;
  bool goesOn_ = true;
  Trouble trouble_ = Trouble::kNone;
};

}  // namespace vantorel
