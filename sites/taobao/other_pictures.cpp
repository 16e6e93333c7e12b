#include <set>

#include "pictures/picture_files.h"
#include "platform/disk.h"
#include "sites/taobao/item_state.h"
#include "sites/taobao/picture_address.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// The local page shows them as well, where it has any of them.
void PutIntoDescription(ItemDownloadState& state, const std::map<Text, Text>& files) {
  const Text page = DescriptionPage(state.descriptionHtml).With(files);
  if (page == state.descriptionHtml) return;
  state.descriptionHtml = state.item.WriteDescriptionPages(page, state.remoteDescriptionHtml);
}

}  // namespace

// Mostly the posters on a shop's own page: whatever it shows beside the pictures of other kinds.
void SaveOtherPictures(ItemDownloadState& state) {
  state.item.progress().MoveTo(80);
  if (!BeginPictures(state, Kind::kOther, "正在下载其他图中，请稍等……")) return;
  std::set<Text> known;
  const auto isNew = [&](const Text& address) { return known.insert(After(address, "//")).second; };
  if (KindOf(Kind::kMain).wanted()) {
    for (const Text& address : state.facts.mainPictures) isNew(address);
  }
  if (KindOf(Kind::kSku).wanted()) {
    for (const SkuValue& value : state.facts.skuValues) isNew(value.address);
  }
  std::vector<PictureToSave> pictures;
  for (PictureToSave& picture : Distinct(Each(PicturesOnPage(state.page), FullSizePicture))) {
    if (!IsUnwantedPicture(picture.address) && isNew(picture.address)) {
      pictures.push_back(std::move(picture));
    }
  }
  KindRules rules = PictureRules(state, Kind::kOther);
  rules.fileName = [&titles = state.pictureTitles](const PictureToSave& picture, int number) {
    return PictureFileName(titles, Kind::kOther, picture.address, number,
                           GetImageExtension(picture.address));
  };
  std::map<Text, Text> files;
  for (const SavedPicture& picture : SavePictures(state, pictures, rules)) {
    if (picture.isThere()) files.emplace(picture.address, FileUrl(picture.path));
  }
  PutIntoDescription(state, files);
}

}  // namespace vantorel
