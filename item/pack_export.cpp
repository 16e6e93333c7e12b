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
  Text rows = product.Row();
  if (!WantsPackForEachItem()) {
    rows = g_csvPackText.Change([&](Text& all) {
      all = rows + "\r\n" + all;
      return all;
    });
  }
  if (!WriteFile(PackPath(item) + ".csv", BuildDataPackCsv(rows))) {
    item.verdict().Miss(Trouble::kCannotWrite);
  }
}

}  // namespace vantorel
