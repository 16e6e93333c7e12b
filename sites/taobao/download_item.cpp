#include "sites/taobao/download_item.h"

#include "sites/taobao/item_state.h"

namespace vantorel {

void DownloadAlibabaFamilyItem(ItemDownload& item) {
  ItemDownloadState state(item);
  if (!ReadItem(state)) return;
  SaveMainPictures(state);
  AddItemToListing(state);
  SaveSkuPictures(state);
  SaveMobileDetail(state);
  if (SaveItemDescription(state)) ExportDataPack(state);
  SaveOtherPictures(state);
  SaveItemReviews(state);
  WriteItemTables(state);
}

}  // namespace vantorel
