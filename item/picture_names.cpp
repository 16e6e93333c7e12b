#include "item/picture_names.h"

#include <algorithm>

#include "pictures/picture_files.h"
#include "platform/disk.h"
#include "shell/wishes.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// Ten pictures share their letters: "A" to "Z" and "[", then "AA", "AB" and so on.
Text PositionCode(int position) {
  const int ten = (position - 1) / 10;
  Text letters;
  if (ten <= 26) {
    letters = Text(1, static_cast<char>('A' + ten));
  } else {
    for (int rest = ten - 1; rest >= 0; rest = rest / 26 - 1) {
      letters.insert(0, 1, static_cast<char>('A' + rest % 26));
    }
  }
  return letters + NumberText((position - 1) % 10);
}

// The ending may stand in front of the size of a copy: "1.png_790x790q90".
Text DetailExtension(TextView address) {
  for (TextView ending : {".jpg", ".gif", ".jpeg"}) {
    if (Contains(address, ending, Letters::kAnyCase)) return Text(ending);
  }
  return ".png";
}

}  // namespace

bool PicturesAreNumbered() { return SortsIntoFolders(); }

Text OwnPictureName(TextView address) {
  const std::vector<Text> pieces = Split(address, "/");
  Text name = pieces.empty() ? Text() : SafeName(pieces.back());
  const Text ending = GetImageExtension("/" + name);
  return EndsWith(name, ending) ? name : name + ending;
}

Text TitlePart(const PictureTitles& titles, Kind kind) {
  if (!PicturesAreNumbered()) return {};
  if (g_titleStyleId.on()) return SafeName(titles.idOrDate);
  if (g_titleStyleTitle.on()) return titles.title;
  if (g_titleStyleFolder.on()) return titles.folder;
  if (g_titleStyleCategory.on()) return KindOf(kind).folder.get();
  return {};
}

Text WithNumber(TextView title, int number) {
  const Text text = NumberText(number);
  if (title.empty()) return text;
  return g_numberSide.get() == "a" ? text + "_" + title : Text(title) + "_" + text;
}

Text WithKind(TextView name, Kind kind, bool told) {
  return g_optNoSubdivide.on() && !told ? KindOf(kind).folder.get() + "_" + name : Text(name);
}

Text PictureFileName(const PictureTitles& titles, Kind kind, TextView address, int number,
                     TextView extension) {
  const Text title = TitlePart(titles, kind);
  const Text name =
      PicturesAreNumbered() ? WithNumber(title, number) + extension : OwnPictureName(address);
  return WithKind(name, kind, title == KindOf(kind).folder.get());
}

Text SkuPictureFileName(const PictureTitles& titles, TextView address, TextView valueName,
                        int number) {
  if (!PicturesAreNumbered()) return OwnPictureName(address);
  Text stem = TitlePart(titles, Kind::kSku);
  if (!stem.empty()) stem += "_";
  stem = SafeName(stem + valueName);
  Text name = stem;
  if (stem.empty() || !g_optSkuNoNumber.on()) {
    const Text digits = NumberText(number);
    name = g_numberSide.get() == "a" ? digits + "_" + stem : stem + "_" + digits;
  }
  return WithKind(name, Kind::kSku, Contains(stem, KindOf(Kind::kSku).folder.get())) +
         GetImageExtension(address);
}

int FirstPictureNumber() { return static_cast<int>(IntegerOf(g_numberStart.get())); }

double PictureNumberStep() {
  const double step = NumberOf(g_numberStep.get());
  return g_numberDirection.get() == "a" ? step : -step;
}

Text DetailPictureFileName(const PictureTitles& titles, TextView address, int position,
                           int number) {
  const Text folder = KindOf(Kind::kDetail).folder.get();
  const Text title = TitlePart(titles, Kind::kDetail);
  const Text extension = DetailExtension(address);
  const bool plain = g_optNumericDetailNames.on();
  Text name;
  if (plain) {
    name = NumberText(position) + titles.folder + extension;
  } else if (!PicturesAreNumbered()) {
    name = OwnPictureName(address);
  } else if (title.empty()) {
    name = PositionCode(position) + extension;
  } else {
    name = WithNumber(title + "_" + PositionCode(position), number) + extension;
  }
  const bool kindIsMissing = g_optNoSubdivide.on() && !Contains(title, folder);
  return kindIsMissing || (plain && g_titleStyleCategory.on()) ? folder + "_" + name : name;
}

double DetailNumberStep() {
  const double step = NumberOf(g_numberStart.get());
  return g_numberDirection.get() == "a" ? step : -step;
}

Text MobilePictureFileName(const PictureTitles& titles, TextView address, TextView itemId,
                           TextView position, int number) {
  constexpr size_t kEndOfId = 6;  // keeps the names of a data pack's items apart
  Text title = TitlePart(titles, Kind::kMobile);
  Text name = Text(position) + "_" + SafeName(itemId);
  if (PicturesAreNumbered()) {
    const bool hasStyle = g_titleStyleId.on() || g_titleStyleTitle.on() ||
                          g_titleStyleFolder.on() || g_titleStyleCategory.on();
    if (!hasStyle && WantsDataPack()) {
      const Text id = SafeName(itemId);
      title = id.substr(id.size() - std::min(id.size(), kEndOfId));
    }
    name = WithNumber(title, number);
  }
  return WithKind(name + GetImageExtension(address), Kind::kMobile,
                  title == KindOf(Kind::kMobile).folder.get());
}

}  // namespace vantorel
