#include "sites/taobao/picture_address.h"

#include <algorithm>

#include "item/page_parts.h"
#include "sites/taobao/hosts.h"
#include "sites/taobao/main_picture_list.h"
#include "toolkit/html.h"
#include "toolkit/regex.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

bool HasPictureEnding(TextView address) {
  constexpr TextView kEndings[] = {".jpg", ".jpeg", ".png", ".gif", ".SS2"};
  return std::ranges::any_of(kEndings, [&](TextView e) { return Contains(address, e); });
}

// Of a whole address; empty for a bare host or a folder.
Text FileNameOf(TextView address) { return AfterLast(UpToQuery(After(address, "//")), "/"); }

// "a.jpeg" of "a.jpeg_50x50.jpeg_.webp", and 1688's "a.jpg" of "a.220x220.jpg". What follows "_!!"
// is the seller's number and part of the name.
Text WithoutSize(TextView address, bool isOfSite) {
  const Text path = UpTo(address, "?"), query = address.substr(path.size());
  RegexMatcher match;
  match.Create(R"((\.(?:jpe?g|png|gif|webp|heic|SS2))_(?!!!)[^/]*$)", path, {.multiLine = false});
  Text original = match.Replace("$1");
  if (isOfSite || Contains(original, kAlibabaPictureDomain)) {
    match.Create(R"(\.(?:\d+x\d+[a-z\d]*|summ|search)(\.(?:jpe?g|png|gif|webp))$)", original);
    original = match.Replace("$1");
  }
  if (EndsWith(original, ".heic"))
    original = original.substr(0, FindLast(original, ".")) + Text(kHeicAsJpeg);
  return original + query;
}

}  // namespace

Text FullSizePicture(TextView address) {
  constexpr Rewrite kLeftovers[] = {{")"}, {"'"}, {"\""}};
  return WithoutSize(Rewritten(DecodeEntities(address), kLeftovers), true);
}

Text OriginalPicture(TextView address) {
  const Text whole = SecureAddress(address);
  return MayBePicture(whole) ? WithoutSize(whole, false) : Text();
}

bool MayBePicture(TextView address) {
  const Text name = FileNameOf(address);
  const auto endsIn = [&](TextView ending) { return EndsWith(name, ending, Letters::kAnyCase); };
  constexpr TextView kOthers[] = {".htm", ".html", ".css", ".js", ".json", ".swf", ".mp4"};
  return StartsWith(address, "http", Letters::kAnyCase) && !name.empty() &&
         std::ranges::none_of(kOthers, endsIn);
}

bool IsItemPicture(TextView address) {
  if (EndsWith(address, kBlankPicture)) return false;
  if (HasPictureEnding(After(After(address, "//"), "/"))) return true;
  constexpr TextView kOthers[] = {kNoPicture, ".js",  ".css",
                                  ".htm",     ".ico", "/tfscom/"};  // descriptions of 1688
  return Contains(address, Text(kAlibabaPictureDomain) + "/") && MayBePicture(address) &&
         std::ranges::none_of(kOthers, [&](TextView other) { return Contains(address, other); });
}

}  // namespace vantorel
