#include "sites/taobao/sku_table.h"

#include <algorithm>

#include "platform/disk.h"
#include "sites/taobao/item_properties.h"
#include "sites/taobao/item_state.h"
#include "sites/taobao/sku_values.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

SharedText g_skuRecordTable;

// The page's closing brackets have become double quotes.
Text Cell(TextView text) { return TableCell(Replace(text, "\"", ")")); }

// The last one first, all in one cell.
Text AttributesCell(TextView page) {
  Text lines;
  for (const Text& attribute : AttributesOn(page)) lines = Cell(attribute) + "\n" + lines;
  return "\"" + lines + "\"";
}

Text ListItemOf(TextView page, TextView id) {
  return GetTextBetween(page, "data-value=\"" + Text(id) + "\"", "</li>");
}

Text SizeOf(TextView page, const Sku& sku, const Text& colour) {
  const auto size = std::ranges::find_if(sku.ids, [&](const Text& id) { return id != colour; });
  if (size == sku.ids.end()) return {};
  return GetTextBetween(ListItemOf(page, *size), "<span>", "</span>");
}

}  // namespace

Text SkuTableRows(TextView page, TextView title, TextView link) {
  const std::vector<Sku> skus = SkusOn(page);
  Text rows;
  for (const NamedValue& colour : NamedValues(page)) {
    std::vector<Text> cells(3);
    if (rows.empty()) cells = {TableCell(title), TableCell(link), AttributesCell(page)};
    cells.push_back(PictureOfValue(ListItemOf(page, colour.id)));
    cells.push_back(Cell(colour.name));
    const auto addRow = [&](TextView size, TextView price) {
      cells.push_back(Cell(size));
      cells.push_back(Cell(price));
      rows += TableLine(cells);
      cells.assign(5, Text());
    };
    bool sold = false;
    for (const Sku& sku : skus) {
      if (std::ranges::find(sku.ids, colour.id) == sku.ids.end()) continue;
      addRow(SizeOf(page, sku, colour.id), sku.price);
      sold = true;
    }
    if (!sold) addRow({}, {});
  }
  return rows;
}

void AddItemToSkuTable(const ItemDownloadState& state) {
  if (!g_optRecordSpreadsheet.on()) return;
  const Text rows = SkuTableRows(state.itemPageText, state.itemTitle, state.item.link());
  if (rows.empty()) return;
  const Text header =
      TableLine({"商品标题", "网址", "类目属性", "颜色图片", "颜色名称", "尺码", "价格"});
  const Text all = g_skuRecordTable.Change([&](Text& table) {
    table += rows;
    return table;
  });
  WriteFile(state.item.line().batchPath + "SKU记录.xls", header + all);
}

}  // namespace vantorel
