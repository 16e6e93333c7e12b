#include "batch/direct_images.h"

#include <algorithm>

#include "batch/item_download.h"
#include "pictures/picture_files.h"
#include "platform/disk.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

Text OwnName(TextView address) {
  const Text name = UpTo(UpTo(AfterLast(address, "/"), "?"), "#");
  return SafeName(IsFileAddress(name) ? name : name + GetImageExtension(name));
}

}  // namespace

bool IsFileAddress(TextView address) {
  constexpr TextView kEndings[] = {"_.webp", ".jpg", ".gif", ".png", ".jpeg", ".swf",
                                   ".flv",   ".css", ".js",  ".ico", ".bmp",  ".tif"};
  return std::any_of(std::begin(kEndings), std::end(kEndings), [&](TextView ending) {
    return EndsWith(address, ending, Letters::kAnyCase);
  });
}

void DownloadDirectImages(ItemDownload& item) {
  const BatchLine& line = item.line();
  item.progress().MoveTo(50);
  SaveRules rules{.kind = Kind::kMain,
                  .folder = line.batchPath,
                  .watermarkText = line.batchFolderName,
                  .watermarkNumber = line.nextLinkIndex,
                  .fileName = [](const PictureToSave& picture, int) { return OwnName(picture.address); }};
  const Text address = Remove(line.currentUrl, "_.webp", Letters::kAnyCase);
  const std::vector<SavedPicture> saved =
      PictureSaver(item.progress(), g_batchFiles).Save({{address}}, rules);
  item.PageArrived(saved[0].isThere());
}

}  // namespace vantorel
