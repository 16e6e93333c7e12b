#include "albums/wechat/window.h"

#include <algorithm>

#include "albums/wechat/feed.h"
#include "pictures/watermark_window.h"
#include "platform/dialogs.h"
#include "platform/web_requests.h"
#include "shell/menu.h"
#include "tools/tool_boxes.h"

namespace vantorel {
namespace {

bool Covers(const Unit& unit, int left, int top) {
  const Place place = unit.place();
  return left >= place.left && left < place.left + place.width && top >= place.top &&
         top < place.top + place.height;
}

}  // namespace

WechatAlbumWindow::WechatAlbumWindow()
    : Window("微商相册下载", {950, 650}, Border::kResizable, {950, 400}) {
  Grow(kWidens, {&编辑框1, &编辑框4});
  Grow(kMovesRight, {&透明标签5, &超级按钮3, &选择框11, &按钮1, &透明标签8, &日期框1, &透明标签9,
                     &日期框2, &透明标签4, &编辑框2, &透明标签3, &编辑框3, &透明标签2, &组合框1,
                     &选择框3, &选择框4, &选择框6});
  Grow(kWidens | kHeightens, {&超级列表框1});
  Grow(kMovesDown | Growth{.width = 33}, {&进度条3});
  Grow(kMovesDown | Growth{.left = 33, .width = 33}, {&进度条1});
  Grow(kMovesDown | Growth{.left = 66, .width = 34}, {&进度条2});
  Grow(kMovesDown | kMovesRight, {&超级按钮1});

  onCreated = [this] { InitWechatAlbumWindow(); };
  onMouseMove = [this](int left, int top) { FollowMouse(left, top); };
  按钮1.onClick = [this] { StartWechatAlbumDownload(); };
  超级列表框1.onFocus = [this] { HideWechatOptionGroups(); };
  超级列表框1.onDoubleClick = [this] { OpenRowFolder(超级列表框1, kFolder); };
  透明标签6.onDoubleClick = [this] { ProbeWechatAlbumSite(); };
  超级按钮1.onClick = OpenSaveFolder;
  超级按钮2.onClick = [this] { TheWindow<WatermarkSettingsWindow>().OpenModal(this); };
  超级按钮3.onClick = [this] {
    if (!编辑框1.text().empty()) return;
    编辑框1.SetText(Text(kWechatSite) + "/static/index.html#/shop_detail/xxxxxxxx");
  };
}

void WechatAlbumWindow::InitWechatAlbumWindow() {
  HideWechatOptionGroups();
  for (ProgressBar* bar : {&进度条1, &进度条2, &进度条3}) bar->SetVisible(false);
  DateTime monthAgo = Now();
  --monthAgo.month;
  ++monthAgo.day;
  日期框1.SetDate(monthAgo);
  ProbeWechatAlbumSite();
  LoadBox(编辑框1, kWechatAddressFile);
}

void WechatAlbumWindow::StartWechatAlbumDownload() {
  const auto say = [this](TextView text) { ShowMessage(text, "Halvecor提醒您：", this); };
  const std::vector<Text> lines = TakeLines(编辑框1);
  if (std::ranges::none_of(lines, IsWechatAddress)) return say("请复制正确的微商相册网址！");
  if (!选择框1.checked() && !选择框2.checked()) {
    return say("您要下载图片还是小视频？请最少选择一项！");
  }
  download_.Start([this, lines] { DownloadWechatAlbums(*this, lines); });
}

// A group stays while the mouse is near it. The two overlap, so only one shows at a time.
void WechatAlbumWindow::FollowMouse(int left, int top) {
  const bool onPictures = Covers(选择框1, left, top), onVideos = Covers(选择框2, left, top);
  const bool showsVideos = onVideos && 选择框2.checked();
  if (onPictures && 选择框1.checked()) 分组框1.SetVisible(true);
  if (showsVideos || left < 42 || left > 410 || top < 70) 分组框1.SetVisible(false);
  if (showsVideos) 分组框2.SetVisible(true);
  if (!onVideos && (left < 165 || left > 455 || top < 100)) 分组框2.SetVisible(false);
}

void WechatAlbumWindow::HideWechatOptionGroups() {
  分组框1.SetVisible(false);
  分组框2.SetVisible(false);
}

// Only the cookies of the reply are wanted.
void WechatAlbumWindow::ProbeWechatAlbumSite() {
  StartJob([] { PlainRead(Text(kWechatSite) + "/"); });
}

void OpenWechatAlbums() { TheWindow<WechatAlbumWindow>().OpenModal(); }

}  // namespace vantorel
