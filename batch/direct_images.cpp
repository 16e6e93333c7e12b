#include "batch/direct_images.h"

#include <algorithm>

#include "item/item_download.h"
#include "pictures/picture_files.h"
#include "platform/disk.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

Text OwnName(TextView address) {
  Text name = UpTo(UpTo(AfterLast(address, "/"), "?"), "#");
  name = Remove(name, "Zidi%20");  // stands in front of the names of one picture host
  return SafeName(IsFileAddress(name) ? name : name + GetImageExtension(name));
}

}  // namespace

bool IsFileAddress(TextView address) {
  constexpr TextView kEndings[] = {"_.webp", ".jpg", ".gif", ".png", ".jpeg", ".swf",
                                   ".flv",   ".css", ".js",  ".ico", ".bmp",  ".tif"};
  return std::any_of(std::begin(kEndings), std::end(kEndings),
                     [&](TextView ending) { return EndsWith(address, ending, Letters::kAnyCase); });
}

void DownloadDirectImages(ItemDownload& item) {
  const BatchLine& line = item.line();
  item.progress().MoveTo(50);
  KindRules rules = item.RulesFor(Kind::kMain);
  rules.fileName = [](const PictureToSave& picture, int) { return OwnName(picture.address); };
  rules.finishing.middleText = line.batchFolderName;
  rules.finishing.shrink = Finishing::kBetweenMarks;
  const Text address =
      "http://" + Remove(AfterLast(line.currentUrl, "//"), "_.webp", Letters::kAnyCase);
  rules.textsToo =
      EndsWith(address, ".css", Letters::kAnyCase) || EndsWith(address, ".js", Letters::kAnyCase);
  item.Save({{address}}, rules);
}

}  // namespace vantorel
