#include <set>

#include "browser/browser_rules.h"
#include "item/signs.h"
#include "item/sources_in_turn.h"
#include "platform/disk.h"
#include "platform/http.h"
#include "platform/settings.h"
#include "shell/options.h"
#include "shell/wishes.h"
#include "sites/taobao/description_sources.h"
#include "sites/taobao/hosts.h"
#include "sites/taobao/item_page.h"
#include "sites/taobao/item_state.h"
#include "sites/taobao/mobile_description.h"
#include "sites/taobao/picture_address.h"
#include "toolkit/dates.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

// The number of an item that has a page for phones.
Text MobileItemId(TextView link) {
  const bool hasPage =
      Contains(link, ".taobao.") || Contains(link, kTmallLabel) || Contains(link, kPharmacyDomain);
  if (!hasPage) return {};
  return FieldOf(link, "id");
}

// Hardly any stranger still gets it, so it must not hold the batch up.
constexpr std::chrono::seconds kPatience{10};

// Empty when the site sends a login, a check, a notice or the desktop page in its place: their
// icons and adverts are not the item's pictures.
Text ReadMobilePage(const Text& id, SourcesInTurn& sources) {
  const ReadsWithin limit(kPatience / 2);  // the interface may still answer
  const Sign sign = AnyOf({kMobileBlock, PageWithAnyOf({kStaticDescriptionHost, "data-src=\"",
                                                        "//cloud.", "详情", TextView(id)})});
  const auto read = [&] {
    Page page = ReadDocument("https://" + Text(kTmallMobileHost) + "/item.htm?id=" + id);
    const bool isDesktopPage = !Contains(page.text, kMobileBlock) && IsDataPage(page.text);
    return isDesktopPage ? Text() : WithDoubleQuotes(sources.TakeIfAny(std::move(page), sign));
  };
  const Text page = read();
  if (Contains(page, kMobileBlock) || !Contains(page, "data-src=\"")) return page;
  const Text again = read();  // the blocks of the description are sometimes missing at first
  return Contains(again, kMobileBlock) ? again : page;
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
  for (const Text& value : Addresses(page, "data-src=\"")) {
    const PictureToSave picture{WholeAddress(value), "m" + NumberText(++position) + ".jpg"};
    if (MayBePicture(picture.address)) pictures.push_back(picture);
  }
  KindRules rules = state.item.RulesFor(Kind::kMobile);
  rules.folder = state.item.FolderOf(Kind::kMain);
  rules.finishing.widthLimit = 0;
  rules.listName += "主图";
  rules.counted = false;
  rules.progressSteps = 0;
  rules.fileName = [](const PictureToSave& picture, int) {
    return WithKind(picture.name, Kind::kMain, false);
  };
  state.item.Save(pictures, rules);
}

Page AskForDescription(const Text& id) {
  const Text address =
      "http://" + Text(kTaobaoMobileHost) + "/h5/mtop.taobao.detail.getdesc/6.0/?appKey=" +
      Setting(kMainSection, "手机详情接口编号", "60931825") +
      "&t=" + NumberText(GetUnixTimeNow(Precision::kMilliseconds)) +
      "&sign=" + Setting(kMainSection, "手机详情接口签名", "c1e04f7a2b9d8365f0a4e17b5c29d8f3") +
      "&api=mtop.taobao.detail.getdesc&v=6.0&type=jsonp&dataType=jsonp&timeout=20000"
      "&callback=mtopjsonp1&data=%7B%22id%22%3A%22" +
      id + "%22%2C%22type%22%3A%220%22%2C%22f%22%3A%22UP4FF1DSJHQFZfJBRGB3omoTTQM%22%7D";
  return ReadOnce(address);
}

Text ReadMobileDescription(SourcesInTurn& sources, const Text& page, const Text& id) {
  const Text onPage = MobileDescriptionOnPage(page);
  if (!onPage.empty()) return onPage;
  if (const Text address = MobileDescriptionAddress(page); !address.empty()) {
    const Text document = sources.TakeIfAny(ReadDocument(address), IsDescription);
    const Text description = MobileDescriptionInDocument(document);
    if (!description.empty()) return description;
  }
  return MobileDescriptionInReply(
      sources.TakeIfAny(AskForDescription(id), IsMobileDescriptionReply));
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
  Text page, description;
  {
    const ReadsWithin limit(kPatience);
    page = ReadMobilePage(id, sources);
    description = ReadMobileDescription(sources, page, id);
  }
  if (Contains(state.item.link(), kTmallLabel)) SaveMobileVideos(state, page, id);
  SaveMobileMainPictures(state, page);
  if (!description.empty()) return SaveMobilePictures(state, id, description);
  if (sources.haveRefused()) state.item.GoWithoutMobileDescription();
}

}  // namespace vantorel
