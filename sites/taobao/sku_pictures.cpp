#include <memory>

#include "platform/disk.h"
#include "sites/taobao/item_state.h"
#include "sites/taobao/listing_table.h"
#include "sites/taobao/sku_table.h"
#include "sites/taobao/sku_values.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// The listing mode wants each picture as it came too, in a folder for its SKU.
void KeepOriginals(const ItemDownloadState& state, KindRules& rules) {
  const Text itemName = AfterLast("\\" + state.item.names().folder, "\\");
  const auto original = std::make_shared<Bytes>();
  rules.arrived = [original](const PictureToSave&, const Bytes& body) { *original = body; };
  rules.saved = [original, itemName, folder = rules.folder, &state](const SavedPicture& picture) {
    if (!picture.isNew()) return;
    const Text& name = state.facts.skuValues[picture.position - 1].name;
    const Text ofSku = folder + SafeName(itemName + "_" + name) + "\\";
    CreateFolder(ofSku);
    if (!WriteFile(ofSku + AfterLast(picture.path, "\\"), *original)) {
      state.item.verdict().Miss(Trouble::kCannotWrite);
    }
  };
}

void AddToListing(const ItemDownloadState& state, const SkuValue& value) {
  if (value.name.empty()) return;  // the item's own row says as much
  AddListingRow(state, value.name);
  for (const Text& size : value.sizes) AddListingRow(state, value.name, size);
}

}  // namespace

void SaveSkuPictures(ItemDownloadState& state) {
  if (!BeginPictures(state, Kind::kSku, "正在下载属性图中……")) return;
  state.item.progress().MoveTo(12);
  const std::vector<SkuValue>& values = state.facts.skuValues;

  std::vector<PictureToSave> pictures;
  for (const SkuValue& value : values) pictures.push_back({value.address, value.name});
  KindRules rules = PictureRules(state, Kind::kSku);
  rules.finishing.shrink = Finishing::kBetweenMarks;
  rules.fileName = [&](const PictureToSave& picture, int number) {
    return SkuPictureFileName(state.pictureTitles, picture.address, picture.name, number);
  };
  if (g_optListingMode.on()) KeepOriginals(state, rules);
  SavePictures(state, pictures, rules);

  if (g_optListingMode.on()) {
    for (const SkuValue& value : values) AddToListing(state, value);
  }
  AddItemToSkuTable(state);
}

}  // namespace vantorel
