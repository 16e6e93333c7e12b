#include <set>

#include "browser/browser_rules.h"
#include "item/sources_in_turn.h"
#include "platform/disk.h"
#include "platform/settings.h"
#include "shell/options.h"
#include "shell/wishes.h"
#include "sites/taobao/description_sources.h"
#include "sites/taobao/hosts.h"
#include "sites/taobao/item_state.h"
#include "sites/taobao/mobile_description.h"
#include "sites/taobao/picture_address.h"
#include "toolkit/dates.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// The number of an item that has a page for phones.
Text MobileItemId(TextView link) {
  const bool hasPage =
      Contains(link, ".taobao.") || Contains(link, kTmallLabel) || Contains(link, kPharmacyDomain);
  if (!hasPage) return {};
  return GetTextBetween(Replace(link, "?", "&") + "&", "&id=", "&", 0, Letters::kExact);
}

struct MobilePage {
  // Empty when the site sends a login, a check or the desktop page in its place: their icons and
  // adverts are not the item's pictures.
  Text text;
  // Strangers get one of those at every try, so it alone doesn't keep the link in the box.
  std::optional<Page> loginOrCheck;
};

MobilePage ReadMobilePage(const Text& id, SourcesInTurn& sources) {
  const Text address = "https://" + Text(kTmallMobileHost) + "/item.htm?id=" + id;
  Page page = ReadDocument(address);
  // The blocks of the description are sometimes missing at the first read.
  if (!Contains(page.text, kMobileBlock)) page = ReadDocument(address);
  if (Contains(page.text, kMobileBlock)) return {page.text};
  if (IsDataPage(page.text)) return {};
  if (!page.failed() && IsLoginOrCheck(page)) return {.loginOrCheck = std::move(page)};
  const Sign sign = PageWithAnyOf({kStaticDescriptionHost, "data-src=\"", "//cloud.", "详情", id});
  return {sources.TakeIfAny(std::move(page), sign)};
}

void SaveMobileVideos(ItemDownloadState& state, TextView page, const Text& id) {
  std::set<Text> known;
  int position = 0;
  for (const Text& video : Pieces(page, "//cloud.", "\"")) {
    ++position;
    const Text address = "http://cloud." + UpTo(video, "?");
    if (!known.insert(address).second) continue;
    state.item.SaveVideo(address, SafeName(id) + NumberText(position) + "_C.mp4",
                         "正在下载手机视频");
  }
}

// They go beside the other main pictures, but stay as they are.
void SaveMobileMainPictures(ItemDownloadState& state, TextView page) {
  if (!KindOf(Kind::kMain).wanted()) return;
  std::vector<PictureToSave> pictures;
  int position = 0;
  for (const Text& value : Pieces(page, "data-src=\"", "\"")) {
    const PictureToSave picture{WholeAddress(value), "m" + NumberText(++position) + ".jpg"};
    if (MayBePicture(picture.address)) pictures.push_back(picture);
  }
  KindRules rules = state.item.RulesFor(Kind::kMobile);
  rules.folder = state.item.FolderOf(Kind::kMain);
  rules.finishing.widthLimit = 0;
  rules.counted = false;
  rules.progressSteps = 0;
  rules.fileName = [](const PictureToSave& picture, int) {
    return WithKind(picture.name, Kind::kMain, false);
  };
  state.item.Save(pictures, rules);
}

// The interface refuses strangers now and then, and answers the next time. Of five refusals one
// of the signature is handed back, since it tells most.
Page AskForDescription(const Text& id) {
  const Text address =
      "http://" + Text(kTaobaoMobileHost) + "/h5/mtop.taobao.detail.getdesc/6.0/?appKey=" +
      Setting(kMainSection, "手机详情接口编号", "60931825") +
      "&t=" + NumberText(GetUnixTimeNow(Precision::kMilliseconds)) +
      "&sign=" + Setting(kMainSection, "手机详情接口签名", "c1e04f7a2b9d8365f0a4e17b5c29d8f3") +
      "&api=mtop.taobao.detail.getdesc&v=6.0&type=jsonp&dataType=jsonp&timeout=20000"
      "&callback=mtopjsonp1&data=%7B%22id%22%3A%22" +
      id + "%22%2C%22type%22%3A%220%22%2C%22f%22%3A%22UP4FF1DSJHQFZfJBRGB3omoTTQM%22%7D";
  Page refusal;
  for (int tries = 5; tries > 0; --tries) {
    Page reply = ReadOnce(address);
    if (IsMobileDescriptionReply(reply.text)) return reply;
    if (!RefusesSignature(refusal.text)) refusal = std::move(reply);
  }
  return refusal;
}

Text ReadMobileDescription(ItemDownload& item, const MobilePage& page, const Text& id,
                           SourcesInTurn& sources) {
  Text description = MobileDescriptionOnPage(page.text);
  const Text address = MobileDescriptionAddress(page.text);
  if (description.empty() && !address.empty()) {
    description =
        MobileDescriptionInDocument(sources.TakeIfAny(ReadDocument(address), IsDescription));
  }
  if (!description.empty()) return description;

  const Page reply = AskForDescription(id);
  const bool isForMembers = page.loginOrCheck && Contains(TitleOf(page.loginOrCheck->text), "登录");
  if (RefusesSignature(reply.text) || (isForMembers && reply.trouble == Trouble::kGone)) {
    item.GoWithoutMobileDescription();
  } else {
    const Text answer = sources.TakeIfAny(reply, IsMobileDescriptionReply);
    if (answer.empty() && page.loginOrCheck) sources.TakeIfAny(*page.loginOrCheck, kMobileBlock);
    description = MobileDescriptionInReply(answer);
  }
  if (description.empty()) sources.TellRefusal();
  return description;
}

void SaveMobilePictures(ItemDownloadState& state, const Text& id, const Text& description) {
  const DescriptionPage page(description);
  std::vector<Text> addresses;
  for (size_t i = 0; i < page.addresses().size(); ++i) {
    const Text& address = page.addresses()[i];
    // Texts name pages.
    if (page.StandsInFrontOf(i, "</img>") && MayBePicture(address)) addresses.push_back(address);
  }
  SaveMobileDescription(state, id, page, addresses);
}

}  // namespace

void SaveMobileDetail(ItemDownloadState& state) {
  state.item.progress().MoveTo(20);
  const Text id = MobileItemId(state.item.link());
  if (id.empty() || !BeginPictures(state, Kind::kMobile, "正在下载手机详情页……")) return;
  SourcesInTurn sources(state.item);
  const MobilePage page = ReadMobilePage(id, sources);
  const bool hasVideos = Contains(state.item.link(), kTmallLabel);
  // The interface stands in for the page's description, but not for its videos and main pictures.
  if ((hasVideos && WantsVideos()) || KindOf(Kind::kMain).wanted()) sources.TellRefusal();
  if (hasVideos) SaveMobileVideos(state, page.text, id);
  SaveMobileMainPictures(state, page.text);
  const Text description = ReadMobileDescription(state.item, page, id, sources);
  if (!description.empty()) SaveMobilePictures(state, id, description);
}

}  // namespace vantorel
