#include "collectors/promoted_items_window.h"

#include <algorithm>

#include "collectors/list_signs.h"
#include "fetch/page_reader.h"
#include "pictures/picture_files.h"
#include "platform/dialogs.h"
#include "shell/exports.h"
#include "shell/menu.h"
#include "shell/options.h"
#include "toolkit/encoding.h"
#include "toolkit/escapes.h"
#include "toolkit/html.h"
#include "toolkit/names.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

const Text kSearchPage = "https://re.taobao.com/search";
constexpr TextView kKeywordFile = "keyword.txt";
constexpr TextView kResultFrame = "J_waterfallWrapper";
constexpr int64_t kItemsOnAPage = 200;
constexpr auto kPauseAfterPage = 500ms;

struct PromotedItem {
  Text picture, title, price, buyers, shop;
};

// `page` counts from 1, the site from 0.
Text SearchAddress(TextView keyword, int page) {
  return kSearchPage + "?keyword=" + UrlEncodeGbk(GbkToUtf8(keyword)) +
         "&frontcatid=&isinner=1&_input_charset=utf-8&page=" + NumberText(page - 1);
}

std::vector<PromotedItem> ItemsOn(const Text& page) {
  std::vector<PromotedItem> items;
  for (const Text& piece : Pieces(page, "data-ks-lazyload=\"")) {
    const Text picture =
        Remove(DecodeEntities(UpTo(piece, "\"")), "_260x260.jpg", Letters::kAnyCase);
    // An item without a picture must end as "下载失败". The saver would skip an empty address.
    items.push_back({.picture = picture.empty() ? Text("https://") : picture,
                     .title = DecodeEntities(GetTextBetween(piece, "title=\"", "\"")),
                     .price = GetTextBetween(piece, "&yen; <strong>", "</"),
                     .buyers = GetTextBetween(piece, "payNum\">", "人"),
                     .shop = DecodeEntities(GetTextBetween(piece, "shopNick\">", "</"))});
  }
  return items;
}

// `title`: of the keyword's earlier pages.
Trouble WhyNone(const Page& page, const Text& title) {
  const Trouble why = WhyNoEntriesOn(page, kResultFrame, title);
  return title.empty() ? OrNotOffered(why) : why;
}

// Gives each item its row and its picture. Rows and files have the same number, which runs on
// through all pages and keywords.
void SaveItems(PromotedItemImageWindow& window, const std::vector<PromotedItem>& items,
               DownloadFolder& folder, int rowsBefore, size_t digits) {
  ListView& list = window.超级列表框1;
  const auto addRow = [&](size_t i) {
    const PromotedItem& item = items[i];
    const int row = list.AddRow({folder.path(), NumberText(list.rowCount() + 1), item.title,
                                 item.price, item.buyers, item.shop, "正在下载"});
    list.ShowRow(row);
    return row;
  };
  std::vector<PictureToSave> pictures;
  for (const PromotedItem& item : items) {
    pictures.push_back({item.picture, CleanTitleForFileName(item.title)});
  }

  int row = addRow(0);
  const auto fileName = [&](const PictureToSave& picture, int numberInFolder) {
    return PadLeftWithZeros(NumberText(rowsBefore + numberInFolder), digits) + "_" + picture.name +
           GetImageExtension(picture.address);
  };
  const auto saved = [&](const SavedPicture& picture, const Text&) {
    list.SetCell(row, window.kState, picture.isThere() ? "下载成功" : "下载失败");
    if (size_t(picture.position) < items.size()) row = addRow(size_t(picture.position));
  };
  const size_t done =
      folder.Save(pictures, {.fileName = fileName, .bar = &window.进度条2, .saved = saved}).size();
  if (done < items.size()) list.RemoveRow(row);  // the stop came before its turn
}

}  // namespace

PromotedItemImageWindow::PromotedItemImageWindow()
    : Window("淘宝直通车图片下载", {1000, 618}, Border::kResizable, {860, 400}) {
  Grow(kWidens, {&编辑框1});
  Grow(kMovesRight, {&透明标签2, &透明标签3, &编辑框2, &透明标签4, &编辑框3, &透明标签5, &按钮1,
                     &进度条1, &进度条2});
  Grow(kWidens | kHeightens, {&超级列表框1});
  Grow(kMovesDown, {&超级按钮3, &超级按钮4, &超级按钮5});
  Grow(kMovesDown | kMovesRight, {&超级按钮2});
  Grow(kMovesDown | kWidens, {&透明标签7});

  onCreated = [this] {
    for (ProgressBar* bar : {&进度条1, &进度条2}) bar->SetVisible(false);
    LoadBox(编辑框1, kKeywordFile);
  };
  onDestroy = 编辑框1.onLeave = [this] { SaveBox(编辑框1, kKeywordFile); };
  按钮1.onClick = [this] { StartPromotedImageDownload(); };
  超级按钮3.onClick = [this] {
    超级列表框1.SelectAll();
    超级列表框1.Focus();
  };
  超级按钮4.onClick = [this] { InvertPromotedListSelection(); };
  超级按钮5.onClick = [this] {
    StartJob([this] { ExportListRows(超级列表框1, 气球提示框1, exportName_.get(), this); });
  };
  超级按钮2.onClick = OpenSaveFolder;
  超级列表框1.onDoubleClick = [this] { OpenRowFolder(超级列表框1, kFolder); };
}

void PromotedItemImageWindow::StartPromotedImageDownload() {
  if (download_.running()) return download_.WindDown();
  const std::vector<Text> keywords = TakeKeywords(编辑框1);
  if (keywords.empty()) {
    return ShowMessage("请先输入要搜索的关键字或关键词，每行一个关键词。", "Halvecor提醒您：",
                       this);
  }
  const PageRange pages = TakePageRange(编辑框2, 编辑框3);
  超级列表框1.Clear();
  进度条1.SetMaximum(int(keywords.size()));
  for (ProgressBar* bar : {&进度条1, &进度条2}) bar->SetPosition(0);
  download_.Start([=, this] { DownloadPromotedItemImages(keywords, pages); });
}

void PromotedItemImageWindow::DownloadPromotedItemImages(const std::vector<Text>& keywords,
                                                         PageRange pages) {
  DownloadRun run;
  std::vector<Text> base;
  if (!g_optNoMainFolder.on()) base.push_back(FormatRunStamp(Now()) + "_直通车图片");
  exportName_ = run.CommonFolder(base).path();
  const size_t digits = NumberText(std::ssize(keywords) * pages.count() * kItemsOnAPage).size();

  std::vector<Text> withoutHits;
  for (const Text& keyword : keywords) {
    if (WindingDown()) break;
    进度条1.Advance();
    std::vector<Text> levels = base;
    levels.push_back(CleanTitleForFileName(keyword));
    DownloadFolder folder = run.CommonFolder(levels);
    const int rowsBefore = 超级列表框1.rowCount();
    Text title;  // of the keyword's pages
    for (int number = pages.first; number <= pages.last && !WindingDown(); ++number) {
      const Text what = keyword + " （第 " + NumberText(number) + " 页）";
      透明标签7.SetText("正在下载：" + what);
      const Page page = ReadOnce(SearchAddress(keyword, number), {.via = Via::kWebRequest});
      if (const auto items = ItemsOn(page.text); !items.empty()) {
        SaveItems(*this, items, folder, rowsBefore, digits);
        title = TitleOf(page.text);
      } else if (const Trouble why = WhyNone(page, title); why == Trouble::kNone) {
        if (number == pages.first) withoutHits.push_back(keyword);
        break;
      } else if (!WindingDown()) {
        run.Fail(what, why);
        if (why == Trouble::kNotOffered) break;
      }
      PauseUnlessWindingDown(kPauseAfterPage);
    }
  }
  透明标签7.SetText(run.ClosingText("已完成下载，", "已停止下载，") +
                    (withoutHits.empty() ? Text() : "。没有找到宝贝：" + Join(withoutHits, "、")));
}

void PromotedItemImageWindow::InvertPromotedListSelection() {
  const std::vector<int> before = 超级列表框1.selected();
  for (int row = 0; row < 超级列表框1.rowCount(); ++row) {
    超级列表框1.SetSelected(row, !std::ranges::binary_search(before, row));
  }
  超级列表框1.Focus();
}

void OpenPromotedItemImages() { TheWindow<PromotedItemImageWindow>().OpenModal(); }

}  // namespace vantorel
