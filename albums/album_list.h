// What the lists of all album windows do: a click on a row ticks it, one box ticks them all, and
// covers load beside the listing. A member of its window, below the two units. Any thread.
#pragma once

#include <deque>
#include <mutex>

#include "platform/window.h"

namespace vantorel {

struct CoverSize {
  int width = 0, height = 0;
  int drawnHeight = 0;  // the cover is stretched to this and cut off below; 0: to `height`
};

class AlbumList {
 public:
  AlbumList(Window* window, ListView& rows, CheckBox& all, CoverSize covers = {});

  // The new row's index. With an address it has a blank cover until the real one has arrived.
  int Add(std::vector<Text> cells, TextView cover = {});
  // In place of the list's own Clear: covers that are on their way are given up.
  void Clear();

  enum Order { kTopDown, kBottomUp };
  std::vector<int> Ticked(Order order) const;

  // What a click on the box does; a window with a rule of its own calls it from its handler.
  void ToggleAllAlbumRows();

 private:
  struct WantedCover {
    int row;
    Text address;
  };

  void ToggleAlbumRowCheck(int row);
  void UntickAllBox();
  void LoadCovers();
  Picture Thumbnail(const Picture& cover) const;

  Window* const window_;
  ListView& rows_;
  CheckBox& all_;
  const CoverSize size_;

  std::mutex mutex_;
  std::deque<WantedCover> wanted_;
  Picture blank_;
  Worker loader_;
  int loadsFor_ = 0;  // the window's opening; 0: the loader has nothing to do
};

}  // namespace vantorel
