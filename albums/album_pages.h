// The walk through the pages of one album. For workers.
#pragma once

#include "albums/page_walk.h"
#include "fetch/page_reader.h"
#include "tools/download_run.h"

namespace vantorel {

// What an album counts as whose site names no number of pictures.
inline constexpr int64_t kUnknownPictureCount = 9999;
inline int64_t CountOrUnknown(int64_t count) { return count > 0 ? count : kUnknownPictureCount; }

// How many pictures an album has, as its site counts them: in the list of albums, and anew on each
// page of the album. 0: unknown, or none.
class PictureCount {
 public:
  explicit PictureCount(int64_t listed = 0) : count_(std::max<int64_t>(listed, 0)) {}
  // A page that the site has lost may say 0, so that never replaces a number.
  void Renew(int64_t count) {
    if (count > 0) count_ = count;
  }
  Due DueBehind(int64_t passed) const;  // whether more follow the first `passed`
  int64_t value() const { return count_; }

 private:
  int64_t count_;
};

struct AlbumPages {
  Text title;         // for the user, when a page fails
  int64_t count = 0;  // as the site names it; 0: unknown
  int perPage = 20;
  std::function<Page(int number)> read;  // from 1
  Sign sign;                             // of a page of the album that has no pictures
  std::function<std::vector<PictureToSave>(const Text& page)> cut;
  Text unit = "张";        // in which the user is told of a shortfall
  bool onlyFirst = false;  // the user wants the first `count` and no more
};

// The pictures of pages 1 to count ÷ perPage + 1, or of those before the end (page_walk.h). While
// the last of them is full another one follows, as the album may have grown since its count was
// read. A lost page is a failure of the folder; pictures without an address stand for its own, so
// that their numbers stay free for the next run. The folder is also told when the count is not
// reached.
std::vector<PictureToSave> PicturesOfAlbum(const AlbumPages& album, DownloadFolder& folder);

// The sign of a reply in JSON that has entries at that path ("data.list"), or an empty list or
// null there and tells of no error.
Sign HasListAt(TextView path);

// For a PageWalk: each lost page is a failure of the folder, "春装 第 2 页".
PageWalk::Lost FailuresOf(const Text& title, DownloadFolder& folder);

// "7" of "http://a.com/albums/7?from=b" behind "/albums/"; empty without the marker.
Text StepBehind(TextView address, TextView marker);
// "7" of "http://a.com/albums/7" and of "http://a.com/albums/7/".
Text IdAtEndOf(TextView address);

// Pictures that have no names of their own.
std::vector<PictureToSave> PicturesAt(const std::vector<Text>& addresses);

}  // namespace vantorel
