#include "sites/taobao/picture_address.h"

#include <algorithm>

#include "item/page_parts.h"
#include "sites/taobao/hosts.h"
#include "sites/taobao/main_picture_list.h"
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
Text WithoutSize(TextView address) {
  const Text path = UpTo(address, "?"), query = address.substr(path.size());
  RegexMatcher match;
  match.Create(R"((\.(?:jpe?g|png|gif|webp|heic|SS2))_(?!!!)[^/]*$)", path, {.multiLine = false});
  Text original = match.Replace("$1");
  if (Contains(original, kAlibabaPictureDomain)) {
    match.Create(R"(\.(?:\d+x\d+[a-z\d]*|summ|search)(\.(?:jpe?g|png))$)", original);
    original = match.Replace("$1");
  }
  if (EndsWith(original, ".heic"))
    original = original.substr(0, FindLast(original, ".")) + Text(kHeicAsJpeg);
  return original + query;
}

}  // namespace

Text FullSizePicture(TextView address) {
  // They overlap, so the order counts, and one of them comes twice.
  constexpr Rewrite kRows[] = {{")"},
                               {"'"},
                               {"\""},
                               {"_60x60.jpg"},
                               {"_230x230.jpg"},
                               {"_180x180.jpg"},
                               {"_310x310.jpg"},
                               {"_130x130.jpg"},
                               {"_240x240.jpg"},
                               {"_270x270.jpg"},
                               {"_50x50.jpg"},
                               {"_40x40q90.jpg"},
                               {"_150x150.jpg"},
                               {"_60x60q90.jpg"},
                               {"_30x30q90.jpg"},
                               {"_30x30.jpg"},
                               {"_40x40.jpg"},
                               {"_120x120.jpg"},
                               {"_310x310.jpg"},
                               {"_64x64.jpg"},
                               {"_32x32.jpg"},
                               {"_400x400.jpg"},
                               {"64x64."},
                               {"32x32."},
                               {"310x310."},
                               {".80x80"},
                               {".400x400"},
                               {"summ."},
                               {"_.webp"},
                               {".640x640"},
                               {"_50x50q90.jpg"},
                               {"_50x50.png"}};
  return WithoutSize(Rewritten(address, kRows));
}

Text OriginalPicture(TextView address) {
  const Text whole = SecureAddress(address);
  return MayBePicture(whole) ? WithoutSize(whole) : Text();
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

std::vector<Text> EveryPicture(TextView page) {
  constexpr Rewrite kRows[] = {{")", "\""}, {"'", "\""}, {"&", "\""}};
  std::vector<Text> pictures;
  for (const Text& address : Pieces(Rewritten(page, kRows), "//", "\"")) {
    const bool isAddress = TextView(address).find_first_of(" \t\r\n<>") == TextView::npos;
    if (isAddress && HasPictureEnding(After(address, "/"))) {
      pictures.push_back(FullSizePicture("http://" + address));
    }
  }
  return pictures;
}

}  // namespace vantorel
