/*
 * Writes a product's row into a CSV data pack, either the item's own or one that the batch shares;
 * one path without extension names both the file and its picture folder.
 */
#include "batch/pack_export.h"

#include "batch/item_download.h"
#include "platform/disk.h"
#include "shell/main_window.h"
#include "shell/program_state.h"

namespace vantorel {
namespace {

bool HasPackOfItsOwn() { return TheWindow<MainWindow>().单选框1.checked(); }

// The pack's file without ".csv".
Text PackPath(const ItemDownload& item) {
  if (HasPackOfItsOwn()) return item.folder() + "VantorelCSV独立数据包";
  const BatchLine& line = item.line();
  const Text tag = line.batchFolderName.empty() ? "_" + line.batchTag : Text();
  return line.batchPath + "VantorelCSV复合数据包" + tag;
}

}  // namespace

Text PackPictureFolder(const ItemDownload& item) { return PackPath(item) + "\\"; }

void AddToPack(const ItemDownload& item, const PackedProduct& product) {
  Text rows = product.Row();
  if (!HasPackOfItsOwn()) {
    // The joined text is taken inside the same change, newest row first, because the file is
    // written whole each time.
    rows = g_csvPackText.Change([&](Text& all) {
      all = rows + "\r\n" + all;
      return all;
    });
  }
  WriteFile(PackPath(item) + ".csv", BuildDataPackCsv(rows));
}

}  // namespace vantorel
