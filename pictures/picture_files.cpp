#include "pictures/picture_files.h"

#include <algorithm>

#include "pictures/picture_edit.h"
#include "platform/disk.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

constexpr TextView kEndings[] = {"jpg",  "jpeg", "png", "gif",  "bmp", "webp", "tif", "tiff",
                                 "avif", "mp4",  "flv", "mov",  "avi", "wmv",  "mkv", "m4v",
                                 "webm", "mpg",  "3gp", "mpeg", "ts",  "svg"};

bool IsLetterOrDigit(char c) {
  return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z');
}

// What stands in the address where an ending would be.
Text EndingIn(TextView address) {
  const Text whole = Remove(address, ".dpg", Letters::kAnyCase);
  if (Contains(whole, "/mmbiz_")) {
    return GetTextBetween(whole, "/mmbiz_", "/", 0, Letters::kExact);
  }
  if (Contains(whole, "wx_fmt=")) return UpTo(Piece(whole, "wx_fmt=", "&"), "#");
  const Text path = UpToQuery(whole);
  return Contains(path, "/") ? AfterLast(AfterLast(path, "/"), ".") : path;
}

}  // namespace

Text GetImageExtension(TextView address) {
  Text ending = EndingIn(address);
  if (Contains(address, ".jpeg&")) {
    ending = "jpg";
  } else if (Contains(address, ".gif&")) {
    ending = "gif";
  }
  if (ending.size() <= 4) {
    std::erase_if(ending, [](char c) { return !IsLetterOrDigit(c); });
    if (std::ranges::count(kEndings, TextView(LowerCase(ending)))) return "." + ending;
  }
  return ".jpg";
}

PictureSize GetImageSize(TextView path) { return MeasurePicture(ReadFile(path)); }

void ResizeImageToWidth(TextView path, int width) {
  PictureEdit edit(path);
  edit.ShrinkTo(width);
  edit.Store();
}

}  // namespace vantorel
