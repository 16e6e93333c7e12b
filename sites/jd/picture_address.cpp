/*
 * Brings the many addresses of one JD picture down to a single one in full size, and to a key that
 * ignores host, folder and size, by which duplicates are found.
 */
#include "sites/jd/picture_address.h"

#include <set>

#include "item/page_parts.h"
#include "toolkit/regex.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr TextView kPictureDomain = ".360buyimg.com/";
constexpr TextView kPictureHost = "https://img10.360buyimg.com/";

}  // namespace

Text JdUnscaledPicture(const Text& address) {
  const Text whole = SecureAddress(address);
  if (!Contains(whole, kPictureDomain)) return whole;
  const Text unscaled = ReplacePattern(whole, R"(/s\d+x\d+_)", "/");
  // "/n1/s450x450_jfs/t1/a.jpg!q70.webp" becomes "/n1/jfs/t1/a.jpg", and "a.jpg.avif" becomes
  // "a.jpg".
  return ReplacePattern(UpTo(unscaled, "!"), R"((\.(?:jpe?g|png|gif|bmp|webp))[.?][^/]*$)", "$1");
}

Text JdPictureIn(TextView bucket, const Text& address) {
  return ReplacePattern(JdUnscaledPicture(SecureAddress(address, Text(kPictureHost) + bucket)),
                        R"((\.360buyimg\.com)/n\d+/)", "$1/" + Text(bucket) + "/");
}

Text JdFullSizePicture(const Text& address) { return JdPictureIn("popWaterMark", address); }

Text JdPictureKey(const Text& address) {
  if (!Contains(address, kPictureDomain)) return address;
  // Cuts the first folder too, so "n1/jfs/t1/a.jpg" and "popWaterMark/jfs/t1/a.jpg" share the key
  // "jfs/t1/a.jpg".
  return After(After(JdUnscaledPicture(address), kPictureDomain), "/");
}

std::vector<Text> JdFullSizePictures(const std::vector<Text>& addresses) {
  std::vector<Text> pictures;
  // The empty key counts as known from the start, which leaves out pictures without one.
  std::set<Text> known = {Text()};
  for (const Text& address : addresses) {
    const Text picture = JdFullSizePicture(address);
    if (known.insert(JdPictureKey(picture)).second) pictures.push_back(picture);
  }
  return pictures;
}

bool IsJdIcon(TextView address) {
  return ContainsAny(address, {"/imagetools/", "//misc.360buyimg.com/", "/blank.gif"});
}

}  // namespace vantorel
