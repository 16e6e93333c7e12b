#include "fetch/media.h"

#include <algorithm>

#include "pictures/picture_files.h"
#include "platform/disk.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// ".tbi" is a picture in a data pack.
constexpr TextView kPictureEndings[] = {".jpg",  ".jpeg", ".jpe", ".jfif", ".png",  ".gif",
                                        ".webp", ".bmp",  ".tif", ".tiff", ".avif", ".heic",
                                        ".heif", ".ico",  ".svg", ".tbi"};
constexpr TextView kVideoEndings[] = {".mp4", ".m4v",  ".mov", ".flv", ".f4v",  ".webm",
                                      ".mkv", ".avi",  ".wmv", ".mpg", ".mpeg", ".3gp",
                                      ".ts",  ".rmvb", ".ogv", ".swf"};
constexpr TextView kTextEndings[] = {".css", ".js"};

bool EndsInOneOf(TextView name, std::span<const TextView> endings) {
  return std::ranges::any_of(
      endings, [&](TextView ending) { return EndsWith(name, ending, Letters::kAnyCase); });
}

}  // namespace

bool IsStyleOrScript(const Bytes& body) {
  const size_t first = body.raw().find_first_not_of(" \t\r\n\xEF\xBB\xBF");
  return first != TextView::npos && body.raw()[first] != '<';
}

bool NamesAFile(TextView address) {
  Text rest = Trim(UpTo(address, "#"));
  for (const TextView front : {"http:", "https:", "//"}) {
    if (StartsWith(rest, front, Letters::kAnyCase)) rest.erase(0, front.size());
  }
  const size_t hostEnd = std::min(Find(rest, "/"), Find(rest, "?"));
  return hostEnd != kNotFound && hostEnd > 0 && hostEnd + 1 < rest.size();
}

bool IsVideoName(TextView name) { return EndsInOneOf(name, kVideoEndings); }

Text GetVideoExtension(TextView address) {
  const Text extension = GetImageExtension(address);
  return IsVideoName(extension) ? extension : Text(".mp4");
}

Text MediaFileName(TextView name, Endings endings) {
  const bool hasEnding = EndsInOneOf(name, kPictureEndings) || IsVideoName(name) ||
                         (endings == Endings::kTextsToo && EndsInOneOf(name, kTextEndings));
  const TextView stem = hasEnding ? name.substr(0, FindLast(name, ".")) : name;
  const Text ending = hasEnding                    ? name.substr(stem.size())
                      : endings == Endings::kVideo ? ".mp4"
                                                   : ".jpg";
  Text safe = SafeName(stem + ending);
  if (safe.size() > ending.size() && EndsWith(safe, ending)) return safe;
  return SafeName("_" + Text(stem)) + ending;
}

}  // namespace vantorel
