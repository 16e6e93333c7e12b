/*
 * Builds picture file names, either from the user's numbering options or from the picture's own
 * address. Numbered names join a title and a number; the others keep the last piece of the
 * address. WithKind may then put the kind's folder name in front. SKU names also carry the value
 * name. The callers do the counting, with the first number and the step that are read here.
 */
#include "batch/picture_names.h"

#include "pictures/picture_files.h"
#include "platform/disk.h"
#include "shell/main_window.h"
#include "toolkit/search.h"

namespace vantorel {

bool PicturesAreNumbered() { return TheWindow<MainWindow>().选择框2.checked(); }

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

// Title "bag" and number 3 give "3_bag" when the side is "a", else "bag_3".
Text WithNumber(TextView title, int number) {
  const Text text = NumberText(number);
  if (title.empty()) return text;
  return g_numberSide.get() == "a" ? text + "_" + title : Text(title) + "_" + text;
}

// `told` means that the name holds the folder name already, so it isn't written twice.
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
  // An empty stem gets a number even where SKU numbers are turned off, or nothing would stand
  // before the extension.
  if (stem.empty() || !g_optSkuNoNumber.on()) {
    const Text digits = NumberText(number);
    name = g_numberSide.get() == "a" ? digits + "_" + stem : stem + "_" + digits;
  }
  return WithKind(name, Kind::kSku, Contains(stem, KindOf(Kind::kSku).folder.get())) +
         GetImageExtension(address);
}

int FirstPictureNumber() { return static_cast<int>(IntegerOf(g_numberStart.get())); }

// From 10 with a step of 2 the numbers run 10, 12, 14 for direction "a" and 10, 8, 6 otherwise.
double PictureNumberStep() {
  const double step = NumberOf(g_numberStep.get());
  return g_numberDirection.get() == "a" ? step : -step;
}

}  // namespace vantorel
