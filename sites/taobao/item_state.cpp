#include "sites/taobao/item_state.h"

#include "toolkit/search.h"

namespace vantorel {

bool BeginPictures(ItemDownloadState& state, Kind kind, TextView status) {
  if (!state.item.Begin(kind)) return false;
  state.item.progress().Status(status);
  if (g_optNumberPerCategory.get() == "a") state.pictureNumber = FirstPictureNumber();
  return true;
}

KindRules PictureRules(const ItemDownloadState& state, Kind kind) {
  KindRules rules = state.item.RulesFor(kind);
  const Text& folder = state.item.names().folder;
  rules.finishing.middleText = Contains(folder, "\\") ? AfterLast(folder, "\\") : folder;
  rules.number = state.pictureNumber;
  rules.step = PictureNumberStep();
  rules.progressSteps = 0;
  return rules;
}

std::vector<SavedPicture> SavePictures(ItemDownloadState& state,
                                       const std::vector<PictureToSave>& pictures,
                                       KindRules rules) {
  std::vector<SavedPicture> saved = state.item.Save(pictures, rules);
  state.pictureNumber = rules.number;
  for (const SavedPicture& picture : saved) {
    if (picture.isNew()) state.newPictures[rules.kind].emplace(picture.address, picture.path);
  }
  return saved;
}

Page ReadDocument(TextView address, bool post) {
  return ReadOnce(
      address, {.via = Via::kWebRequestText, .form = post ? std::optional(Text()) : std::nullopt});
}

}  // namespace vantorel
