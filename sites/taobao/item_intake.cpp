#include <algorithm>

#include "browser/ask_browser.h"
#include "fetch/relay.h"
#include "platform/disk.h"
#include "platform/worker.h"
#include "sites/taobao/hosts.h"
#include "sites/taobao/item_names.h"
#include "sites/taobao/item_page.h"
#include "sites/taobao/item_state.h"
#include "sites/taobao/main_picture_list.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr int kTries = 3;

// An item's own page may hold such words as well, but lists pictures.
bool SaysInstead(TextView page, std::initializer_list<TextView> signs) {
  return !ListsMainPictures(page) &&
         std::ranges::any_of(signs, [&](TextView sign) { return Contains(page, sign); });
}

// The site wants a login or a check first.
bool IsTurnedAway(TextView page) {
  return SaysInstead(page, {"<title>登录", "login-form", "checkcodeImg", "SecurityMatrix",
                            "x5secdata", "滑动验证", "拖动滑块", "拖动到最右边"});
}

bool IsGone(TextView page) {
  return SaysInstead(page, {"您要访问的页面不存在", "您查看的宝贝不存在", "您查看的商品找不到了"});
}

bool IsItem(TextView page) {
  return Contains(page, "</title>", Letters::kAnyCase) && !IsTurnedAway(page) && !IsGone(page);
}

Page FromBrowser(WantedPage wanted, const Text& link, Trouble without) {
  const std::optional<Text> page = AskBrowser(wanted, {.url = link});
  return page ? Page{*page} : Page{.trouble = without};
}

// The user is asked last: he may be away while the batch runs.
Page ReadWithHelp(const Text& link) {
  Page page = ReadUntil("</title>", link, {.via = Via::kWebRequestText, .tries = kTries});
  if (IsItem(page.text)) return {page.text};
  if (Text relayed = FetchThroughRelay(link); IsItem(relayed)) return {std::move(relayed)};
  if (!IsTurnedAway(page.text)) return page;
  return FromBrowser(WantedPage::kItemToJudge, link, Trouble::kLoginNeeded);
}

// Empty when the item can't be had.
Text ReadItemPage(ItemDownload& item) {
  const Text& link = item.link();
  const bool inBrowser = g_optPopupMode.on() && Contains(link, kTmallLabel);
  const Page page = inBrowser ? FromBrowser(WantedPage::kTmallItem, link, Trouble::kTimeOver)
                              : ReadWithHelp(link);
  if (IsItem(page.text)) return item.UsePage(page);
  return item.UsePage({.trouble = IsGone(page.text)         ? Trouble::kGone
                                  : IsTurnedAway(page.text) ? Trouble::kLoginNeeded
                                                            : WhyNothingOn(page)});
}

// The page is kept as it came where it lists its sale properties.
bool HasListLayout(TextView page) {
  return Contains(page, "sku-attr sku-color clearfix") ||
         Contains(page, "sku-attr-list util-clearfix");
}

// Names are made of the title as the page writes it. Tables and data packs are no pages, and a
// plain quote that begins a cell takes in the cells behind it.
Text ForTables(TextView text) {
  constexpr Rewrite kSigns[] = {{"\"", "”"},   {"&quot;", "”"}, {"&#39;", "’"}, {"&lt;", "<"},
                                {"&gt;", ">"}, {"&nbsp;", " "}, {"&amp;", "&"}};
  return Rewritten(text, kSigns);
}

void NameItem(ItemDownloadState& state) {
  ItemDownload& item = state.item;
  item.Name({.title = state.itemTitle,
             .id = state.itemId,
             .articleNumber = state.itemNumber,
             .productCode = state.itemId,
             .layout = Layout::kAlwaysSorted,
             .slash = "-",
             .inMarkerFolder = true,
             .numberedInFolder = true,
             .titleMayStayRaw = true},
            RecordStyle::kFull);
  const ItemFolderName& names = item.names();
  state.pictureTitles = {.idOrDate = names.idOrDate,
                         .title = names.title,
                         .folder = names.fileSuffix.empty() ? Text() : names.fileSuffix.substr(1)};
  state.pictureNumber = FirstPictureNumber();
}

}  // namespace

bool ReadItem(ItemDownloadState& state) {
  ItemDownload& item = state.item;
  item.UseLink(DesktopLink(item.link()));
  const Text page = Replace(ReadItemPage(item), "\\/", "/");  // as scripts may write addresses
  if (page.empty()) return false;

  state.itemId = ItemIdOf(item.link());
  state.itemTitle = ItemTitleOn(page);
  state.shopName = ForTables(ShopNameOn(page));
  state.itemNumber = ItemNumberOn(page);
  if (state.itemNumber.empty()) {
    // The same one each time: the listing table has the items of all batches.
    const Text id = SafeName(state.itemId);
    state.itemNumber = id.empty() ? MadeUpArticleNumber(item.line()) : "NA" + id;
  }
  if (HasListLayout(page)) state.listLayoutPageCopy = page;
  state.imageListBlock = ImageListBlock(page, item.link());
  state.pageAsItCame = page;
  NameItem(state);
  state.itemTitle = ForTables(state.itemTitle);

  state.itemPageText = NormaliseMainPictureLists(NormaliseStyleAddresses(page));
  state.mainPictureAddresses = MainPictures(state.itemPageText, state.imageListBlock);
  return true;
}

}  // namespace vantorel
