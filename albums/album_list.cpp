/*
 * Keeps the rows of an album listing, their ticks and their covers in step. Add puts a row in the
 * list and queues its cover address, and a background job takes the whole queue at once, reads the
 * pictures and puts each into its row. The mutex guards the queue and loadsFor_, which tells
 * whether a loader is at work for the present opening of the window. Clear ends that work before
 * it empties the rows. The box for all rows is unticked as soon as one row loses its tick.
 */
#include "albums/album_list.h"

#include <algorithm>

#include "platform/web_requests.h"

namespace vantorel {
namespace {

constexpr int kCoversAtOnce = 4;

}  // namespace

AlbumList::AlbumList(Window* window, ListView& rows, CheckBox& all, CoverSize covers)
    : window_(window), rows_(rows), all_(all), size_(covers) {
  all_.onClick = [this] { ToggleAllAlbumRows(); };
  rows_.onRowClick = [this](int row) { ToggleAlbumRowCheck(row); };
  rows_.onTick = [this](int row) {
    if (!rows_.ticked(row)) UntickAllBox();
  };
}

int AlbumList::Add(std::vector<Text> cells, TextView cover) {
  ThrowIfStopped();
  const int row = rows_.AddRow(std::move(cells));
  if (cover.empty() || row < 0) return row;

  std::lock_guard lock(mutex_);
  // Made once, when the first cover is wanted, and then shared by the rows.
  if (blank_.empty()) blank_ = Thumbnail({});
  rows_.SetRowPicture(row, blank_);
  // The loader sets loadsFor_ to 0 under this same lock when it finds the queue empty, so a new
  // cover is either taken by the running loader or starts another.
  if (const int opening = window_->opening(); loadsFor_ != opening) {
    loadsFor_ = opening;
    // Clear leaves old entries in the queue; they name rows of the former listing and are dropped
    // here.
    wanted_.clear();
    loader_ = window_->StartJob([this] { LoadCovers(); });
  }
  wanted_.push_back({row, cover});
  return row;
}

void AlbumList::Clear() {
  {
    std::lock_guard lock(mutex_);
    loader_.RequestStop();
    loadsFor_ = 0;
  }
  rows_.Clear();
  UntickAllBox();
}

// Stops are asked for under the lock, so no cover reaches a row of a later listing.
void AlbumList::LoadCovers() {
  for (;;) {
    std::deque<WantedCover> covers;
    {
      std::lock_guard lock(mutex_);
      // Comes before the swap, or a stopped loader would take covers that the next listing has
      // queued.
      ThrowIfStopped();
      covers.swap(wanted_);
      if (covers.empty()) {
        loadsFor_ = 0;
        return;
      }
    }
    std::vector<HttpRequest> requests;
    for (const WantedCover& cover : covers) requests.push_back(PlainReadRequest(cover.address));
    ReadAhead reads(std::move(requests), kCoversAtOnce);
    for (const WantedCover& cover : covers) {
      const HttpReply reply = reads.Next();
      // Next has already used up this cover's reply, so replies and covers stay paired, and the
      // row keeps its blank picture.
      if (!reply.ok()) continue;
      const Picture thumbnail = Thumbnail(Picture::Decode(reply.body));
      std::lock_guard lock(mutex_);
      ThrowIfStopped();
      rows_.SetRowPicture(cover.row, thumbnail);
    }
  }
}

Picture AlbumList::Thumbnail(const Picture& cover) const {
  Canvas canvas(size_.width, size_.height);
  if (!cover.empty()) {
    // With height 100 and drawnHeight 130 the lowest 30 are lost; with drawnHeight 0 the larger
    // value is 100 and the cover just fits.
    canvas.Draw(cover, {0, 0, size_.width, std::max(size_.height, size_.drawnHeight)});
  }
  return canvas.picture();
}

std::vector<int> AlbumList::Ticked(Order order) const {
  std::vector<int> ticked;
  for (int row = 0; row < rows_.rowCount(); ++row) {
    if (rows_.ticked(row)) ticked.push_back(row);
  }
  if (order == kBottomUp) std::ranges::reverse(ticked);
  return ticked;
}

void AlbumList::ToggleAllAlbumRows() {
  rows_.SetAllTicked(all_.checked());
  all_.SetText(all_.checked() ? "取消选择" : "全部选择");
}

void AlbumList::ToggleAlbumRowCheck(int row) {
  rows_.SetTicked(row, !rows_.ticked(row));
  if (!rows_.ticked(row)) UntickAllBox();
}

// Changes only the box: the ticks of the other rows stay.
void AlbumList::UntickAllBox() {
  all_.SetChecked(false);
  all_.SetText("全部选择");
}

}  // namespace vantorel
