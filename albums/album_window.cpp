/*
 * Runs the two jobs of an album tool, listing and downloading. A listing hands the accepted
 * address to the tool's ListAlbums on a worker, which adds rows through AddAlbumRow; each row
 * carries the album's data in columns of no width. A download turns the ticked rows back into
 * albums on the window thread and gives the worker its own copy. MakeJobs must have run before a
 * button is pressed, since the handlers use both jobs without asking whether they exist.
 */
#include "albums/album_window.h"

#include "item/page_parts.h"
#include "platform/dialogs.h"
#include "shell/menu.h"
#include "toolkit/desktop_link.h"
#include "toolkit/html.h"
#include "toolkit/links.h"
#include "toolkit/names.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr TextView kEmptyList = "列表是空的";

// Starts behind the three visible columns. AddAlbumRow appends its cells in this same order, so a
// change here needs one there.
enum HiddenColumn { kKey = 3, kTitle, kCount, kOwner, kMore, kColumnCount };

Album AlbumOf(const std::vector<Text>& row) {
  return {.title = CleanTitleForFileName(row[kTitle]),
          .count = row[kCount],
          .key = RemoveLineBreaks(row[kKey]),
          .owner = row[kOwner],
          .more = row[kMore]};
}

}  // namespace

AlbumWindow::AlbumWindow(AlbumWindowForm form)
    : Window(form.caption, {783, 650}, Border::kResizable), form_(std::move(form)) {
  Grow(kWidens, {&编辑框1});
  Grow(kMovesRight, {&按钮1, &按钮2});
  Grow(kWidens | kHeightens, {&超级列表框1});
  Grow(kMovesDown, {&全选项});
  Grow(kMovesDown | kWidens, {&进度条1});
  Grow(kMovesDown | kMovesRight, {&超级按钮1, &按钮3});

  onCreated = [this] {
    进度条1.SetVisible(false);
    超级按钮1.SetVisible(false);
  };
  按钮1.onClick = [this] { StartListing(); };
  超级按钮1.onClick = [this] { listing_->WindDown(); };
  按钮2.onClick = [this] { StartDownload(); };
  按钮3.onClick = OpenSaveFolder;
}

Place AlbumWindow::ListPlace() const {
  // The lower edge stays at 579 either way: the list is 497 high from 82, or 529 high from 50.
  const int top = form_.hasOptions ? kOptionsTop + 34 : kOptionsTop + 2;
  return {12, top, 759, 579 - top};
}

std::vector<Column> AlbumWindow::Columns() const {
  constexpr int kTickRoom = 34;
  std::vector<Column> columns = form_.columns;
  if (columns.empty()) {
    columns = {{"图片", form_.covers.width + kTickRoom},
               {.title = "标题", .grows = true},
               {form_.countTitle, 120, Align::kCentre}};
  }
  // Adds the hidden columns with no width. The form must give exactly three columns, or the hidden
  // ones no longer stand where HiddenColumn looks for them.
  columns.resize(kColumnCount, {.width = 0});
  return columns;
}

void AlbumWindow::MakeJobs(const std::vector<Unit*>& options, Cancel cancel) {
  JobLocks locks{.disabled = {&编辑框1, &按钮1, &按钮2}, .shown = {&进度条1}};
  locks.disabled.insert(locks.disabled.end(), options.begin(), options.end());
  // Both jobs disable both start buttons, so neither can be started while the other runs. Only the
  // download shows the progress bar.
  download_.emplace(this, locks);
  locks.shown.clear();
  if (cancel == kCanBeCancelled) {
    locks.shown = {&超级按钮1};
    locks.stop = {.button = &超级按钮1, .stopping = "正在取消"};
  }
  listing_.emplace(this, locks);
}

Text AlbumWindow::TidyAddress(TextView scheme) {
  Text address = DesktopLink(AddressIn(编辑框1.text()));
  if (!StartsWith(address, "http", Letters::kAnyCase)) address = Text(scheme) + address;
  编辑框1.SetText(address);
  return address;
}

std::vector<Text> AlbumWindow::AlbumCells(const Album& album) {
  return {"", album.title, album.count};
}

void AlbumWindow::AddAlbumRow(const Album& album) {
  // An override of AlbumCells must return three cells too. The title and count are stored again
  // behind them, because a tool may show something else in the visible ones.
  std::vector<Text> cells = AlbumCells(album);
  cells.insert(cells.end(), {album.key, album.title, album.count, album.owner, album.more});
  const int row = list.Add(std::move(cells), album.cover);
  状态条1.SetText("正在获取……当前共有 " + NumberText(row + 1) + " 个相册");
}

void AlbumWindow::ListingFailed(Trouble why) {
  if (listingTrouble_ == Trouble::kNone) listingTrouble_ = why;
}

PageWalk::Lost AlbumWindow::ListingFailures() {
  return [this](int, Trouble why) { ListingFailed(why); };
}

void AlbumWindow::CompareListing(int64_t found, int64_t count, TextView unit) {
  listingRemark_ = ShortfallText(found, count, unit);
}

void AlbumWindow::ListingIsEmpty() { listingRemark_ = Text(kEmptyList); }

void AlbumWindow::StartListing() {
  const std::optional<Text> address = AcceptAddress();
  if (!address) return;
  // Cleared before the worker starts, as the first trouble is kept and an old one would hide the
  // new.
  listingTrouble_ = Trouble::kNone;
  listingRemark_ = Text();
  状态条1.SetText("正在获取……");
  listing_->Start([this, address] {
    // The list may still hold rows of earlier listings, so only the difference tells what this one
    // has found.
    const int before = 超级列表框1.rowCount();
    const Page page = ListAlbums(*address);
    状态条1.SetText(ListingResult(page, 超级列表框1.rowCount() - before));
  });
}

Text AlbumWindow::ListingResult(const Page& page, int added) const {
  const Text rows = "当前共有 " + NumberText(超级列表框1.rowCount()) + " 个相册";
  const Text trouble = TroubleText(listingTrouble_), remark = listingRemark_;
  // The order matters: a cancelled listing is reported as such even if it added nothing, and a
  // trouble goes before a mere shortfall.
  if (WindingDown()) return "已取消获取，" + rows;
  if (added == 0) {
    return "没有获取到相册：" + FirstNotEmpty({trouble, remark, TroubleText(WhyNoAlbumsOn(page))});
  }
  if (!trouble.empty()) return "未能获取全部相册：" + trouble + "。" + rows;
  // Once albums have been added, the remark that a list was empty would contradict them and is
  // left out.
  if (!remark.empty() && remark != kEmptyList) return "获取结束，" + rows + "：" + remark;
  return "获取完成，" + rows;
}

void AlbumWindow::StartDownload() {
  std::vector<Album> albums;
  for (const int row : list.Ticked(AlbumList::kBottomUp)) {
    albums.push_back(AlbumOf(超级列表框1.row(row)));
  }
  if (albums.empty()) return ShowMessage(form_.nothingTicked, form_.nothingTickedTitle, this);
  download_->Start([this, albums] {
    // One run serves all albums, so the closing text speaks for them together.
    DownloadRun run;
    int number = 0;
    for (const Album& album : albums) {
      进度条1.SetPosition(0);
      状态条1.SetText("正在下载第 " + NumberText(++number) + " 个，共 " +
                      NumberText(albums.size()) + " 个：" + album.title);
      DownloadAlbum(run, album, number);
    }
    状态条1.SetText(run.ClosingText());
  });
}

}  // namespace vantorel
