#include "sites/taobao/item_state.h"

#include "platform/web_requests.h"
#include "sites/taobao/hosts.h"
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
  const Text document = WebRequestText(
      address, {.method = post ? WebOptions::kPost : WebOptions::kGet, .statusOut = &status});
  return status >= 200 && status < 300 ? document : Text();
}

}  // namespace vantorel
