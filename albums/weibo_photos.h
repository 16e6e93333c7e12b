// How the pictures of a Weibo user are read: from the wall of his page, from his albums where the
// wall is refused, or from the photo page of earlier years. For workers.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "albums/page_walk.h"

namespace vantorel {

inline const Text kWeiboHost = "weibo.com";

// One page of them.
struct WeiboPhotos {
  Page page;  // has a trouble when it is no page of photos
  std::vector<Text> addresses;
  std::optional<Text> next;       // what the next page is asked with, unless this is the last
  std::optional<Text> nextAlbum;  // the same for the first page of the user's next album
  Due due = Due::kUnknown;        // going by the site's count or the page before
  Text nick;                      // of the user; his number where the page doesn't tell it
  int64_t found = 0, count = 0;   // in the album so far, and the site's total for it
};
using WeiboReader = std::function<WeiboPhotos(int number, const Text& next)>;  // from 1 and ""

// "1005051234567890" of weibo.com/p/1005051234567890/photos and of the user's pages, which are
// weibo.com/u/1234567890, weibo.com/1234567890/profile, m.weibo.cn/profile/1234567890 and the like.
// Empty for any other address, also for a single post: weibo.com/1234567890/MaBcd12Ef.
Text WeiboPageId(const Text& address);
// False for the pages of earlier years that belong to no user.
bool IsWeiboUser(const Text& pageId);

// The first page, by the first way that gives one; the reader goes on from there. Where none does,
// the page has the trouble of the first way.
std::pair<WeiboPhotos, WeiboReader> FirstWeiboPhotos(const Text& pageId);

}  // namespace vantorel
