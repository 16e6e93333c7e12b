// "分析相册": a row for each album of a list, or one more row for a single album.
#include "albums/page_walk.h"
#include "albums/yupoo/pages.h"
#include "albums/yupoo/window.h"
#include "fetch/page_reader.h"
#include "tools/download_run.h"
#include "tools/tool_boxes.h"

namespace vantorel {
namespace {

void AddRow(YupooAlbumWindow& window, const YupooAlbum& album, TextView owner) {
  window.list.Add({NumberText(window.超级列表框1.rowCount() + 1), album.title, album.count,
                   "未下载", album.address, "", owner});
}

// Both listings hand back what went wrong, or nothing.
Text ListSingleAlbum(YupooAlbumWindow& window, const Text& address) {
  const Page page = ReadOnce(address);
  const YupooAlbum album = YupooAlbumOf(page.text, address);
  if (album.title.empty() && YupooPhotosOn(page.text, 1).empty()) {
    return "没有分析到相册：" + TroubleText(WhyNoAlbumsOn(page));
  }
  AddRow(window, album, kYupooNoOwner);
  return {};
}

// Users of the old host have moved; `address` follows them.
Page ReadListPage(YupooAlbumWindow& window, Text& address, int number) {
  const Page page = ReadOnce(YupooPageAddress(address, number));
  const std::optional<Text> moved = YupooMovedAddress(address);
  if (!moved || !YupooAlbumsOn(page.text, address).empty()) return page;
  address = *moved;
  window.编辑框1.SetText(address);
  return ReadOnce(YupooPageAddress(address, number));
}

Text ListPages(YupooAlbumWindow& window, Text address, const PageRange& range) {
  window.list.Clear();
  Text owner, missing;
  PageWalk walk(IsYupooPage, [&](int number, Trouble why) {
    if (missing.empty()) missing = "第 " + NumberText(number) + " 页" + TroubleText(why);
  });
  int64_t pages = 0;  // 0: unknown
  for (int number = range.first; number <= range.last && walk.goesOn(); ++number) {
    if (pages > 0 && number > pages) break;
    window.状态条1.SetText("正在分析第 " + NumberText(number) + " 页的相册");
    window.进度条1.Advance();
    Page page;
    std::vector<YupooAlbum> albums;
    const auto read = [&] {
      page = ReadListPage(window, address, number);
      albums = YupooAlbumsOn(page.text, address);
      return ListPage{page, KeysOf(albums, &YupooAlbum::address),
                      pages > 0 ? Due::kCounted : Due::kUnknown};
    };
    if (!walk.Takes(number, read)) continue;
    const bool isFirst = walk.pagesTaken() == 1;
    if (isFirst) owner = YupooOwnerName(page.text);
    // The list may grow while it is read.
    if (isFirst || pages > 0) pages = std::max(pages, YupooPageCount(page.text));
    window.进度条2.SetPosition(0);
    window.进度条2.SetMaximum(int(albums.size()));
    for (const YupooAlbum& album : albums) {
      AddRow(window, album, owner);
      window.进度条2.Advance();
    }
  }
  if (walk.pagesTaken() == 0)
    return "没有分析到相册：" + (missing.empty() ? Text("页面上没有相册") : missing);
  const int64_t wanted = std::min<int64_t>(pages, range.last) - range.first + 1;
  if (!missing.empty()) return "未能分析全部相册：" + missing;
  const Text shortfall = ShortfallText(walk.pagesTaken(), wanted, "页");
  return shortfall.empty() ? shortfall : "分析结束：" + shortfall;
}

}  // namespace

void ListYupooAlbums(YupooAlbumWindow& window, TextView typedAddress) {
  window.状态条1.SetText("正在初始化相册中……");
  const Text address = YupooListAddress(typedAddress);
  window.编辑框1.SetText(address);
  const PageRange range = TakePageRange(window.编辑框2, window.编辑框3);
  window.进度条1.SetPosition(0);
  window.进度条2.SetPosition(0);
  window.进度条1.SetMaximum(range.count());

  const Text failure = IsSingleYupooAlbum(address) ? ListSingleAlbum(window, address)
                                                   : ListPages(window, address, range);
  window.状态条1.SetText(WindingDown()     ? "已取消分析更多的相册。"
                         : failure.empty() ? "分析相册完成！"
                                           : failure);
  window.状态条1.SetPart(1, "当前共有 " + NumberText(window.超级列表框1.rowCount()) + " 个相册");
}

}  // namespace vantorel
