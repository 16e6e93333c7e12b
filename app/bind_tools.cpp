#include <functional>
#include <vector>

#include "app/bind.h"
#include "browser/browser_windows.h"
#include "pictures/stitch_window.h"
#include "pictures/watermark_window.h"
#include "platform/application.h"
#include "shell/antivirus_window.h"
#include "shell/closing.h"
#include "shell/link_box.h"
#include "shell/maker.h"
#include "shell/menu.h"
#include "shell/option_boxes.h"
#include "shell/review_settings_window.h"
#include "shell/save_folder.h"
#include "shell/supported_sites_window.h"
#include "shell/upgrade_window.h"

namespace vantorel {
namespace {

// How a window opens: alone, with the others disabled meanwhile; beside the others; or
// always above the main window.
template <class W>
void Modal() {
  TheWindow<W>().OpenModal();
}
template <class W>
void Beside() {
  TheWindow<W>().Open();
}
template <class W>
void Above() {
  TheWindow<W>().Open(&TheWindow<MainWindow>());
}

struct Row {
  MenuEntry& entry;
  std::vector<Button*> buttons;  // that do the same
  std::function<void()> choose;  // empty: entry and buttons are disabled
};

// What needs an address of the maker, when the build has one.
std::function<void()> With(const Text& address, std::function<void()> choose) {
  return address.empty() ? nullptr : std::move(choose);
}

void OpenStitching() {
  auto& stitching = TheWindow<ImageStitchWindow>();
  auto& main = TheWindow<MainWindow>();
  stitching.pictureFolder = TypedSaveFolder;
  stitching.showMainWindow = [&main](bool shown) { main.SetVisible(shown); };
  stitching.Open();
}

}  // namespace

// Declares the routine that opens a tool where its row names it, so that no header lists them all.
#define TOOL(name) \
  [] {             \
    void name();   \
    return &name;  \
  }()

static std::vector<Row> Rows(MainWindow& main) {
  return {
      {main.保存当前网址, {}, SaveUrlBox},
      {main.先登录再下图, {}, OpenInternalBrowser},
      {main.打开官方网站, {}, With(g_maker.homePage, OpenHomePage)},
      {main.检查更新, {}, With(g_maker.updateSite, Modal<UpgradeWindow>)},
      {main.创建桌面快捷方式, {}, SendDesktopShortcut},
      {main.关闭程序, {}, EndProgram},

      {main.高级设置, {}, OnSettingsButton},
      {main.水印设置, {&main.按钮11}, Modal<WatermarkSettingsWindow>},
      {main.评论设置, {}, Above<ReviewImageSettingsWindow>},
      {main.关闭选项, {}, [&main] { TheWindow<ClosePromptWindow>().OpenModal(&main); }},

      {main.整店宝贝下载, {&main.按钮3}, TOOL(OpenWholeShopLinks)},
      {main.整页宝贝下载, {&main.按钮9}, TOOL(OpenListPageLinks)},
      {main.分类宝贝下载, {&main.按钮4}, TOOL(OpenCategoryDownload)},
      {main.搜索宝贝下载, {}, TOOL(OpenItemSearch)},
      {main.直通车图片下载, {}, TOOL(OpenPromotedItemImages)},
      {main.又拍相册下载, {&main.按钮7}, TOOL(OpenYupooAlbums)},
      {main.搜索图片下载, {}, TOOL(OpenImageSearch)},
      {main.QQ相册下图, {}, TOOL(OpenQqAlbums)},
      {main.新浪爱拍相册下图, {}, TOOL(OpenSinaAipaiAlbums)},
      {main.新浪微博相册下图, {}, TOOL(OpenWeiboAlbums)},
      {main.天堂图片网下图, {}, TOOL(OpenIvskyAlbums)},
      {main.图虫相册下图, {}, TOOL(OpenTuchongAlbums)},
      {main.店铺装修模板下图, {}, TOOL(OpenShopTemplates)},
      {main.POCO相册下载, {}, TOOL(OpenPocoAlbums)},
      {main.有图相册下载, {}, TOOL(OpenUootuAlbums)},
      {main.微商相册下载, {}, TOOL(OpenWechatAlbums)},
      {main.阿里巴巴相册下载, {}, TOOL(OpenShop1688Albums)},
      {main.贴吧图片批量下载, {}, TOOL(OpenTiebaImages)},
      {main.花瓣网图片批量下载, {}, TOOL(OpenHuabanImages)},
      {main.堆糖生活家批量下载, {}, TOOL(OpenDuitang)},
      {main.长图拼接切图, {&main.按钮10}, OpenStitching},
      {main.网址验证工具, {}, TOOL(OpenUrlCheck)},

      {main.关于, {}, ShowAbout},
      {main.软件帮助, {}, With(g_maker.homePage, OpenHomePage)},
      {main.误报说明, {}, Modal<AntivirusHelpWindow>},
      {main.支持哪些平台, {}, Beside<SupportedSitesWindow>},
  };
}

void BindTools() {
  MainWindow& main = TheWindow<MainWindow>();
  const std::vector<Row> rows = Rows(main);
  for (const Row& row : rows) {
    row.entry.onChoose = row.choose;
    for (Button* button : row.buttons) button->onClick = row.choose;
  }
  main.onCreated = [rows, created = main.onCreated] {
    if (created) created();
    for (const Row& row : rows) {
      row.entry.SetEnabled(bool(row.choose));
      for (Button* button : row.buttons) button->SetEnabled(bool(row.choose));
    }
  };
}

}  // namespace vantorel
