#include "albums/album_pages.h"

#include <unordered_set>

#include "platform/worker.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr int kMostFailuresInARow = 2;

}  // namespace

std::vector<PictureToSave> PicturesOfAlbum(const AlbumPages& album, DownloadFolder& folder) {
  const int64_t count = CountOrUnknown(album.count);
  const int64_t pages = count <= album.perPage ? 1 : count / album.perPage + 1;
  std::vector<PictureToSave> all;
  std::unordered_set<Text> seen;
  size_t gap = 0;
  int failures = 0;
  for (int number = 1; number <= pages && failures < kMostFailuresInARow && !WindingDown();
       ++number) {
    const Page page = album.read(number);
    const std::vector<PictureToSave> pictures = album.cut(page.text);
    if (pictures.empty()) {
      const Trouble why = WhyNothingOn(page);
      // A site may put more pictures on a page than it is known to.
      const int64_t passed = std::max(int64_t(number - 1) * album.perPage, int64_t(all.size()));
      const bool isPastTheEnd =
          album.count > 0 ? passed >= count
                          : number > 1 && (why == Trouble::kGone || why == Trouble::kNotRecognised);
      if (isPastTheEnd) break;
      folder.Fail(number == 1 ? album.title : album.title + " 第 " + NumberText(number) + " 页",
                  why);
      gap += size_t(album.perPage);
      ++failures;
      continue;
    }
    const size_t known = seen.size();
    for (const PictureToSave& picture : pictures) seen.insert(picture.address);
    if (seen.size() == known) break;
    all.resize(all.size() + std::exchange(gap, 0));
    all.insert(all.end(), pictures.begin(), pictures.end());
    failures = 0;
  }
  return all;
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
