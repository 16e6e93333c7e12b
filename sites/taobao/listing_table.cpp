#include "sites/taobao/listing_table.h"

#include "toolkit/search.h"
#include "toolkit/table_cells.h"

namespace vantorel {
namespace {

SharedText g_listingRows;

}  // namespace

Text ListingPriceOn(TextView page) {
  constexpr struct {
    TextView left, right;
  } kPlaces[] = {{"defaultItemPrice\":\"", "\""}, {"tb-rmb-num\">", "<"},
                 {"\"price\":\"", "\""},          {"og:product:price\" content=\"", "\""},
                 {"price-length-5\">", "<"},      {"&yen;</span>", "<"},
                 {"itemprop=\"price\">", "<"}};
  Text price;
  for (const auto& place : kPlaces) {
    price = GetTextBetween(page, place.left, place.right);
    if (NumberOf(price) > 0) break;
  }
  return price;
}

void AddListingRow(const ItemDownloadState& state, TextView skuName, TextView size) {
  if (!g_optListingMode.on()) return;
  const Text prefix = g_folderTitlePrefix.get();
  const Text sku = prefix + state.facts.number;
  const Text ofValue = skuName.empty() ? Text() : sku + "_" + skuName;
  std::vector<Text> cells = {state.item.link(),
                             "'" + state.itemId,
                             state.facts.number,
                             prefix,
                             sku,
                             ofValue,
                             size.empty() ? Text() : ofValue + "_" + DecodeEntities(size),
                             state.facts.price,
                             state.item.title()};
  // Without its apostrophe and quotes, a spreadsheet shows a long id as 5.23E+11.
  for (Text& cell : cells) cell = &cell == &cells[1] ? QuotedCell(cell) : TableCell(cell);
  const Text row = TableLine(cells);
  g_listingRows.Change([&](Text& rows) { rows += row; });
}

void WriteItemTables(ItemDownloadState& state) {
  const Text pagePrice = Remove(state.facts.price, ",");  // of "1,299.00"
  state.item.AddToTable({.shop = state.facts.shop,
                         .title = state.facts.title,
                         .price = state.packPrice.empty() ? pagePrice : state.packPrice,
                         .number = state.facts.number});
  if (!g_optListingMode.on()) return;
  const Text header = TableLine(
      {"地址", "原商品ID", "货号", "前缀", "SKU", "子SKU", "尺寸SKU", "价格", "商品名称"});
  state.item.UpdateBatchTable("Vantorel", ".xls",
                              [header] { return header + g_listingRows.get(); });
}

}  // namespace vantorel
