#include "sites/taobao/download_item.h"

#include "sites/taobao/item_state.h"
#include "sites/taobao/listing_table.h"

namespace vantorel {
namespace {

// Known before anything is written, so that an item that fails leaves nothing behind. Pictures that
// the user doesn't want prove the item too, but a shop's own page has none of them.
bool GivesWhatIsWanted(const ItemDownloadState& state) {
  const ItemFacts& facts = state.facts;
  // Its description may be of text alone, or have been told as missing.
  if (facts.lateLayout != LateLayout::kNone) return true;
  const bool wantsMain = KindOf(Kind::kMain).wanted();
  const bool wantsPosters = wantsMain || KindOf(Kind::kOther).wanted();
  if (!facts.mainPictures.empty() && (wantsPosters || !facts.isPosterPage)) return true;
  return (!wantsMain && !facts.skuValues.empty()) || HasDescriptionPictures(state);
}

}  // namespace

void DownloadAlibabaFamilyItem(ItemDownload& item) {
  ItemDownloadState state(item);
  if (!ReadItem(state)) return;
  ReadItemDescriptions(state);
  if (!GivesWhatIsWanted(state)) return item.verdict().Miss(WhyNothingOn(item.verdict().page()));
  item.verdict().Recognise();
  if (state.facts.hasNoMainPictures) item.verdict().FindPlace(Kind::kMain);
  NameItem(state);
  SaveMainPictures(state);
  AddListingRow(state);
  SaveSkuPictures(state);
  SaveMobileDetail(state);
  if (SaveItemDescription(state)) ExportDataPack(state);
  SaveOtherPictures(state);
  SaveItemReviews(state);
  WriteItemTables(state);
}

}  // namespace vantorel
