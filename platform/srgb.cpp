#include "platform/srgb.h"

#include <lcms2.h>

#include <QColorSpace>
#include <algorithm>
#include <memory>

namespace vantorel {
namespace {

using Profile = std::unique_ptr<void, decltype(&cmsCloseProfile)>;
using Transform = std::unique_ptr<void, decltype(&cmsDeleteTransform)>;

// Grey pixels have the same number three times.
constexpr cmsUInt32Number kGreyInBgra =
    COLORSPACE_SH(PT_GRAY) | CHANNELS_SH(1) | EXTRA_SH(3) | BYTES_SH(1);

}  // namespace

bool ConvertToSrgb(QImage& image, const QByteArray& profile, Channels channels) {
  if (profile.isEmpty()) return false;
  const QColorSpace srgb(QColorSpace::SRgb);
  if (QColorSpace::fromIccProfile(profile) == srgb) return channels == Channels::kRgb;

  const Profile from(cmsOpenProfileFromMem(profile.data(), cmsUInt32Number(profile.size())),
                     cmsCloseProfile);
  if (!from) return false;
  const Profile to(cmsCreate_sRGBProfile(), cmsCloseProfile);
  const bool isCmyk = channels == Channels::kInvertedCmyk;
  const bool isGrey = cmsGetColorSpace(from.get()) == cmsSigGrayData && image.allGray();
  // None for a profile of other pixels.
  const Transform transform(cmsCreateTransform(from.get(),
                                               isCmyk   ? TYPE_CMYK_8_REV
                                               : isGrey ? kGreyInBgra
                                                        : TYPE_BGRA_8,
                                               to.get(), TYPE_BGRA_8, INTENT_PERCEPTUAL, 0),
                            cmsDeleteTransform);
  if (!transform) return false;

  image.convertTo(image.hasAlphaChannel() ? QImage::Format_ARGB32 : QImage::Format_RGB32);
  for (int y = 0; y < image.height(); ++y) {
    auto* const line = reinterpret_cast<QRgb*>(image.scanLine(y));
    cmsDoTransform(transform.get(), line, line, cmsUInt32Number(image.width()));
    if (isCmyk) std::for_each_n(line, image.width(), [](QRgb& pixel) { pixel |= 0xFF000000; });
  }
  image.setColorSpace(srgb);
  return true;
}

}  // namespace vantorel
