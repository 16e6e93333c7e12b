// The window of a tool that lists albums and downloads those that the user ticks, from the bottom
// row up. A tool derives from it, adds its options in the line below the address, and says how its
// site's pages are read; ivsky.cpp is the model.
#pragma once

#include <optional>

#include "albums/album_list.h"
#include "albums/album_pages.h"
#include "platform/shared.h"
#include "tools/tool_job.h"

namespace vantorel {

// All that a download needs stands in the album's row, so a later listing changes nothing of it.
struct Album {
  Text title;
  Text count;  // of its pictures, as the site shows it
  Text key;    // its address or id
  Text owner;  // names the folder above it
  Text more;   // whatever else the listing has learnt
  Text cover;  // an address; empty: none is shown
};

struct AlbumWindowForm {
  Text caption;
  Text prompt;  // in front of the address
  int promptWidth = 110;
  Text listCaption = "获取图片";
  Text countTitle = "图片数量";
  CoverSize covers;
  bool hasOptions = true;  // leaves the line at kOptionsTop free
  Text nothingTicked = "还未选择要下载的图册呢？", nothingTickedTitle = "Halvecor提醒您：";
  // For a list without covers: its three columns, which AlbumCells fills.
  std::vector<Column> columns;
};

class AlbumWindow : public Window {
  const AlbumWindowForm form_;

 public:
  static constexpr int kOptionsTop = 48;

  // clang-format off
  Label       标签1{this, {12, 12, form_.promptWidth, 28}, form_.prompt};
  EditBox     编辑框1{this, {12 + form_.promptWidth, 12, 555 - form_.promptWidth, 28}};  // the address
  Button      按钮1{this, {575, 11, 94, 30}, form_.listCaption};
  Button      按钮2{this, {677, 11, 94, 30}, "立即下载"};
  ListView    超级列表框1{this, ListPlace(), Columns(), ListView::kWithTicksAndPictures};
  CheckBox    全选项{this, {12, 590, 90, 24}, "全部选择"};
  ProgressBar 进度条1{this, {110, 593, 457, 18}};
  Button      超级按钮1{this, {575, 587, 94, 30}, "取消获取"};  // shown while a listing can be cancelled
  Button      按钮3{this, {677, 587, 94, 30}, "打开文件夹"};
  StatusBar   状态条1{this, {{"先获取列表，再选择要下载的相册"}}};
  // clang-format on

 protected:
  explicit AlbumWindow(AlbumWindowForm form);
  ~AlbumWindow() = default;

  enum Cancel { kRunsToItsEnd, kCanBeCancelled };
  // Once, in the tool's constructor. `options` are disabled while a listing or download runs.
  void MakeJobs(const std::vector<Unit*>& options = {}, Cancel cancel = kRunsToItsEnd);

  Place ListPlace() const;
  // The address without blanks and with that scheme ("http://") where it had none; the box too.
  Text TidyAddress(TextView scheme);
  // For ListAlbums.
  void AddAlbumRow(const Album& album);
  // Tells why albums are missing from the list; the listing may go on. The first reason holds.
  void ListingFailed(Trouble why);
  PageWalk::Lost ListingFailures();  // the same for each page that a PageWalk loses
  // Says so where fewer albums or pages were found than the site counts.
  void CompareListing(int64_t found, int64_t count, TextView unit);
  // The site has sent its list, and the list is empty.
  void ListingIsEmpty();

  // Window thread: "获取图片" was pressed. The address to list, or nothing when it was refused.
  virtual std::optional<Text> AcceptAddress() = 0;
  // On a worker; it ends early once WindingDown(). Returns the page that the albums were looked
  // for on, which tells why when none was found.
  virtual Page ListAlbums(const Text& address) = 0;
  // On a worker. `number` is the album's place in this run, from 1.
  virtual void DownloadAlbum(DownloadRun& run, const Album& album, int number) = 0;
  // What the three visible columns show.
  virtual std::vector<Text> AlbumCells(const Album& album);

  AlbumList list{this, 超级列表框1, 全选项, form_.covers};

 private:
  std::vector<Column> Columns() const;
  void StartListing();
  Text ListingResult(const Page& page, int added) const;
  void StartDownload();

  std::optional<ToolJob> listing_, download_;
  Shared<Trouble> listingTrouble_;
  Shared<Text> listingRemark_;  // a shortfall, or that the list is empty
};

}  // namespace vantorel
