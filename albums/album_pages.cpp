/*
 * Collects the pictures of an album page by page and offers small helpers for the tools that read
 * such pages. For each page a PageWalk is given a function that reads it, cuts out its pictures
 * and tells whether more are due, and the walk decides whether the page counts and whether to go
 * on.
 */
#include "albums/album_pages.h"

#include <algorithm>

#include "toolkit/json.h"
#include "toolkit/search.h"

namespace vantorel {

// With a count of 45, more are due behind 40 and none behind 45.
Due PictureCount::DueBehind(int64_t passed) const {
  if (count_ == 0) return Due::kUnknown;
  return passed < count_ ? Due::kCounted : Due::kNo;
}

std::vector<PictureToSave> PicturesOfAlbum(const AlbumPages& album, DownloadFolder& folder) {
  const int64_t count = CountOrUnknown(album.count);
  // A count of 45 at 20 a page gives 3 pages; an unknown one counts as 9999 and gives 500.
  int64_t pages = count <= album.perPage ? 1 : count / album.perPage + 1;
  PageWalk walk(album.sign, FailuresOf(album.title, folder));
  std::vector<PictureToSave> all;
  size_t gap = 0;
  int64_t found = 0;
  for (int number = 1; number <= pages && walk.goesOn(); ++number) {
    // A site may put more pictures on a page than it is known to.
    const int64_t passed = std::max(int64_t(number - 1) * album.perPage, int64_t(all.size()));
    // Takes the count as the site names it, so that 0 remains unknown here and does not become
    // 9999.
    const Due due = PictureCount(album.count).DueBehind(passed);
    std::vector<PictureToSave> pictures;
    const auto read = [&] {
      Page page = album.read(number);
      pictures = album.cut(page.text);
      return ListPage{std::move(page), KeysOf(pictures, &PictureToSave::address), due};
    };
    if (!walk.Takes(number, read)) {
      gap += size_t(album.perPage);
      continue;
    }
    const bool isFull = int64_t(pictures.size()) >= album.perPage;
    if (number == pages && isFull && !album.onlyFirst) ++pages;
    // Places for lost pages are added only when a later page arrives, so losses at the end leave
    // no empty entries.
    all.resize(all.size() + std::exchange(gap, 0));
    all.insert(all.end(), pictures.begin(), pictures.end());
    found += int64_t(pictures.size());
  }
  folder.CompareCount(album.title, found, album.count, album.unit);
  if (album.onlyFirst) all.resize(std::min(all.size(), size_t(count)));
  return all;
}

Sign HasListAt(TextView path) {
  // The dot in front lets a path of one step work too: "list" and "data.list" both give "list".
  const Sign none = EmptyListAt(AfterLast("." + Text(path), "."));
  return [path = Text(path), none](const Text& reply) {
    const bool hasEntries = !Json::OfReply(reply).At(path).items().empty();
    return hasEntries || (none.IsOn(reply) && IsOrderlyJson(reply));
  };
}

PageWalk::Lost FailuresOf(const Text& title, DownloadFolder& folder) {
  // The folder is held by reference and must outlive the returned function.
  return [title, &folder](int number, Trouble why) {
    folder.Fail(number == 1 ? title : title + " 第 " + NumberText(number) + " 页", why);
  };
}

Text StepBehind(TextView address, TextView marker) {
  const Text rest = After(address, marker);
  return rest.substr(0, std::min(TextView(rest).find_first_of("/?&#"), rest.size()));
}

Text IdAtEndOf(TextView address) {
  if (address.ends_with('/')) address.remove_suffix(1);
  return AfterLast(address, "/");
}

std::vector<PictureToSave> PicturesAt(const std::vector<Text>& addresses) {
  std::vector<PictureToSave> pictures;
  for (const Text& address : addresses) pictures.push_back({address});
  return pictures;
}

}  // namespace vantorel
