// Album windows whose site lists its albums page by page.
#pragma once

#include "albums/album_window.h"
#include "tools/tool_boxes.h"

namespace vantorel {

// "All pages, or from … to …": the left half of the line of options.
struct PageChoice {
  Window* const on;
  const Text describedLast;
  static constexpr int kTop = AlbumWindow::kOptionsTop;

  // clang-format off
  RadioBox 单选框1{on, {12, kTop, 94, 26}, "获取所有页", true};
  RadioBox 单选框2{on, {110, kTop, 104, 26}, "获取部分页："};
  EditBox  编辑框2{on, {214, kTop, 44, 26}, "1"};            // first page
  Label    透明标签1{on, {258, kTop, 24, 26}, "到", Align::kCentre};
  EditBox  编辑框3{on, {282, kTop, 44, 26}, describedLast};  // last page
  Label    透明标签2{on, {326, kTop, 24, 26}, "页", Align::kCentre};
  // clang-format on
};

// With covers that can be left out, pictures that can keep their names, and a listing that can be
// cancelled. Each listing empties the list.
class PagedAlbumWindow : public AlbumWindow {
 public:
  PageChoice pages;
  CheckBox 选择框1{this, {362, kOptionsTop, 196, 26}, "不显示缩略图，提高获取速度", true};
  CheckBox 选择框2{this, {562, kOptionsTop, 108, 26}, "图片显示原名"};

 protected:
  PagedAlbumWindow(AlbumWindowForm form, TextView lastPage);
  ~PagedAlbumWindow() = default;

  // When the address has been accepted.
  void BeginList();
  // Adds those that are not in the list yet.
  void AddNewAlbums(std::vector<Album> albums);

  struct ListPages {
    std::function<Page(int number)> read;
    Sign sign;  // of a page of the list that has no entries
    std::function<std::vector<Album>(const Text& page)> cut;
    Text entryWord;  // stands in every entry, also in those that are no albums
  };
  // The albums of the chosen pages, or of those before the end (page_walk.h).
  void List(const ListPages& site);
  // Under their own names where the user wants that, else numbered. With a referer the pictures are
  // asked for as from that page.
  void SavePicturesOf(const Album& album, std::vector<PictureToSave> pictures,
                      DownloadFolder& folder, const Text& referer = {});

 private:
  PageRange ChosenPages();

  Shared<std::set<Text>> listed_;  // keys
};

}  // namespace vantorel
