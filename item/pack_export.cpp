#include "item/pack_export.h"

#include "item/item_download.h"
#include "platform/disk.h"
#include "shell/program_state.h"
#include "shell/wishes.h"

namespace vantorel {
namespace {

// The pack's file without ".csv".
Text PackPath(const ItemDownload& item) {
  if (WantsPackForEachItem()) return item.folder() + "VantorelCSV独立数据包";
  return item.line().PathOfBatchFile("VantorelCSV复合数据包");
}

}  // namespace

Text PackPictureFolder(const ItemDownload& item) { return PackPath(item) + "\\"; }

void AddToPack(ItemDownload& item, const PackedProduct& product) {
  if (!item.IsRecognised()) return;
  const Text pack = PackPath(item) + ".csv";
  if (WantsPackForEachItem()) {
    if (!WriteFile(pack, BuildDataPackCsv(product.Row()))) {
      item.verdict().Miss(Trouble::kCannotWrite);
    }
    return;
  }
  g_csvPackText.Change([&](Text& rows) { rows.insert(0, product.Row() + "\r\n"); });
  item.UpdateBatchFile(pack, [](const Text& path) {
    return WriteFile(path, BuildDataPackCsv(g_csvPackText.get()));
  });
}

}  // namespace vantorel
