#include "collectors/category_window.h"

#include "browser/site_login.h"
#include "collectors/shop_address.h"
#include "platform/dialogs.h"
#include "platform/disk.h"
#include "platform/server_patience.h"
#include "shell/exports.h"
#include "toolkit/html.h"
#include "toolkit/names.h"
#include "toolkit/search.h"
#include "tools/hand_over.h"
#include "tools/tool_boxes.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

// The shop and its rows as they were at the last "③ 确定".
constexpr TextView kAddressFile = "lb_url.qz", kRowsFile = "lb_list.qz";
constexpr TextView kFieldEnd = "<!qz!>", kRowEnd = "<?qz?>";

}  // namespace

CategoryDownloadWindow::CategoryDownloadWindow()
    : Window("分类下载    支持淘宝、天猫、京东、1688阿里、速卖通、极有家整店分类下载", {877, 690},
             Border::kResizable, {877, 480}) {
  Grow(kWidens, {&编辑框1});
  Grow(kMovesRight, {&按钮1, &按钮6, &按钮3, &透明标签1, &滑块条1, &透明标签2});
  Grow(kHeightens, {&超级列表框1});
  Grow(kWidens | kHeightens, {&编辑框2, &超文本浏览框1});
  Grow(kMovesDown, {&全选项, &按钮4});
  Grow(kWidens | kMovesDown, {&进度条1, &标签2, &标签5});
  Grow(kMovesRight | kMovesDown, {&按钮5, &按钮2});

  onCreated = [this] {
    编辑框2.SetReadOnly(true);
    进度条1.SetVisible(false);
    超文本浏览框1.SetVisible(false);
    RestoreCategoryList();
  };
  按钮1.onClick = [this] { FetchShopCategories(); };
  按钮6.onClick = 标签5.onClick = [this] { ToggleLoginBrowser(超文本浏览框1, 编辑框1.text()); };
  超级列表框1.onRowClick = [this](int row) {
    超级列表框1.SetTicked(row, !超级列表框1.ticked(row));
  };
  全选项.onClick = [this] { 超级列表框1.SetAllTicked(全选项.checked()); };
  按钮4.onClick = [this] { ExportCategoryTree(超级列表框1, this); };
  按钮3.onClick = [this] { StartCategoryLinkCollection(); };
  按钮2.onClick = [this] { AddLinksToMainList(*this, 编辑框2, [this] { SaveCategoryList(); }); };
  按钮5.onClick = [this] {
    for (EditBox* box : {&编辑框1, &编辑框2}) box->Empty();
    标签2.SetText({});
    超级列表框1.Clear();
  };
  HideMainWindowWhileMinimised(*this);
}

void CategoryDownloadWindow::FetchShopCategories() {
  if (working_.running()) return;
  超级列表框1.Clear();
  全选项.SetChecked(false);
  选择框2.SetVisible(false);
  超文本浏览框1.SetVisible(false);
  if (Trim(编辑框1.text()).empty()) return ShowMessage("店铺地址不能不输入的！", {}, this);
  const Text typed = WithHttp(编辑框1.text());
  const std::optional<CategoryShop> shop = CategoryShopAt(typed);
  编辑框1.SetText(shop ? shop->address : typed);
  if (!shop) {
    return ShowMessage(
        "请输入正确的店铺地址？！\r\n\r\n"
        "可输入淘宝、天猫、1688阿里、京东、速卖通、极有家的首页地址。",
        {}, this);
  }
  选择框2.SetVisible(IsOnJd(shop->address));
  标签2.SetText({});
  进度条1.SetPosition(5);
  working_.Start([this, shop = *shop] { ShowCategories(shop); });
}

void CategoryDownloadWindow::ShowCategories(CategoryShop shop) {
  const AnswersWithin patience(kForDeadSites);
  const Page led = shop.leadsOn ? FollowToShop(shop.address) : Page();
  if (shop.leadsOn && !led.failed()) shop = CategoryShopAt(shop.address).value_or(shop);
  编辑框1.SetText(shop.address);
  const ShopCategories found = led.failed() ? ShopCategories::NotOn(led) : shop.read(shop.address);
  ThrowIfStopped();
  namedShop_ = shop.address;
  shopName_ = DecodeEntities(found.shopName);
  if (found.rows.empty())
    标签2.SetText(found.message.empty() ? Text(kNoCategories) : found.message);
  if (!found.message.empty()) throw JobFailure(found.message);

  size_t added = 0;
  for (const ShopCategoryRow& row : found.rows) {
    AddRow(row);
    进度条1.SetPosition(10 + int(90 * ++added / found.rows.size()));
    if (found.rowByRow) Pause(滑块条1.position() * 50ms);
  }
}

void CategoryDownloadWindow::StartCategoryLinkCollection() {
  if (working_.running()) return;
  超文本浏览框1.SetVisible(false);
  编辑框2.SetText({});

  const Text shop = WithHttp(编辑框1.text());
  const bool isNamed = 选择框1.checked() && namedShop_.get() == shop;
  const Text shopName = isNamed ? CleanTitleForFileName(shopName_.get()) : Text();
  CategoryWish wish{.filtersSkus = 选择框2.checked(),
                    .pause = [this] { return 滑块条1.position() * 1000ms; }};
  for (int row = 0; row < 超级列表框1.rowCount(); ++row) {
    if (!超级列表框1.ticked(row)) continue;
    // The links below an empty name would go into the folder of the category before.
    const Text title = CleanTitleForFileName(超级列表框1.cell(row, kTitle));
    wish.categories.push_back(
        {.address = 超级列表框1.cell(row, kAddress),
         .folder = JoinNames({shopName, title.empty() ? Text("未命名") : title})});
  }
  if (wish.categories.empty()) {
    标签2.SetText({});
    return ShowMessage("请先勾选要获取的分类！", {}, this);
  }

  working_.Start([this, shop, wish] {
    GatherLinks({编辑框2, 标签2, 进度条1}, {.address = ShopHome(shop), .sort = 组合框1.chosen()},
                [&](LinkRun& run) { CollectCategoryLinks(run, wish); });
  });
}

void CategoryDownloadWindow::AddRow(const ShopCategoryRow& row) {
  超级列表框1.AddRow(
      {NumberText(row.number), RemoveLineBreaks(row.address), RemoveLineBreaks(row.title)});
}

void CategoryDownloadWindow::RestoreCategoryList() {
  LoadBox(编辑框1, kAddressFile);
  选择框2.SetVisible(IsOnJd(WithHttp(编辑框1.text())));
  const Text kept = TextOfBytes(ReadFile(KeptFile(kRowsFile)));
  if (!Contains(kept, kRowEnd)) return;
  int number = 0;
  for (const Text& record : Split(kept, kRowEnd)) {
    ++number;
    if (!Contains(record, kFieldEnd)) continue;
    AddRow({number, UpTo(record, kFieldEnd), Piece(record, kFieldEnd)});
  }
}

void CategoryDownloadWindow::SaveCategoryList() {
  Text records;
  for (int row = 0; row < 超级列表框1.rowCount(); ++row) {
    records +=
        超级列表框1.cell(row, kAddress) + kFieldEnd + 超级列表框1.cell(row, kTitle) + kRowEnd;
  }
  SaveBox(编辑框1, kAddressFile);
  WritePrivateFile(KeptFile(kRowsFile), BytesOfText(records));
}

void OpenCategoryDownload() { TheWindow<CategoryDownloadWindow>().OpenModal(); }

}  // namespace vantorel
