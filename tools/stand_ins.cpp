#include "tools/stand_ins.h"

#include <algorithm>

#include "fetch/media.h"
#include "platform/disk.h"
#include "platform/picture.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

constexpr int kLargestIcon = 64, kLargestStandIn = 400;  // pixels of the longer side

bool IsWithin(const Bytes& picture, int pixels) {
  const PictureSize size = MeasurePicture(picture);
  return size.width > 0 && std::max(size.width, size.height) <= pixels;
}

}  // namespace

bool IsIconInPlaceOf(TextView address, const Bytes& picture) {
  const Text name = UpToQuery(address);
  const auto isCalled = [&](TextView ending) { return EndsWith(name, ending, Letters::kAnyCase); };
  const bool isIconFile = picture.raw().starts_with(std::string_view("\0\0\x01\0", 4));
  if (isIconFile) return !isCalled(".ico");
  if (IsSvgPicture(picture)) return !isCalled(".svg");
  const Text format = EndingOfPicture(picture);
  return (isCalled(".jpg") || isCalled(".jpeg")) && (format == ".png" || format == ".gif") &&
         IsWithin(picture, kLargestIcon);
}

void StandIns::Add(const Text& address, const Bytes& picture) {
  if (hasOther_) return;
  const Text digest = IsWithin(picture, kLargestStandIn) ? Md5Hex(picture) : Text();
  hasOther_ = digest.empty() || (!addresses_.empty() && digest != digest_);
  digest_ = digest;
  addresses_.insert(address);
}

}  // namespace vantorel
