#include "pictures/picture_files.h"
#include "sites/taobao/item_state.h"
#include "sites/taobao/main_video.h"
#include "sites/taobao/picture_address.h"
#include "toolkit/search.h"

namespace vantorel {

void SaveMainPictures(ItemDownloadState& state) {
  if (!BeginPictures(state, Kind::kMain, "正在下载主图……")) return;
  SaveMainVideo(state);
  state.item.progress().MoveTo(10);

  KindRules rules = PictureRules(state, Kind::kMain);
  rules.finishing.shrink = Finishing::kBeforeMarks;
  rules.duplicateTakesNumber = true;
  rules.fileName = [&titles = state.pictureTitles](const PictureToSave& picture, int number) {
    // Main pictures are ".jpg" whatever their addresses say, unless they were asked for as WebP.
    const Text extension = EndsWith(picture.address, kHeicAsWebp)
                               ? Text(".webp")
                               : GetImageExtension(Split(picture.address, "/").back());
    return PictureFileName(titles, Kind::kMain, picture.address, number, extension);
  };
  std::vector<PictureToSave> pictures;
  for (const Text& address : state.facts.mainPictures) pictures.push_back({address});
  SavePictures(state, pictures, rules);
}

}  // namespace vantorel
