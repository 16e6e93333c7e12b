#include "albums/yupoo/window.h"

#include "albums/yupoo/pages.h"
#include "platform/dialogs.h"
#include "platform/system.h"
#include "shell/menu.h"
#include "toolkit/links.h"
#include "toolkit/search.h"
#include "tools/tool_boxes.h"

namespace vantorel {

YupooAlbumWindow::YupooAlbumWindow()
    : Window("又拍相册下载", {990, 650}, Border::kResizable, {990, 360}) {
  Grow(kWidens, {&编辑框1});
  Grow(kMovesRight, {&透明标签2, &编辑框2, &透明标签3, &编辑框3, &透明标签4, &按钮1});
  Grow(kWidens | kHeightens, {&超级列表框1});
  Grow(kMovesDown, {&全选项});
  Grow(kMovesDown | kWidens, {&进度条1, &进度条2});
  Grow(kMovesDown | kMovesRight, {&选择框1, &选择框2, &选择框3, &选择框4, &按钮2, &超级按钮1});

  onCreated = [this] {
    进度条1.SetVisible(false);
    进度条2.SetVisible(false);
  };
  编辑框1.onLeave = [this] { FillYupooPageRange(); };
  按钮1.onClick = [this] { StartYupooAlbumListing(); };
  按钮2.onClick = [this] { StartYupooAlbumDownload(); };
  超级按钮1.onClick = OpenSaveFolder;
  全选项.onClick = [this] {
    if (超级列表框1.rowCount() == 0) return 全选项.SetChecked(false);
    list.ToggleAllAlbumRows();
  };
  超级列表框1.onRightDown = [this] { ShowYupooRowMenu(); };
  打开相册网页.onChoose = [this] { OpenAddress(CurrentCell(kAddress)); };
  打开下载位置.onChoose = [this] { OpenRowFolder(超级列表框1, kFolder); };
  清空表格.onChoose = [this] { list.Clear(); };
}

void YupooAlbumWindow::FillYupooPageRange() {
  const Text address = 编辑框1.text();
  const int64_t page = IntegerOf(GetTextBetween(address + "&", "page=", "&"));
  if (!Contains(address, "page=") || page < 2) return;
  编辑框2.SetText(NumberText(page));
  编辑框3.SetText(NumberText(page));
}

void YupooAlbumWindow::StartYupooAlbumListing() {
  if (listing_.running()) return listing_.WindDown();
  const Text address = AddressIn(编辑框1.text());
  if (!Contains(address, YUPOO_DOMAIN)) return ShowMessage("请输入正确的又拍相册地址", {}, this);
  listing_.Start([this, address] { ListYupooAlbums(*this, address); });
}

void YupooAlbumWindow::StartYupooAlbumDownload() {
  if (download_.running()) return download_.WindDown();
  if (超级列表框1.rowCount() == 0) {
    return ShowMessage("请先分析相册，再选择相册下载！", "Halvecor提醒您：", this);
  }
  if (list.Ticked(AlbumList::kTopDown).empty()) {
    return ShowMessage("还未选择要下载的相册呢？", "Halvecor提醒您：", this);
  }
  download_.Start([this] { DownloadYupooAlbums(*this); });
}

void YupooAlbumWindow::ShowYupooRowMenu() {
  打开相册网页.SetEnabled(!CurrentCell(kAddress).empty());
  打开下载位置.SetEnabled(!CurrentCell(kFolder).empty());
  // A download knows its albums by their rows.
  清空表格.SetEnabled(!download_.running());
  又拍菜单.PopUp();
}

Text YupooAlbumWindow::CurrentCell(ListColumn column) const {
  return 超级列表框1.cell(超级列表框1.current(), column);
}

void OpenYupooAlbums() { TheWindow<YupooAlbumWindow>().OpenModal(); }

}  // namespace vantorel
