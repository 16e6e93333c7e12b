#include "item/addresses.h"

#include <map>
#include <set>

#include "item/description.h"
#include "toolkit/html.h"
#include "toolkit/regex.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

// Behind the marker of an attribute, as src="//, an address is HTML and its "&amp;" an "&". In a
// script or JSON it is what it says.
Text AsMeant(TextView marker, const Text& written) {
  for (TextView front : {"//", "http:", "https:"}) {
    if (marker.ends_with(front)) marker.remove_suffix(front.size());
  }
  if (marker.ends_with('"') || marker.ends_with('\'')) marker.remove_suffix(1);
  return marker.ends_with('=') ? DecodeEntities(written) : written;
}

Text AddressBehind(TextView marker, TextView piece, TextView end) {
  const Text address = AsMeant(marker, Trim(Remove(UpTo(piece, end), "\t")));
  return marker.ends_with("//") && !address.empty() ? "http://" + address : address;
}

// In scripts an escaped quote, a pattern or the punctuation of a list follows: [a.jpg, b.jpg]
Text EndedAsAddress(Text address) {
  for (TextView end : {"\\", "|", "{", "}", "^", "`"}) address = UpTo(address, end);
  while (EndsWith(address, ",") || EndsWith(address, "]")) address.pop_back();
  return address;
}

// "//lay/modules/" is a folder in some script.
bool HasWholeHost(TextView address) {
  return !FirstMatch(GetUrlHost(address), R"(\A([a-z\d_-]+(?:\.[a-z\d_-]+)+)\z)").empty();
}

}  // namespace

std::vector<Text> Addresses(TextView block, TextView marker, TextView end) {
  return Each(Pieces(block, marker),
              [&](const Text& piece) { return RemoveBlanks(AddressBehind(marker, piece, end)); });
}

std::vector<PictureToSave> UnnamedPictures(std::vector<Text> addresses) {
  std::vector<PictureToSave> pictures;
  for (Text& address : addresses) pictures.push_back({std::move(address)});
  return pictures;
}

std::vector<PictureToSave> PicturesOnPage(TextView page) {
  constexpr Rewrite kEnds[] = {{"\\/", "/"},        {"&quot;", "\""}, {"=//", "=http://"},
                               {"(//", "(http://"}, {")", "\""},      {"'", "\""},
                               {"&", "\""}};
  const DescriptionPage listed(Rewritten(Rewritten(page, kEnds), kSchemeRewrites));
  std::vector<PictureToSave> pictures;
  for (size_t i = 0; i < listed.addresses().size(); ++i) {
    const Text address = EndedAsAddress(listed.addresses()[i]);
    if (!HasPictureEnding(address) || !HasWholeHost(address)) continue;
    pictures.push_back({.address = address, .isGuess = !listed.IsForPicture(i)});
  }
  return Distinct(std::move(pictures));
}

Text WholeAddress(TextView address, TextView base) {
  const Text path = Trim(Remove(address, "\\"));
  if (path.starts_with("//")) return "http:" + path;
  const bool isWhole = StartsWith(path, "http://", Letters::kAnyCase) ||
                       StartsWith(path, "https://", Letters::kAnyCase);
  if (isWhole || path.empty() || base.empty()) return path;
  if (base.ends_with('/')) base.remove_suffix(1);
  return base + (path.starts_with('/') ? path : "/" + path);
}

Text AddressFrom(TextView document, TextView address) {
  Text path = WholeAddress(address);
  if (path.empty() || Contains(UpToQuery(path), "://")) return path;
  const Text base = UpToQuery(document);
  const Text site = UpTo(base, "//") + "//" + UpTo(After(base, "//"), "/");
  if (!path.starts_with('/')) {
    const Text own = base.size() > site.size() ? base.substr(site.size()) : "/";
    path = own.substr(0, FindLast(own, "/") + 1) + path;
  }
  const Text file = UpToQuery(path);
  std::vector<Text> names;
  for (const Text& name : Split(file.substr(1), "/")) {
    if (name == ".." && !names.empty()) names.pop_back();
    if (name != ".." && name != ".") names.push_back(name);
  }
  const TextView end = file.ends_with('/') && !names.empty() ? "/" : "";
  return site + "/" + Join(names, "/") + end + path.substr(file.size());
}

std::vector<Text> WholeAddresses(std::vector<Text> addresses, TextView base) {
  return Each(std::move(addresses),
              [&](const Text& address) { return WholeAddress(address, base); });
}

Text WithHttps(const Text& address) {
  return Contains(address, "//") ? "https://" + After(address, "//") : address;
}

Text WithHttp(const Text& address) {
  return Contains(address, "//") ? "http://" + After(address, "//") : address;
}

Text WithoutQuery(const Text& address) { return WholeAddress(UpTo(address, "?")); }

Text FullSizeJpg(TextView address) {
  return WholeAddress(Contains(address, ".jpg_") ? UpTo(address, ".jpg_") + ".jpg" : Text(address));
}

std::vector<Text> Distinct(std::vector<Text> addresses) {
  std::set<Text> known = {Text()};
  std::erase_if(addresses, [&](const Text& address) { return !known.insert(address).second; });
  return addresses;
}

std::vector<PictureToSave> Distinct(std::vector<PictureToSave> pictures) {
  std::map<Text, size_t> known;
  std::vector<PictureToSave> distinct;
  for (PictureToSave& picture : pictures) {
    if (picture.address.empty()) continue;
    const auto [same, isNew] = known.emplace(picture.address, distinct.size());
    if (!isNew) distinct[same->second].isGuess &= picture.isGuess;
    if (isNew) distinct.push_back(std::move(picture));
  }
  return distinct;
}

std::vector<Text> Without(std::vector<Text> addresses, TextView word) {
  std::erase_if(addresses, [&](const Text& address) { return Contains(address, word); });
  return addresses;
}

std::vector<Text> WithoutParts(std::vector<Text> addresses, std::initializer_list<TextView> parts) {
  return Each(std::move(addresses), [&](Text address) {
    for (TextView part : parts) address = Remove(address, part, Letters::kAnyCase);
    return WholeAddress(address);
  });
}

std::vector<Text> Each(std::vector<Text> addresses,
                       const std::function<Text(const Text&)>& change) {
  for (Text& address : addresses) {
    if (!address.empty()) address = change(address);
  }
  return addresses;
}

std::vector<PictureToSave> Each(std::vector<PictureToSave> pictures,
                                const std::function<Text(const Text&)>& changeAddress) {
  for (PictureToSave& picture : pictures) {
    if (!picture.address.empty()) picture.address = changeAddress(picture.address);
  }
  return pictures;
}

Text StemOfAddress(TextView address) {
  Text name = AfterLast("/" + UpToQuery(address), "/");
  for (TextView ending : {".jpg", ".jpeg", ".png", ".gif", ".webp", ".bmp"}) {
    name = Remove(name, ending, Letters::kAnyCase);
  }
  return name;
}

Text StemWithoutSize(TextView address) { return Remove(StemOfAddress(address), "_800x800"); }

}  // namespace vantorel
