#include "item/full_item.h"

#include "pictures/picture_files.h"
#include "platform/disk.h"
#include "shell/wishes.h"

namespace vantorel {

void NameFullItem(FullItem& state, const Text& title, Text& articleNumber, Layout layout) {
  ItemDownload& item = state.item;
  if (articleNumber.empty()) {
    // Made of the id, not of the line number: the listing table has the items of all batches.
    const Text id = SafeName(state.itemId);
    articleNumber = id.empty() ? MadeUpArticleNumber(item.line()) : "NA" + id;
  }
  item.Name({.title = title,
             .id = state.itemId,
             .articleNumber = articleNumber,
             .productCode = state.itemId,
             .layout = layout,
             .slash = "-",
             .inMarkerFolder = true,
             .numberedInFolder = true,
             .titleMayStayRaw = true},
            RecordStyle::kFull);
  const ItemFolderName& names = item.names();
  state.pictureTitles = {.idOrDate = names.idOrDate,
                         .title = names.title,
                         .folder = names.fileSuffix.empty() ? Text() : names.fileSuffix.substr(1)};
  state.pictureNumber = FirstPictureNumber();
}

bool BeginPictures(FullItem& state, Kind kind, TextView status) {
  if (!state.item.Begin(kind)) return false;
  if (!status.empty()) state.item.progress().Status(status);
  if (g_optNumberPerCategory.get() == "a") state.pictureNumber = FirstPictureNumber();
  return true;
}

KindRules PictureRules(const FullItem& state, Kind kind) {
  KindRules rules = state.item.RulesFor(kind);
  rules.number = state.pictureNumber;
  rules.step = PictureNumberStep();
  rules.progressSteps = 0;
  return rules;
}

std::vector<SavedPicture> SavePictures(FullItem& state, const std::vector<PictureToSave>& pictures,
                                       KindRules rules) {
  std::vector<SavedPicture> saved = state.item.Save(pictures, rules);
  state.pictureNumber = rules.number;
  for (const SavedPicture& picture : saved) {
    if (picture.isNew()) state.newPictures[rules.kind].emplace(picture.address, picture.path);
  }
  return saved;
}

std::map<Text, Text> SaveDetailPictures(FullItem& state, const std::vector<Text>& addresses,
                                        KindRules rules) {
  std::vector<PictureToSave> pictures;
  for (const Text& address : addresses) {
    pictures.push_back({address, NumberText(state.pictureNumber)});
    state.pictureNumber = static_cast<int>(state.pictureNumber + rules.step);
  }
  rules.number = 1;
  rules.step = 1;
  rules.namesGifs = true;
  rules.fileName = [&titles = state.pictureTitles](const PictureToSave& picture, int position) {
    const int number = static_cast<int>(IntegerOf(picture.name));
    if (ContainsAny(picture.address, {".jpg", ".jpeg", ".gif", ".png"})) {
      return DetailPictureFileName(titles, picture.address, position, number);
    }
    const Text name = DetailPictureFileName(titles, picture.address + ".jpg", position, number);
    return Text(name.substr(0, FindLast(name, "."))) + GetImageExtension(picture.address);
  };
  std::map<Text, Text> files;
  for (const SavedPicture& picture : state.item.Save(pictures, rules)) {
    if (picture.isThere()) files.emplace(picture.address, FileUrl(picture.path));
  }
  return files;
}

void KeepDescriptionOfEarlierRun(FullItem& state) {
  if (!state.descriptionHtml.empty()) return;
  const auto onDisk = [&](TextView name) {
    return HtmlOfPageFile(TextOfBytes(ReadFile(state.item.FolderOf(Kind::kDetail) + name)));
  };
  state.descriptionHtml = onDisk("详情.html");
  state.remoteDescriptionHtml = onDisk("远程详情页.html");
}

void SaveMobileDescription(FullItem& state, const Text& id, const DescriptionPage& description,
                           const std::vector<Text>& addresses) {
  const size_t width = NumberText(addresses.size() + 1).size() + 1;
  std::vector<PictureToSave> pictures;
  for (const Text& address : addresses) {
    pictures.push_back({address, PadLeftWithZeros(NumberText(pictures.size() + 1), width)});
  }
  KindRules rules = PictureRules(state, Kind::kMobile);
  rules.counted = false;
  rules.fileName = [&](const PictureToSave& picture, int number) {
    return MobilePictureFileName(state.pictureTitles, picture.address, id, picture.name, number);
  };
  std::map<Text, Text> files;
  for (const SavedPicture& picture : SavePictures(state, pictures, rules)) {
    if (picture.isThere()) files.emplace(picture.address, ShownPath(picture.path));
  }
  state.mobileDescText = "<wapDesc>" + description.With(files) + "</wapDesc>";
}

PackedProduct ProductWithTexts(const FullItem& state, const Text& rawTitle) {
  PackedProduct product;
  product["title"] = g_optPackTitleRaw.on() ? DecodeEntities(rawTitle) : state.item.title();
  product["list_time"] = product["modified"] = FormatDateTime(Now());
  product["description"] =
      PacksRemoteDescription() ? state.remoteDescriptionHtml : state.descriptionHtml;
  // "远程详情页.html" keeps the links to the shop that it is from. The data pack, which goes to the
  // user's own shop, must not have them.
  if (StripsDescriptionLinks()) {
    product["description"] = StripDetailLinks(product["description"]);
  }
  product["outer_id"] = state.itemId;
  product["wireless_desc"] = state.mobileDescText;
  return product;
}

}  // namespace vantorel
