#include "sites/taobao/item_state.h"

#include "batch/hosts.h"
#include "platform/web_requests.h"
#include "toolkit/search.h"

namespace vantorel {

bool BeginPictures(ItemDownloadState& state, Kind kind, TextView status) {
  if (!state.item.Begin(kind)) return false;
  state.item.progress().Status(status);
  if (g_optNumberPerCategory.get() == "a") state.pictureNumber = FirstPictureNumber();
  return true;
}

SaveRules PictureRules(const ItemDownloadState& state, Kind kind) {
  SaveRules rules = state.item.RulesFor(kind);
  const Text& folder = state.item.names().folder;
  rules.watermarkText = Contains(folder, "\\") ? AfterLast(folder, "\\") : folder;
  rules.number = state.pictureNumber;
  rules.step = PictureNumberStep();
  rules.movesProgress = false;
  return rules;
}

std::vector<SavedPicture> SavePictures(ItemDownloadState& state,
                                       const std::vector<PictureToSave>& pictures,
                                       SaveRules rules) {
  std::vector<SavedPicture> saved = state.item.Save(pictures, rules);
  state.pictureNumber = rules.number;
  for (const SavedPicture& picture : saved) {
    if (picture.isNew()) state.newPictures[rules.kind].emplace(picture.address, picture.path);
  }
  return saved;
}

bool IsVideoId(TextView text) {
  constexpr size_t kShortest = 4;
  return text.size() >= kShortest && text.find_first_of("0123456789") != TextView::npos;
}

Text PlayAddress(TextView video) {
  if (video.empty()) return {};
  return "http://" + Text(kTaobaoVideoHost) + "/play/u/1/p/1/e/6/t/1/" + video + ".mp4";
}

Text ReadDocument(TextView address, bool post) {
  int status = 0;
  const Text document =
      WebRequestText(address, {.method = post ? 1 : 0, .statusOut = &status});
  return status >= 200 && status < 300 ? document : Text();
}

}  // namespace vantorel
