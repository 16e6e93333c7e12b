#include <algorithm>
#include <map>

#include "platform/disk.h"
#include "sites/taobao/description_sources.h"
#include "sites/taobao/description_video.h"
#include "sites/taobao/item_page.h"
#include "sites/taobao/item_state.h"
#include "toolkit/html.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

struct Found {
  bool inDocument = false;  // which the page leads to
  bool arrived = false;     // that document
  Text html;                // sellers may have written none
};

Found Read(const Text& address) {
  if (address.empty()) return {};
  const Text document = ReadDocument(address);
  return {true, !document.empty(), DescriptionHtml(document)};
}

Found ReadTmall(const ItemDownloadState& state) {
  Found found = Read(TmallDescription(state.itemPageText));
  const Text parts = ShopPartsDescription(state.itemPageText);
  if (!found.html.empty() && !parts.empty()) {
    found.html += DescriptionHtml(ShopParts(ReadDocument(parts, true)));
  }
  return found;
}

Found ReadCustomCode(const ItemDownloadState& state) {
  return {.html = DescriptionHtml(CustomCode(state.pageAsItCame))};
}

// The pictures of each that a page has are saved, in this order.
constexpr struct {
  int progress;
  Found (*read)(const ItemDownloadState& state);
} kSources[] = {
    {25, [](const ItemDownloadState& s) { return Read(ScriptDescription(s.itemPageText)); }},
    {28, [](const ItemDownloadState& s) { return Read(AliExpressDescription(s.itemPageText)); }},
    {30, ReadTmall},
    {32, [](const ItemDownloadState& s) { return Read(OldDescription(s.itemPageText)); }},
    {35, ReadCustomCode},
    {50, [](const ItemDownloadState& s) { return Read(OfferDescription(s.itemPageText)); }},
};

// By what is left of the address without the endings that the user doesn't want: the small copy
// of a GIF may be a JPEG.
bool IsWantedPicture(const Text& address) {
  if (Contains(address, ".htm", Letters::kAnyCase)) return false;  // a page about a picture
  Text kept = address;
  if (g_optSkipGif.on()) kept = Remove(kept, ".gif", Letters::kAnyCase);
  if (g_optSkipPng.on()) kept = Remove(kept, ".png", Letters::kAnyCase);
  constexpr TextView kEndings[] = {".jpg", ".jpeg", ".gif", ".png"};
  return std::ranges::any_of(
      kEndings, [&](TextView ending) { return Contains(kept, ending, Letters::kAnyCase); });
}

// Where each picture is on disk.
std::map<Text, Text> SaveDetailPictures(ItemDownloadState& state, const DescriptionPage& page) {
  std::vector<PictureToSave> pictures;
  for (const Text& address : page.addresses()) {
    if (!IsWantedPicture(address)) continue;
    pictures.push_back({address, NumberText(state.pictureNumber)});
    state.pictureNumber = static_cast<int>(state.pictureNumber + DetailNumberStep());
  }
  KindRules rules = PictureRules(state, Kind::kDetail);
  rules.number = 1;
  rules.step = 1;
  rules.smallest = SmallestDetailPicture();
  rules.namesGifs = true;
  rules.fileName = [&titles = state.pictureTitles](const PictureToSave& picture, int position) {
    const int number = static_cast<int>(IntegerOf(picture.name));
    return DetailPictureFileName(titles, picture.address, position, number);
  };
  std::map<Text, Text> files;
  for (const SavedPicture& picture : state.item.Save(pictures, rules)) {
    if (picture.isThere()) files.emplace(picture.address, FileUrl(picture.path));
  }
  return files;
}

void SaveDescription(ItemDownloadState& state, Text html, bool withPages) {
  if (g_optSkipLinkedDetailImages.on()) html = CleanImageMaps(html);
  const DescriptionPage remote(std::move(html));
  const std::map<Text, Text> files = SaveDetailPictures(state, remote);
  if (!withPages) return;
  state.remoteDescriptionHtml = remote.html();
  state.descriptionHtml = state.item.WriteDescriptionPages(remote.With(files), remote.html());
}

Text PageOfEarlierRun(const ItemDownload& item, TextView name) {
  return HtmlOfPageFile(TextOfBytes(ReadFile(item.FolderOf(Kind::kDetail) + name)));
}

}  // namespace

bool SaveItemDescription(ItemDownloadState& state) {
  Text& page = state.itemPageText;
  // What follows reads such a page as it came, whether the description is wanted or not.
  if (!state.listLayoutPageCopy.empty()) page = state.listLayoutPageCopy;
  if (!BeginPictures(state, Kind::kDetail, "正在下载宝贝描述中……")) return false;
  page = NormaliseDescriptionAddresses(page);
  SaveDescriptionVideo(state);

  // Pages may lead to documents that are long gone, beside one that is there.
  bool wasAskedFor = false, arrived = false, isTold = false;
  for (const auto& source : kSources) {
    state.item.progress().MoveTo(source.progress);
    const Found found = source.read(state);
    wasAskedFor = wasAskedFor || found.inDocument;
    arrived = arrived || found.arrived;
    if (found.html.empty()) continue;
    // The pages tell the first document that says something. What the shop has put beside it
    // doesn't stand in for it.
    SaveDescription(state, found.html, found.inDocument ? !isTold : !wasAskedFor);
    isTold = isTold || found.inDocument;
  }
  if (wasAskedFor && !arrived) state.item.progress().CountMissing();
  if (state.descriptionHtml.empty()) {  // the data pack goes on telling what is on disk
    state.descriptionHtml = PageOfEarlierRun(state.item, "详情.html");
    state.remoteDescriptionHtml = PageOfEarlierRun(state.item, "远程详情页.html");
  }
  state.item.progress().MoveTo(60);
  return true;
}

}  // namespace vantorel
