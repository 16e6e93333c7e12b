#include "sites/taobao/sku_table.h"

#include <utility>

#include "sites/taobao/item_state.h"
#include "toolkit/html.h"
#include "toolkit/search.h"
#include "toolkit/table_cells.h"

namespace vantorel {
namespace {

SharedText g_skuRecordTable;

// In this table a plain quote is written as a Chinese one.
Text Plain(TextView text) { return Replace(DecodeEntities(text), "\"", "”"); }
Text Cell(TextView text) { return TableCell(Plain(text)); }

// The last one first, all in one cell.
Text AttributesCell(const ItemFacts& facts) {
  Text lines;
  for (size_t i = facts.attributes.size(); i-- > 0;)
    lines += WithoutBreaks(Plain(facts.attributes[i])) + "\n";
  return QuotedCell(lines);
}

// Empty where the page doesn't name its colours.
Text SkuTableRows(const ItemFacts& facts, TextView link) {
  Text rows;
  auto skus = SkusByValue(facts.skus);
  for (const NamedValue& colour : facts.colours) {
    std::vector<Text> cells(3);
    if (rows.empty()) cells = {Cell(facts.title), TableCell(link), AttributesCell(facts)};
    cells.push_back(Cell(colour.picture));
    cells.push_back(Cell(colour.name));
    const auto addRow = [&](TextView size, TextView price) {
      cells.push_back(Cell(size));
      cells.push_back(Cell(price));
      rows += TableLine(cells);
      cells.assign(5, Text());
    };
    bool sold = false;
    for (const Sku* sku : std::exchange(skus[colour.id], {})) {  // once, should the id come again
      const auto size = facts.valueNames.find(sku->Beside(colour.id));
      addRow(size == facts.valueNames.end() ? Text() : size->second, sku->price);
      sold = true;
    }
    if (!sold) addRow({}, {});
  }
  return rows;
}

}  // namespace

void AddItemToSkuTable(const ItemDownloadState& state) {
  if (!g_optRecordSpreadsheet.on()) return;
  const Text rows = SkuTableRows(state.facts, state.item.link());
  if (rows.empty()) return;
  const Text header =
      TableLine({"商品标题", "网址", "类目属性", "颜色图片", "颜色名称", "尺码", "价格"});
  g_skuRecordTable.Change([&](Text& table) { table += rows; });
  state.item.UpdateBatchTable("SKU记录", ".xls",
                              [header] { return header + g_skuRecordTable.get(); });
}

}  // namespace vantorel
