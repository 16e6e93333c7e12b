#include "albums/paged_album_window.h"

#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr int kLastPage = 999;

}  // namespace

PagedAlbumWindow::PagedAlbumWindow(AlbumWindowForm form, TextView lastPage)
    : AlbumWindow(std::move(form)), pages{this, lastPage} {
  MakeJobs({&选择框1, &选择框2}, kCanBeCancelled);
}

void PagedAlbumWindow::BeginList() {
  超级列表框1.SetColumnTitle(0, 选择框1.checked() ? "选择" : "图片");
  list.Clear();
  listed_ = std::set<Text>();
}

PageRange PagedAlbumWindow::ChosenPages() {
  if (!pages.单选框2.checked()) return {1, kLastPage};
  const int64_t first = std::max<int64_t>(IntegerOf(pages.编辑框2.text()), 1);
  if (IntegerOf(pages.编辑框3.text()) < first) pages.编辑框3.SetText(NumberText(kLastPage));
  return TakePageRange(pages.编辑框2, pages.编辑框3, Reversed::kKeepFirst);
}

void PagedAlbumWindow::AddNewAlbums(std::vector<Album> albums) {
  for (Album& album : albums) {
    if (!listed_.Change([&](std::set<Text>& keys) { return keys.insert(album.key).second; })) {
      continue;
    }
    if (选择框1.checked()) album.cover.clear();
    AddAlbumRow(album);
  }
  超级列表框1.ShowRow(超级列表框1.rowCount() - 1);
}

void PagedAlbumWindow::List(const ListPages& site) {
  const PageRange range = ChosenPages();
  PageWalk walk(site.sign, ListingFailures());
  std::vector<Album> albums;
  const auto read = [&](int number) {
    Page page = site.read(number);
    albums = site.cut(page.text);
    std::vector<Text> keys = KeysOf(albums, &Album::key);
    // Albums may follow a page that has only other entries, as Tuchong's posts of words.
    if (keys.empty() && Contains(page.text, site.entryWord)) keys = {page.text};
    return ListPage{std::move(page), std::move(keys)};
  };
  for (int number = range.first; number <= range.last && walk.goesOn(); ++number) {
    if (walk.Takes(number, [&] { return read(number); })) AddNewAlbums(albums);
  }
  if (超级列表框1.rowCount() == 0) ListingIsEmpty();
}

void PagedAlbumWindow::SavePicturesOf(const Album& album, std::vector<PictureToSave> pictures,
                                      DownloadFolder& folder, const Text& referer) {
  Saving how{.fileName = OwnNames(), .bar = &进度条1};
  if (!referer.empty()) how.request = RequestsFrom(referer);
  if (!选择框2.checked()) {
    how.fileName = PaddedNumbers(CountOrUnknown(IntegerOf(album.count)));
    for (PictureToSave& picture : pictures) picture.name.clear();
  }
  folder.Save(pictures, how);
}

}  // namespace vantorel
