#include "batch/direct_images.h"

#include <algorithm>

#include "item/item_download.h"
#include "pictures/picture_files.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

bool HasFileEnding(TextView text) {
  constexpr TextView kEndings[] = {".webp", ".jpg",  ".gif",  ".png", ".jpeg", ".swf",
                                   ".flv",  ".css",  ".js",   ".ico", ".bmp",  ".tif",
                                   ".tiff", ".avif", ".heic", ".jfif"};
  return std::ranges::any_of(
      kEndings, [&](TextView ending) { return EndsWith(text, ending, Letters::kAnyCase); });
}

// The last part of the path, without the size or style that picture hosts take behind a name:
// "3.jpg" of "3.jpg?x=1", "3.jpg!w800" and "3.jpg@750w".
Text NameInPath(TextView address) {
  const Text path = After(After(UpToQuery(address), "//"), "/");
  const Text name = AfterLast("/" + path, "/");
  const Text plain = UpTo(UpTo(UpTo(name, "!"), "@"), "~");
  return !HasFileEnding(name) && HasFileEnding(plain) ? plain : name;
}

Text OwnName(TextView address) {
  // "Zidi%20" stands in front of the names of one picture host.
  const Text name = Remove(NameInPath(address), "Zidi%20");
  return HasFileEnding(name) ? name : name + GetImageExtension(name);
}

// A link that only passes a picture's address on ("…/go?to=//a.com/3.jpg") stands for that.
Text FileAddressIn(TextView link) {
  const bool isItself =
      HasFileEnding(NameInPath(link)) && !Contains(After(UpTo(link, "?"), "//"), "//");
  const Text address = isItself ? After(link, "//") : AfterLast(link, "//");
  return "http://" + Remove(address, "_.webp", Letters::kAnyCase);
}

}  // namespace

bool IsFileAddress(TextView address) { return HasFileEnding(NameInPath(address)); }

bool MayBeFileAddress(TextView address) {
  const bool isPage = ContainsAny(LowerCase(NameInPath(address)), {".htm", ".shtm"});
  return !isPage && HasFileEnding(UpTo(address, "#"));
}

void DownloadDirectImages(ItemDownload& item) {
  item.progress().MoveTo(50);
  KindRules rules = item.RulesFor(Kind::kMain);
  rules.fileName = [](const PictureToSave& picture, int) { return OwnName(picture.address); };
  rules.finishing.shrink = Finishing::kBetweenMarks;
  const Text address = FileAddressIn(item.line().currentUrl);
  const Text name = OwnName(address);
  rules.textsToo =
      EndsWith(name, ".css", Letters::kAnyCase) || EndsWith(name, ".js", Letters::kAnyCase);
  for (const SavedPicture& file : item.Save({{address}}, rules)) {
    if (file.trouble != Trouble::kMissing) continue;
    const bool cameWrong = file.cause == Trouble::kNotRecognised;
    item.verdict().Explain(file.cause,
                           cameWrong ? "收到的不是完整的图片或文件" : TroubleText(file.cause));
  }
}

}  // namespace vantorel
